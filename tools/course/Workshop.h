#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/voice/Recordings.h"

namespace course {

struct Outline;

// A file that somebody has recorded. No content: there is none.
struct Recording {
  std::string ending;  // such as ".m4a"
  std::string content;
  const Outline* namedBy = nullptr;
};

// Takes orders for a lesson's files and answers each with its address, without the ending.
//
// A name ends in a digest of the recipe, of the tool and of the recordings that are heard. So a
// file that is there needs no making, and the app, which never fetches an address twice, can't show
// an old version of it.
class Workshop {
 public:
  // The files go into `folder`, which is published as `address` and holds nothing else.
  Workshop(std::filesystem::path tools, std::filesystem::path folder, std::string address);

  // .ogg and .bytes. `own` takes the place of the voice that the line would have.
  std::string Speech(const std::string& text, const std::vector<std::string>& manners,
                     const Outline& asker, const Recording& own = {});
  // .wav
  std::string Sound(const std::string& title, const std::string& recipe, const Outline& asker);
  // .png
  std::string Picture(const std::string& title, const std::string& svg, const Outline& asker);
  // .json, .atlas and .png
  std::string Skeleton(const std::string& title, const std::string& svg, const std::string& poses,
                       const Outline& asker);

  // A recording as it is; the address has its ending.
  std::string Copy(const std::string& title, const Recording& own, const Outline& asker);

  // .mp4 and .srt. `music` plays under it all, if there is any.
  std::string Film(const std::string& title, const std::string& script,
                   const std::string& subtitles, std::vector<tools::SpokenLine> lines,
                   const Recording& music, const Outline& asker);

  // Makes what is missing and removes what nobody has ordered.
  void Deliver() const;

  // What is said in all that was ordered.
  std::vector<tools::SpokenLine> Lines() const;

  const tools::Recordings recordings;
  std::filesystem::path store;  // of what any course has had made; may be empty

 private:
  struct Order {
    std::string tool;                           // none: the inputs are the outputs
    std::vector<std::string> arguments;         // a leading "@" stands for the file's name
    std::map<std::string, std::string> inputs;  // ending to content
    std::vector<std::string> outputs;           // endings
    const Outline* asker;
    std::vector<tools::SpokenLine> lines;  // that are heard in it
    Recording recording;                   // an input that must be heard
    std::string row;                       // if it is a line's: the one in a list of recordings
  };

  std::string Take(const std::string& title, Order order);
  void Make(const std::string& name, const Order& order) const;
  void RunTool(const std::string& piece, const Order& order) const;
  // Decodes the recording. If it is a line's, the tool is to find it as that.
  static void Prepare(const std::string& piece, const Order& order);

  std::filesystem::path tools_;
  std::filesystem::path folder_;
  std::string address_;
  std::map<std::string, unsigned long> toolDigests_{{"", 0}};
  std::map<std::string, std::string> names_;  // by digest
  std::map<std::string, Order> orders_;       // by name
};

}  // namespace course

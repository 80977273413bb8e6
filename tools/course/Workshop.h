#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/voice/Recordings.h"

namespace course {

struct Outline;

// Takes orders for a lesson's files and answers each with its address, without the ending.
//
// A name ends in a digest of the recipe, of the tool and of the recordings that are heard. So a
// file that is there needs no making, and the app, which never fetches an address twice, can't show
// an old version of it.
class Workshop {
 public:
  // The files go into `folder`, which is published as `address` and holds nothing else.
  Workshop(std::filesystem::path tools, std::filesystem::path folder, std::string address);

  // .wav and .bytes
  std::string Speech(const std::string& text, const std::vector<std::string>& manners,
                     const Outline& asker);
  // .wav
  std::string Sound(const std::string& title, const std::string& recipe, const Outline& asker);
  // .png
  std::string Picture(const std::string& title, const std::string& svg, const Outline& asker);
  // .json, .atlas and .png
  std::string Skeleton(const std::string& title, const std::string& svg, const std::string& poses,
                       const Outline& asker);

  // Somebody's own file as it is; the address has its ending.
  std::string Copy(const std::string& title, const std::string& ending, const std::string& content,
                   const Outline& asker);

  // .mp4 and .srt
  std::string Film(const std::string& title, const std::string& script,
                   const std::string& subtitles, std::vector<tools::SpokenLine> lines,
                   const Outline& asker);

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
  };

  std::string Take(const std::string& title, Order order);
  void Make(const std::string& name, const Order& order) const;
  void RunTool(const std::string& piece, const Order& order) const;

  std::filesystem::path tools_;
  std::filesystem::path folder_;
  std::string address_;
  std::map<std::string, unsigned long> toolDigests_{{"", 0}};
  std::map<std::string, Order> orders_;  // by name
};

}  // namespace course

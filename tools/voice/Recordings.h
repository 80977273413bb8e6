#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/voice/Speech.h"

namespace tools {

// What somebody is to say.
struct SpokenLine {
  std::string text;
  Speaker speaker;
};

// With a keyboard's quotation marks and dots in place of those that word processors make of them.
std::string Typed(std::string text);

// A sound file, as loud as it was recorded and without phonemes. Nothing if it can't be read.
std::optional<Speech> ReadRecording(const std::filesystem::path& file);

// The lines that somebody has recorded, found however their quotation marks are written.
class Recordings {
 public:
  // Reads their list in `resources/Voices`, or in the folder that the environment names as
  // NIMBRA_VOICES.
  Recordings();

  // As loud as it was recorded. There are no phonemes if nobody has noted those of this very file.
  // Nothing if the line has no recording that can be read. A silent one throws.
  std::optional<Speech> Play(const SpokenLine& line) const;

  // All that the line's recording consists of, for a digest.
  std::string ContentOf(const SpokenLine& line) const;

  // A row "SPEAKER<tab>slow or nothing<tab>TEXT<tab>FILE" for each line that can be recorded. FILE
  // is empty while a computer stands in.
  std::string ListOf(const std::vector<SpokenLine>& lines) const;

 private:
  struct Row {
    std::string file;      // in the folder
    std::string phonemes;  // each with its end: "hh:0.041 ay:0.324"
  };
  const Row* Find(const SpokenLine& line) const;

  std::filesystem::path folder_;
  std::map<std::string, Row> rows_;
};

}  // namespace tools

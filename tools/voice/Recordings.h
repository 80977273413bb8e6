// The lines that somebody has recorded: those of `resources/Voices`, or of the folder that the
// environment names as NIMBRA_VOICES.
#pragma once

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

// As loud as it was recorded. There are no phonemes if nobody has noted those of this very file.
// Nothing if the line has no recording that can be read.
std::optional<Speech> Recorded(const SpokenLine& line);

// All that the line's recording consists of, for a digest.
std::string RecordedContent(const SpokenLine& line);

// A row "SPEAKER<tab>slow or nothing<tab>TEXT<tab>FILE" for each line that can be recorded. FILE is
// empty while a computer stands in.
std::string ListOf(const std::vector<SpokenLine>& lines);

}  // namespace tools

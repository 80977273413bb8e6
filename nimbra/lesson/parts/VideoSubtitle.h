#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace nimbra {

struct SubtitleInfo {
  float StartTime = 0;
  float EndTime = 0;
  std::string SubtitleText;  // the cue's first line
};

// Reads a SubRip file. A cue whose times can't be read is left out.
class VideoSubtitle {
 public:
  void Init(const std::filesystem::path& path);
  std::string GetCurrentLine(double time) const;  // of the first cue that holds the time

  std::vector<SubtitleInfo> subtitleInfos;
};

}  // namespace nimbra

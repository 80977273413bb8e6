#pragma once

#include "nimbra/video/controls/VideoPlayerPanel.h"

namespace nimbra {

// What tells the videos with questions apart, beside their starts and their ends.
struct VideoRules {
  BarRules bar;
  const char* endSeparator;  // between a point's name and its index, in the report of its end
  bool countsFirst;          // a point is the current one before it is shown, not after
  const char* recordFolder;
};

// clang-format off
inline constexpr VideoRules kNewVideoClassRules{
    {"--- New Video Class ---",    3.5f, true,  "VideoClass/NewInteractionPoint", 1500}, "",  true,  "NewVideoClass/"};
inline constexpr VideoRules kVideoModuleRules{
    {"--- Video Class Module ---", 3.5f, true,  "VideoClass/NewInteractionPoint", 1500}, "_", false, "NewVideoClass/"};
inline constexpr VideoRules kOlderVideoClassRules{
    {"--- Video Class ---",        3.0f, false, "VideoClass/InteractionPoint",    1380}, "",  false, "VideoClass/"};
// clang-format on

}  // namespace nimbra

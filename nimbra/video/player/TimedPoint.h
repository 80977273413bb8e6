#pragma once

#include <string>

namespace nimbra {

// A moment at which a video asks something.
struct TimedPoint {
  std::string InteractionName;  // picks the kind
  float InteractionTime = 0;    // in seconds; at 0 it never fires
  int GetStars = 0;             // of its first award
  bool IsShowed = false;
};

}  // namespace nimbra

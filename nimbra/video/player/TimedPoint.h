#pragma once

#include <algorithm>
#include <string>

#include "engine/io/Json.h"

namespace nimbra {

// A moment at which a video asks something.
struct TimedPoint {
  std::string InteractionName;  // picks the kind
  float InteractionTime = 0;    // in seconds; without one it never fires
  int GetStars = 0;             // of its first award
  bool IsShowed = false;

  // Until a film plays it stands at 0: what begins with it comes with its first step.
  static float ReadTime(const engine::Json& point) {
    const float time = engine::FloatOf(engine::Member(point, "event_time"), -1);
    return time < 0 ? 0 : std::max(time, 0.001f);
  }
};

}  // namespace nimbra

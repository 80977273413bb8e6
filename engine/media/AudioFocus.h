#pragma once

#include <functional>

#include "engine/core/Event.h"

namespace engine {

// The device's say in which app is heard. A service of the stage, filled in by a platform that has
// such a thing; the numbers are the platform's own.
struct AudioFocus {
  std::function<int(int streamType, int focusKind)> request;
  std::function<int()> abandon;  // what was last requested
  Event<int> changed;            // raised on the frame's thread
};

}  // namespace engine

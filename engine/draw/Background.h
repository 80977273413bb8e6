#pragma once

#include <utility>

#include "engine/core/Stage.h"

namespace engine {

// Whether the app is in the background: the window says so, or the host, or both. The stage hears
// of changes only. Until it is back, `Display` rests. A service of the stage.
class Background {
 public:
  void Set(bool away) {
    if (std::exchange(away_, away) != away) Stage::Current().backgroundChanged(away);
  }
  bool IsAway() const { return away_; }

 private:
  bool away_ = false;
};

}  // namespace engine

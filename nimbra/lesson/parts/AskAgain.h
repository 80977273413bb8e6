#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

// The mascot tells a child who waits what to do, with that clip, and again now and then. Whoever
// asks for it stops it with the child's answer.
inline Routine AskAgain(std::string clip, float firstAfter = 10) {
  constexpr float kAgainAfter = 16;
  for (float after = firstAfter;; after = kAgainAfter) {
    co_await Seconds(after);
    AudioManager::S().PlayZibboAudio(clip, 0.5f);
  }
}

}  // namespace nimbra

// Where a video stands, counted in its frames. All is 0 until it is prepared.
#pragma once

#include <algorithm>
#include <string>

#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"

namespace nimbra::VideoTime {

inline float Current(const engine::VideoPlayer& player) {
  return player.IsPrepared() ? std::max(player.Frame(), 0) / player.FrameRate() : 0;
}

inline float ShareOf(const engine::VideoPlayer& player, float seconds) {
  return player.Length() > 0 ? seconds / player.Length() : 0;
}

// "01:05" for 65.9; the minutes take as many digits as they need.
inline std::string TextOf(float seconds) {
  const int whole = static_cast<int>(seconds);
  return engine::Format("{0:00}:{1:00}", whole / 60, whole % 60);
}

}  // namespace nimbra::VideoTime

#pragma once

#include <cstdint>

namespace engine {

inline constexpr int kFramesPerSecond = 30;
inline constexpr double kFrameSeconds = 1.0 / kFramesPerSecond;

// The times of the present frame, in seconds.
struct Clock {
  double time = 0;  // scaled: stands still while the lesson is paused
  double realTime = 0;
  float delta = 0;  // this frame's scaled length
  float realDelta = 0;
  float scale = 1;  // 0 is paused
  int64_t frame = 0;
  bool paced = false;  // frames keep step with the wall clock; else they come as fast as they can
};

const Clock& Now();
void SetTimeScale(float scale);

// The device's calendar clock.
int64_t UnixMilliseconds();
int UtcOffsetSeconds();  // local time minus UTC

}  // namespace engine

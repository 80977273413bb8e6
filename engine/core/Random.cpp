/*
 * Draws numbers by stepping a 64-bit state, so what a caller gets depends on how many draws came
 * before. The free functions share the current stage's source.
 */
#include "engine/core/Random.h"

#include <limits>

#include "engine/core/Stage.h"

namespace engine {

// SplitMix64. The standard distributions differ from library to library; this does not.
uint32_t RandomSource::Next() {
  uint64_t z = state_ += 0x9e3779b97f4a7c15;
  z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
  z = (z ^ z >> 27) * 0x94d049bb133111eb;
  return (z ^ z >> 31) >> 32;
}

int RandomSource::Int(int min, int end) {
  if (end <= min) return min;
  const uint64_t count = int64_t{end} - min;
  // Scales the draw to the range: from 2 to 5 there are 3 numbers, and a draw of 2^31 gives 2 + 1
  // = 3.
  return static_cast<int>(min + static_cast<int64_t>(Next() * count >> 32));
}

float RandomSource::Float(float min, float max) {
  const double share = static_cast<double>(Next()) / std::numeric_limits<uint32_t>::max();
  return static_cast<float>(min + (double{max} - min) * share);
}

int RandomInt(int min, int end) { return Stage::Current().random.Int(min, end); }

float RandomFloat(float min, float max) { return Stage::Current().random.Float(min, max); }

}  // namespace engine

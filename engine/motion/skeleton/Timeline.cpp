#include "engine/motion/skeleton/Timeline.h"

namespace engine {
namespace {

float Bezier(float a, float b, float c, float d, float u) {
  const float v = 1 - u;
  return v * v * (a * v + 3 * b * u) + u * u * (3 * c * v + d * u);
}

}  // namespace

std::optional<float> Timeline::At(float time) const {
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return {};
  const Key& key = next[-1];
  if (next == keys.end() || key.way == Way::Stepped || time == key.time) return key.value;
  if (key.way == Way::Linear) {
    return Lerp(key.value, next->value, (time - key.time) / (next->time - key.time));
  }

  // Finds by halving where the curve is at that time.
  float u = 0.5f;
  for (float step = 0.25f; step > 1e-4f; step /= 2) {
    u += Bezier(key.time, key.handleOut.x, key.handleIn.x, next->time, u) < time ? step : -step;
  }
  return Bezier(key.value, key.handleOut.y, key.handleIn.y, next->value, u);
}

}  // namespace engine

#include "engine/motion/skeleton/Timeline.h"

namespace engine {
namespace {

// A Bézier's way through four numbers, as a polynomial: it is asked a dozen times for each moment.
struct Bezier {
  Bezier(float a, float b, float c, float d)
      : start(a), linear(3 * (b - a)), square(3 * (a - 2 * b + c)), cube(d - a + 3 * (b - c)) {}

  float At(float u) const { return ((cube * u + square) * u + linear) * u + start; }

  float start, linear, square, cube;
};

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
  const Bezier times(key.time, key.handleOut.x, key.handleIn.x, next->time);
  float u = 0.5f;
  for (float step = 0.25f; step > 1e-4f; step /= 2) u += times.At(u) < time ? step : -step;
  return Bezier(key.value, key.handleOut.y, key.handleIn.y, next->value).At(u);
}

}  // namespace engine

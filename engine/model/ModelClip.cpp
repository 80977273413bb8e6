/*
 * Samples a channel's keys at one moment and mixes two values, with rotations kept at unit length.
 */
#include "engine/model/ModelClip.h"

#include <algorithm>

namespace engine {

Vec4 ModelClip::Mix(Property property, Vec4 from, Vec4 to, float share) {
  if (property != Property::Rotation) return glm::mix(from, to, share);
  // Along the arc, for an even pace. Between keys that lie close the chord is as good.
  const float cosine = glm::dot(from, to);
  Vec2 weights(1 - share, share);
  // Sines share out the arc; the division by the length below replaces the usual one by the sine
  // of the whole angle.
  if (std::abs(cosine) < 0.999f) weights = glm::sin(weights * std::acos(std::abs(cosine)));
  const Vec4 turn = from * weights[0] + (cosine < 0 ? -to : to) * weights[1];
  const float size = glm::length(turn);
  return size > 0 ? turn / size : Vec4(0, 0, 0, 1);
}

Vec4 ModelClip::Channel::At(float time) const {
  const auto value = [this](size_t key) {
    return values[between == Between::Cubic ? 3 * key + 1 : key];
  };
  // The first key after `time`, so the span below is above zero even with doubled keys: with times
  // 0, 1, 1, 2, moment 1 lies between the last two.
  const size_t next = std::upper_bound(times.begin(), times.end(), time) - times.begin();
  if (next == 0) return value(0);
  const size_t key = next - 1;
  if (next == times.size() || between == Between::Step) return value(key);

  const float span = times[next] - times[key];
  const float t = (time - times[key]) / span;
  if (between == Between::Linear) return Mix(property, value(key), value(next), t);
  // Slopes are per second, hence the span; their term vanishes at both keys, so the curve meets
  // them.
  const Vec4 slopes = values[3 * key + 2] * (1 - t) - values[3 * next] * t;
  return glm::mix(value(key), value(next), t * t * (3 - 2 * t)) + slopes * (span * t * (1 - t));
}

}  // namespace engine

/*
 * Keeps a curve's keys sorted by time, beside a parallel list that marks the keys whose tangents
 * are computed. New keys go through Insert, which refreshes the slopes around them, so that
 * Evaluate only has to find a segment and blend. ReadField takes the same way through AddKey.
 */
#include "engine/motion/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Fields.h"

namespace engine {

Curve::Curve(std::initializer_list<Key> keys) {
  for (const Key& key : keys) AddKey(key);
}

void Curve::AddKey(float time, float value) { Insert({time, value}, true); }

void Curve::AddKey(const Key& key) { Insert(key, false); }

void Curve::Insert(const Key& key, bool smooth) {
  // An infinite or undefined time has no usable place in the order that the binary searches rely
  // on.
  if (!std::isfinite(key.time)) return;
  // Finds the first key that is not earlier: the one to replace, or the one to insert before. Both
  // lists must change at the same index.
  const size_t at = std::ranges::lower_bound(keys_, key.time, {}, &Key::time) - keys_.begin();
  if (at == keys_.size() || keys_[at].time != key.time) {
    keys_.emplace(keys_.begin() + at);
    smooth_.emplace(smooth_.begin() + at);
  }
  keys_[at] = key;
  smooth_[at] = smooth;
  if (keys_.size() < 2) return;

  // A smooth key takes the mean slope of the segments beside it.
  const size_t last = keys_.size() - 1;
  const auto slope = [this](size_t i) {
    return (keys_[i + 1].value - keys_[i].value) / (keys_[i + 1].time - keys_[i].time);
  };
  // A new key alters the segments beside it, so only it and its direct neighbours can need new
  // slopes.
  for (size_t i = at ? at - 1 : 0; i <= std::min(at + 1, last); ++i) {
    if (!smooth_[i]) continue;
    // At either end both terms name the one segment there. Keys 0,0; 1,2; 3,2 give the middle one
    // (2 + 0) / 2 = 1.
    keys_[i].inTangent = keys_[i].outTangent =
        (slope(i ? i - 1 : 0) + slope(std::min(i, last - 1))) / 2;
  }
}

float Curve::Evaluate(float time) const {
  if (keys_.empty()) return 0;
  const float start = keys_.front().time;
  const float length = keys_.back().time - start;
  // Takes off whole rounds: with keys from 1 to 3, time 6 becomes 6 - 2 * 2 = 2.
  if (wrap == Wrap::Loop && length > 0) time -= length * std::floor((time - start) / length);

  const auto next = std::ranges::upper_bound(keys_, time, {}, &Key::time);
  if (next == keys_.begin()) return next->value;
  const Key& a = next[-1];
  if (next == keys_.end()) return a.value;

  const float span = next->time - a.time;
  const float u = (time - a.time) / span;
  const float v = 1 - u;
  return a.value + (next->value - a.value) * u * u * (3 - 2 * u) +
         span * u * v * (a.outTangent * v - next->inTangent * u);
}

void ReadField(Curve& value, std::string_view text, const FieldContext&) {
  value = {};
  for (std::string_view item : SplitList(text)) {
    if (item == "loop") {
      value.wrap = Curve::Wrap::Loop;
    } else if (const std::vector<float> n = ReadNumbers(item); n.size() == 2) {
      value.AddKey(n[0], n[1]);
    } else if (n.size() == 4) {
      value.AddKey({n[0], n[1], n[2], n[3]});
    } else {
      throw std::runtime_error("a key is time,value or time,value,in,out");
    }
  }
}

}  // namespace engine

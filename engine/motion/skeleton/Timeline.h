#pragma once

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

// One number over time.
struct Timeline {
  // How it goes on to the next key.
  enum class Way { Linear, Stepped, Bezier };
  struct Key {
    float time = 0;
    float value = 0;
    Way way = Way::Linear;
    Vec2 handleOut{0}, handleIn{0};  // a Bézier's inner points, as time and value
  };

  std::vector<Key> keys;

  std::optional<float> At(float time) const;  // nothing before the first key
};

// Something that changes at once.
template <class T>
struct Steps {
  std::vector<std::pair<float, T>> keys;

  const T* At(float time) const {  // null before the first key
    const auto next = std::ranges::upper_bound(keys, time, {}, &std::pair<float, T>::first);
    return next == keys.begin() ? nullptr : &next[-1].second;
  }
};

}  // namespace engine

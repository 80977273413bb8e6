#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Random.h"

namespace nimbra {

// `count` different items of the pool in random order, none of them one of `except`; fewer when the
// pool has no more: `DrawDistinct(words, 3, {asked})`.
template <class T>
std::vector<T> DrawDistinct(std::vector<T> pool, int count, const std::vector<T>& except = {}) {
  engine::ShuffleInPlace(pool);
  std::vector<T> drawn;
  for (const T& item : pool) {
    if (std::ssize(drawn) >= count) break;
    if (std::ranges::count(except, item) + std::ranges::count(drawn, item) == 0)
      drawn.push_back(item);
  }
  return drawn;
}

}  // namespace nimbra

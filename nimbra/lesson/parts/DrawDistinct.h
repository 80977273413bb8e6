#pragma once

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <stdexcept>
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

// Those that are not `wanted` come last of all.
template <class T, class Alike, class Wanted>
std::vector<T> UnlikeFirst(const std::vector<T>& items, Alike alike, size_t count, Wanted wanted) {
  std::vector<T> unlike, others;
  size_t found = 0;
  for (auto item = items.begin(); item != items.end() && found < count; ++item) {
    const auto isLikeIt = [&](const T& one) { return alike(one, *item); };
    const bool isLike = std::ranges::any_of(unlike, isLikeIt);
    (isLike ? others : unlike).push_back(*item);
    if (!isLike && wanted(*item)) ++found;
  }
  unlike.insert(unlike.end(), others.begin(), others.end());
  std::ranges::stable_partition(unlike, wanted);
  if (unlike.size() > count) unlike.resize(count);
  return unlike;
}

// Those that are like one before them come last, so that they are taken only if the rest don't do.
// Of hundreds, comparing all takes a while: with a `count` it stops as soon as it has so many.
template <class T, class Alike>
std::vector<T> UnlikeFirst(const std::vector<T>& items, Alike alike, size_t count = SIZE_MAX) {
  return UnlikeFirst(items, alike, count, [](const T&) { return true; });
}

// The same for what is offered beside a right answer: those that are like that come last of all.
template <class T, class Alike>
std::vector<T> WrongFirst(const T& right, const std::vector<T>& others, Alike alike,
                          size_t count = SIZE_MAX) {
  return UnlikeFirst(others, alike, count, [&](const T& one) { return !alike(right, one); });
}

// `count` of the list's entries in random order. Throws if it has fewer.
template <class T>
std::vector<T> BackAList(std::vector<T> list, size_t count) {
  if (count > list.size()) throw std::length_error("输出的个数超过了对象列表");
  engine::ShuffleInPlace(list);
  list.resize(count);
  return list;
}

// A number from `start` to below `end` that is not excluded; `start` when there is none.
inline int GetDiffentRandIndex(int start, int end, const std::vector<int>& excluded) {
  std::vector<int> numbers(std::max(end - start, 0));
  std::iota(numbers.begin(), numbers.end(), start);
  const std::vector<int> drawn = DrawDistinct(numbers, 1, excluded);
  return drawn.empty() ? start : drawn.front();
}

// The answer and others of the pool, `count` in all if there are enough, in random order.
template <class T>
std::vector<T> AmongOthers(const T& answer, std::vector<T> pool, int count) {
  std::vector<T> options = DrawDistinct(std::move(pool), count - 1, {answer});
  options.push_back(answer);
  engine::ShuffleInPlace(options);
  return options;
}

}  // namespace nimbra

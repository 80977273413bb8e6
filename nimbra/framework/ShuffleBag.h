#pragma once

#include <vector>

#include "engine/core/Random.h"

namespace nimbra {

// Hands out every item once, in random order, before any comes again.
template <class T>
class ShuffleBag {
 public:
  ShuffleBag() = default;
  explicit ShuffleBag(std::vector<T> items) : items_(std::move(items)) {}

  bool Empty() const { return items_.empty(); }

  // Of an empty bag: the empty value.
  T Next() {
    if (Empty()) return {};
    if (left_ == 0) {
      engine::ShuffleInPlace(items_);
      left_ = items_.size();
    }
    return items_[--left_];
  }

 private:
  std::vector<T> items_;
  size_t left_ = 0;
};

}  // namespace nimbra

// A skeleton that shows the child what to do, with rests in between, until it is stopped.
#pragma once

#include <string>

#include "engine/motion/SkeletonView.h"
#include "nimbra/Engine.h"

namespace nimbra {

inline Routine PointNowAndThen(Ref<SkeletonView> hand) {
  for (;; co_await Seconds(1)) co_await hand->Play("animation");
}

// It is hidden while it rests.
inline Routine ShowNowAndThen(Ref<SkeletonView> hand, std::string animation, float rest) {
  for (;; co_await Seconds(rest)) {
    hand->object->SetActive(true);
    co_await hand->Play(animation);
    hand->object->SetActive(false);
  }
}

}  // namespace nimbra

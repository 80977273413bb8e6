#pragma once

#include "engine/motion/Tween.h"

namespace nimbra {

constexpr float kSlideHides = 0.35f;  // after so long nothing is seen of what slides out

// How a module leaves, and all that leaves with it.
inline engine::Tween SlideOut(engine::SceneObject* scene) {
  return engine::Tween::MoveBy(scene, {50, 0, 0}, 1).With(engine::Ease::InOutSine);
}

}  // namespace nimbra

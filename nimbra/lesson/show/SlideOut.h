#pragma once

#include "engine/motion/Tween.h"

namespace nimbra {

// How a module leaves, and all that leaves with it.
inline engine::Tween SlideOut(engine::SceneObject* scene) {
  return engine::Tween::MoveBy(scene, {50, 0, 0}, 1).With(engine::Ease::InOutSine);
}

}  // namespace nimbra

#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Starts an effect over: particles, clips and skeletons play whenever they are shown.
inline void ShowAnew(SceneObject& effect) {
  effect.SetActive(false);
  effect.SetActive(true);
}

}  // namespace nimbra

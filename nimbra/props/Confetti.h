#pragma once

#include "nimbra/effects/EffectManager.h"

namespace nimbra {

// Five bursts side by side, across the upper part of that object.
inline void ThrowConfetti(SceneObject* over) {
  for (const float x : {-700, -350, 0, 350, 700})
    EffectManager::S().PlayEffect("FX_sahua", over, {x, 0.35f * over->Size().y, 0});
}

}  // namespace nimbra

#pragma once

#include <cmath>

#include "nimbra/Engine.h"

namespace nimbra {

// Where a piece is on its way home after a wrong drop: it first swings a little the other way.
inline Vec3 OnHop(Vec3 from, Vec3 home, float share) {
  constexpr float kRadians = 4.725f;  // three quarters of a wave
  const float wave = std::sin(share * kRadians);
  const float away = wave >= 0 ? wave / 3 : wave;
  return {Lerp(from.x, home.x, share), from.y - (home.y - from.y) * away, 0};
}

}  // namespace nimbra

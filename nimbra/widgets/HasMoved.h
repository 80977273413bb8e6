#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Whether something has left the place where it was last seen, which is then brought up to date.
inline bool HasMoved(Vec3& seen, Vec3 now) {
  constexpr float kLeastSquaredWay = 1e-10f;
  if (glm::dot(now - seen, now - seen) < kLeastSquaredWay) return false;
  seen = now;
  return true;
}

}  // namespace nimbra

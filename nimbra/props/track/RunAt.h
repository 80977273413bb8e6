#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Straight to a local position, at so many units a second.
inline Routine RunAt(float speed, Ref<SceneObject> runner, Vec3 to) {
  const Vec3 from = runner->LocalPosition();
  return Over(glm::distance(from, to) / speed,
              [=](float share) { runner->SetLocalPosition(Lerp(from, to, share)); });
}

inline Routine RunToHeight(float speed, Ref<SceneObject> runner, float y) {
  return RunAt(speed, runner, {runner->LocalPosition().x, y, 0});
}

}  // namespace nimbra

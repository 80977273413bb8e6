#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Whenever its target moves, it takes the same local offset to it that it had at its start.
class FollowSceneObject : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Target;

 private:
  void OnStart() override;
  void OnUpdate() override;

  Vec3 _deltaPos{0};
  Vec3 _targetPos{0};
};

}  // namespace nimbra

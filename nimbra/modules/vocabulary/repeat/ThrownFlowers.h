#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Flowers fly out of the audience onto the stage, which is this object's rectangle, and stay there.
// Those that its screen gives it are the kinds.
class ThrownFlowers final : public Component {
 public:
  void Describe(Fields& fields) override;
  void Throw(int count);
  void MakeWreath();  // of all that lie there, above the stage

 private:
  Routine Fly(Ref<SceneObject> flower, Vec3 to, float delay);
  Routine Join(Ref<SceneObject> flower, float angle, float delay);

  Refs<SceneObject> Kinds, lying_;
  int thrown_ = 0;
};

}  // namespace nimbra

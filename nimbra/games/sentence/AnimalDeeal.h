#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// The monkey whose balloon rises through the sentence and blows its words away.
class AnimalDeeal final : public Component {
 public:
  void Describe(Fields& fields) override;

  void Move(Callback<> blow);  // in real time; it replaces a crossing that is under way

 private:
  Routine Cross(Callback<> blow);

  Ref<SceneObject> Balloon, StartPos, EndPos, EffectMonkey;
  float AllTime = 2;
  RoutineHandle crossing_;
};

}  // namespace nimbra

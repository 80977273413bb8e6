#pragma once

#include <array>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// Walks from its first way point to the second, turns, walks on to the third, and begins anew.
class Crab final : public Component {
 public:
  void Describe(Fields& fields) override;
  void Start() { StartRoutine(CrabMove()); }

 private:
  Routine CrabMove();
  Routine WalkTo(int way);
  Wait Rest();

  Ref<SkeletonView> YellowCrab;
  RefArray<SceneObject, 3> YellowWays;  // beside its object
};

}  // namespace nimbra

#pragma once

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Lets the skeleton of its object play whatever its vehicle plays, so that a game moves only one.
class Passenger final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Vehicle", Vehicle); }

  Ref<SkeletonView> Vehicle;

 private:
  void OnLateUpdate() override {
    const Ref own(object->Get<SkeletonView>());
    if (own->Animation() != Vehicle->Animation()) own->Play(Vehicle->Animation(), true);
  }
};

}  // namespace nimbra

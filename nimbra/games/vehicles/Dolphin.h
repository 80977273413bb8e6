#pragma once

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// Swims through its parent's rectangle from right to left, over and over, and jumps now and then.
class Dolphin final : public Component {
 public:
  void Describe(Fields& fields) override;

  float Speed = 10;     // in its parent's units
  float JumpAfter = 5;  // seconds of plain swimming

  void Swim();

 private:
  Routine Cross();
  Routine Jump(Ref<SkeletonView> figure);
};

}  // namespace nimbra

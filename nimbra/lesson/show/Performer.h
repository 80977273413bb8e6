#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Who hops onto the floor, and bows to the child. Its object's place is where its feet land. What
// it looks like lies below `Stand`, with the feet on that point.
class Performer final : public Component {
 public:
  static constexpr float kHopSeconds = 0.43f, kBowSeconds = 0.55f;

  void Describe(Fields& fields) override;

  Ref<SceneObject> Shadow;  // on the floor
  Ref<SceneObject> Body;    // hops
  Ref<SceneObject> Waist;   // bends
  Ref<SceneObject> Stand;

  void SetSize(float scale, float width);    // on the floor, and how wide it is there
  Routine HopFrom(Vec2 place, float scale);  // with that size there; both in its object's space
  Routine HopTo(Vec2 place, float scale);
  Routine Bow();

 private:
  void Fly(Vec2 there, float scale, float share);

  float scale_ = 1;
};

}  // namespace nimbra

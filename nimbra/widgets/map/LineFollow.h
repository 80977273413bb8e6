#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// Stretches its rectangle between two objects, whenever one of them has moved.
class LineFollow : public Component {
 public:
  void Describe(Fields& fields) override;

  // The line stays as it is until an end moves. Ends that a screen's file gives count as moved.
  void Init(SceneObject* a, SceneObject* b);

  // The degrees from `to` to `from`, counter-clockwise, above 0 and up to 360.
  static float AngleGet(Vec3 from, Vec3 to);

 private:
  void OnStart() override { thickness_ = object->Size().y; }
  void OnUpdate() override;
  void HangFrom(Vec3 end, Vec3 other, float pivot);

  Ref<SceneObject> rt1, rt2;
  Vec3 p1{0}, p2{0};  // in the world, at the last layout
  float thickness_ = 0;
};

}  // namespace nimbra

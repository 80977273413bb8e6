/*
 * Stretches the brush anew in each late update, from the hand to the tip, measured in the parent's
 * space.
 */
#include "nimbra/games/letters/LongBrush.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/parts/BrushStrokes.h"

namespace nimbra {

void LongBrush::Describe(Fields& fields) { fields("Hand", Hand)("Strokes", Strokes); }

void LongBrush::OnLateUpdate() {
  const SceneObject& room = *object->Parent();
  const Vec3 hand = room.ToLocal(Hand->Position());
  const Vec2 way(room.ToLocal(Strokes->object->ToWorld(Vec3(Strokes->Tip(), 0))) - hand);
  object->SetLocalPosition(hand);
  // The object grows along y, but atan2 counts from x: straight up gives 90 - 90 = 0.
  object->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x)) - 90});
  object->SetHeight(glm::length(way));
}

}  // namespace nimbra

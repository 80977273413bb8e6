/*
 * Moves a card between its home and a slot, and measures its distance to one. Reset and Fill set
 * CanDrag and FillIndex as a pair: a free card has true and -1, a placed one false and the slot's
 * index.
 */
#include "nimbra/video/older/ExerciseCard.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"

namespace nimbra {
namespace {

constexpr Color kRestingBlue{73 / 255.0f, 171 / 255.0f, 248 / 255.0f, 1};
constexpr float kHeldScale = 1.2f;
constexpr float kReach = 1;  // in world units

}  // namespace

void ExerciseCard::Describe(Fields& fields) {
  VideoPiece::Describe(fields);
  fields("Label", Label)("restScale", restScale)("placedColor", placedColor);
}

const std::string& ExerciseCard::Written() const { return Label->GetText(); }

void ExerciseCard::Deal(const std::string& text) {
  // At a later deal the card may still lie in a slot, so its position is taken only once.
  if (!oldPosition) oldPosition = object->LocalPosition();
  Label->SetText(text);
  Reset();
}

void ExerciseCard::Reset() {
  CanDrag = true;
  FillIndex = -1;
  // The scaling begun by Fill may still run, and would overwrite the resting scale.
  Tween::KillAll(object);
  object->SetLocalPosition(*oldPosition);
  object->SetLocalScale({restScale, restScale, 1});
  Label->color = kRestingBlue;
}

void ExerciseCard::OnMoved(PointerEvent&) { object->SetLocalScale({kHeldScale, kHeldScale, 1}); }

float ExerciseCard::DistanceTo(const SceneObject& slot) const {
  return glm::distance(Vec2(object->Position()), Vec2(slot.Position()));
}

bool ExerciseCard::IsNear(const SceneObject& slot) const { return DistanceTo(slot) < kReach; }

void ExerciseCard::Fill(int index, const SceneObject& slot) {
  CanDrag = false;
  FillIndex = index;
  object->SetPosition(slot.Position());
  // The tween works on the local scale: a slot of world scale 3 under a parent of 2 needs 1.5.
  Tween::Scale(object, slot.WorldScale() / object->Parent()->WorldScale(), 0.1f).With(Ease::Linear);
  Label->color = placedColor;
}

}  // namespace nimbra

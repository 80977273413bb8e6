/*
 * Moves one word between its slot and the sea. LieOn ties word and slot together and closes both;
 * WashAway opens the slot and flies to the mooring that MoorAt has set, and from then on the word
 * rides with its point. A press ends the ride until FloatBack resumes it.
 */
#include "nimbra/props/beach/BeachWord.h"

#include "engine/motion/Tween.h"
#include "nimbra/props/beach/BeachSlot.h"

namespace nimbra {
namespace {

constexpr float kRim = 56;  // of its tile, beyond the text, and room to tilt

}  // namespace

void BeachWord::LieOn(BeachSlot& slot) {
  Slot = &slot;
  slot.word = this;
  CanDrag = slot.CanEnter = false;
  Tween::KillAll(object, Tween::Property::Position);  // it may hop
  object->SetLocalPosition(slot.object->LocalPosition());
  object->SetLocalScale(slot.object->LocalScale());
}

float BeachWord::WidthAfloat() const { return object->Size().x + kRim; }

void BeachWord::MoorAt(float x, float scale) {
  afloat_ = scale;
  // An offset from the point, not a place, so the word follows when the point moves. `Point` must
  // be set by now.
  _dis_X = x - object->Parent()->ToLocal(Point->object->Position()).x;
  if (rides_) object->SetLocalScale(scale);
}

RoutineHandle BeachWord::WashAway() {
  Slot->CanEnter = true;
  return StartRoutine(MoveTo_MovePos());
}

Routine BeachWord::MoveTo_MovePos() {
  const Vec3 start = object->LocalPosition();
  const float scale = object->LocalScale().x;
  co_await Over(manner.flightSeconds, [&](float share) {
    const bool evenly = manner.fliesEvenly;
    // Unless it flies evenly, each frame starts from where the word is: with 100 to go, shares of
    // 0.1 and 0.2 leave 90 and then 72.
    object->SetLocalPosition(Lerp(evenly ? start : object->LocalPosition(), Mooring(), share));
    object->SetLocalRotation(Lerp(evenly ? kNoRotation : object->LocalRotation(),
                                  Point->object->LocalRotation(), share));
    object->SetLocalScale(Lerp(scale, afloat_, share));
  });
  rides_ = CanDrag = true;
}

Vec3 BeachWord::Mooring() const {
  return object->Parent()->ToLocal(Point->object->Position()) + Vec3(_dis_X, 0, 0);
}

void BeachWord::OnLateUpdate() {
  if (!rides_) return;
  object->SetLocalPosition(Mooring());
  object->SetLocalRotation(Point->object->LocalRotation());
}

void BeachWord::OnPressed(PointerEvent& event) {
  // Else the next late update would pull it back to its mooring.
  rides_ = false;
  object->SetLocalRotation(kNoRotation);
  object->SetLocalScale(Slot->object->LocalScale() * manner.heldScale);
  theScale = object->LocalScale().x;
  SetRang();
  if (manner.jumpsToFinger) SetDragPos(event);
}

void BeachWord::FloatBack() {
  object->SetLocalScale(afloat_);
  // The next late update restores place and tilt.
  rides_ = true;
}

BeachSlot* BeachWord::EqualSlotUnderFinger() const {
  BeachSlot* slot = dynamic_cast<BeachSlot*>(Target());
  return slot && slot->text == text ? slot : nullptr;
}

float BeachWord::DistanceTo(const BeachSlot& slot) const {
  return glm::distance(object->LocalPosition(), slot.object->LocalPosition());
}

}  // namespace nimbra

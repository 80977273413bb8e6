/*
 * Moves the strip in three phases: finger steps while held, a glide that slows down, and a snap to
 * the nearest multiple of the card distance. Each movement goes through MoveTo, which places the
 * strip and then tells the panel, so the cards follow it. Settle runs the last two phases as a
 * routine, during which StopDrag keeps a new drag from starting.
 */
#include "nimbra/developer/picker/SelectLessonDragMessage.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "nimbra/developer/picker/LessonsPanel.h"

namespace nimbra {
namespace {

// How many frames before their ends the glide and the snap are cut short.
constexpr float kGlideRest = 10;
constexpr float kSnapRest = 3;

}  // namespace

void SelectLessonDragMessage::Describe(Fields& fields) {
  fields("pancel", pancel)("Speed", Speed)("StopNextSpeed", StopNextSpeed);
  fields("LimitedScope", LimitedScope)("CanDrag", CanDrag);
}

void SelectLessonDragMessage::Reset() {
  StopAllRoutines();
  // Stopping Settle midway skips its last line, so StopDrag has to be cleared here or no later
  // drag could begin.
  StopDrag = held_ = false;
  if (SceneObject* strip = object->Child(0)) strip->SetAnchoredPosition({0, 0});
}

void SelectLessonDragMessage::OnBeginDrag(PointerEvent&) { held_ = CanDrag && !StopDrag; }

void SelectLessonDragMessage::OnDrag(PointerEvent& event) {
  if (!held_) return;
  // The pointer moves in screen pixels and the strip in canvas units, hence the division.
  const float step = event.delta.x / object->FindAbove<Canvas>()->ScaleFactor();
  lastStep_ = glm::clamp(step, LimitedScope.x, LimitedScope.y);
  lastStepFrame_ = Now().frame;
  MoveTo(X() + lastStep_, lastStep_);
}

void SelectLessonDragMessage::OnEndDrag(PointerEvent&) {
  // A finger that has not moved for more than one frame before lifting gives no glide, only the
  // snap.
  const bool rested = Now().frame - lastStepFrame_ > 1;
  if (std::exchange(held_, false)) StartRoutine(Settle(rested ? 0 : lastStep_));
}

Routine SelectLessonDragMessage::Settle(float step) {
  StopDrag = true;
  const float braking = Speed * kFrameSeconds;
  // The step shrinks by one braking each frame. A step of 12 brakings moves the strip by 12, 11
  // and 10 of them, then the loop ends at 9.
  while (braking > 0 && std::abs(step) >= kGlideRest * braking) {
    MoveTo(X() + step, step);
    step -= std::copysign(braking, step);
    co_await NextFrame();
  }

  // With cards 300 apart, a strip at -430 rounds to -1 card, so it heads for -300 in direction 1.
  const float target = RoundToInt(X() / pancel->MoveDis) * pancel->MoveDis;
  const float direction = glm::sign(target - X());
  const float pace = StopNextSpeed * kFrameSeconds;
  while (pace > 0 && std::abs(target - X()) > kSnapRest * pace) {
    MoveTo(X() + direction * pace, direction);
    co_await NextFrame();
  }
  // The last short stretch is covered in one jump, which lands exactly on the card whatever the
  // pace was.
  MoveTo(target, direction);
  StopDrag = false;
}

float SelectLessonDragMessage::X() const { return object->Child(0)->AnchoredPosition().x; }

void SelectLessonDragMessage::MoveTo(float x, float direction) {
  object->Child(0)->SetAnchoredPosition({x, 0});
  pancel->DealData(x, direction);
}

}  // namespace nimbra

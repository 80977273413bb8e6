/*
 * Drives the look of a press: the pointer handlers only set a flag, and the late update turns it
 * into a tint and one step of a spring. The spring's depth becomes a scale that a routine puts on
 * for drawing and takes off at the end of the frame. Disabling clears all of it at once.
 */
#include "engine/ui/Control.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"

namespace engine {
namespace {

// The spring, for one frame: it is nearly down after two, and overshoots once on its way back.
constexpr float kPull = 0.5f;
constexpr float kKeptSpeed = 0.4f;
constexpr float kAtRest = 0.01f;

}  // namespace

void Control::Describe(Fields& fields) {
  fields("interactable", interactable)("feedback", feedback);
  fields("pressedScale", pressedScale)("pressedTint", pressedTint)("lockedTint", lockedTint);
}

bool Control::IsInteractable() const {
  return interactable && CanvasGroup::AllowsInteraction(*object);
}

void Control::OnPointerDown(PointerEvent&) { held_ = IsInteractable(); }

void Control::OnDisable() {
  held_ = false;
  depth_ = speed_ = 0;
  Tint(kWhite);
  RestoreScale();
}

void Control::OnLateUpdate() {
  const bool down = feedback && held_;
  // Only the control's own lock tints it; one that a canvas group locks stays white.
  Tint(feedback && !interactable ? lockedTint : down ? pressedTint : kWhite);

  // Held from rest, the depth runs 0.5, 0.95, 1.155 and then settles towards 1.
  speed_ = speed_ * kKeptSpeed + (down - depth_) * kPull;
  depth_ += speed_;
  // Without this cut the depth would only creep towards 0, and a routine would start in every
  // frame.
  if (std::abs(depth_) + std::abs(speed_) < kAtRest) depth_ = speed_ = 0;
  if (depth_ != 0) StartRoutine(ScaleWhileDrawn(1 + (pressedScale - 1) * depth_));
}

void Control::Tint(Color tint) {
  // The tree is walked only when the colour changes, so a graphic added during a press isn't
  // tinted by it.
  if (std::exchange(tint_, tint) == tint) return;
  for (Graphic* graphic : object->FindAllBelow<Graphic>()) {
    // Graphics of a control nested in this one belong to that control.
    if (graphic->object->FindAbove<Control>() == this) graphic->tint = tint;
  }
}

Routine Control::ScaleWhileDrawn(float factor) {
  ownScale_ = object->LocalScale();
  object->SetLocalScale(drawnScale_ = *ownScale_ * factor);
  co_await EndOfFrame();
  RestoreScale();
}

// Unless somebody has set another meanwhile.
void Control::RestoreScale() {
  if (ownScale_ && object->LocalScale() == drawnScale_) object->SetLocalScale(*ownScale_);
  ownScale_.reset();
}

}  // namespace engine

/*
 * Carries an item from press to drop, tap or return. A press that is taken sets held_ and
 * remembers the item's home; drags then move it and keep target_ up to date, and the lift ends in
 * a release or a cut-off. A refused press leaves only its time, and a later drag or click may
 * still redeem it by replaying the steps that were missed. GoBack needs the home that a press
 * recorded.
 */
#include "nimbra/props/TouchItem.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/DropTarget.h"

namespace nimbra {
namespace {

constexpr double kMoment = 0.4;  // seconds; an earlier press may have been meant for something else

// The low end is tested first and so wins if the ends cross: Within(5, 8, 3) gives 8, where
// std::clamp would be undefined.
float Within(float value, float low, float high) {
  return value < low ? low : std::min(value, high);
}

}  // namespace

void TouchItem::Describe(Fields& fields) {
  fields("CanDrag", CanDrag)("Movable", Movable)("ComesToFront", ComesToFront);
  fields("DragObject", Optional(DragObject))("Pressed", Pressed)("Released", Released)("Tapped",
                                                                                       Tapped);
}

DropTarget* TouchItem::Target() const { return target_; }

// --- One touch ---

void TouchItem::OnPointerDown(PointerEvent& event) {
  mayBeTap_ = false;
  cameEarly_.reset();
  if (held_) return;
  if (!CanBeTouched()) {
    cameEarly_ = Now().time;
    return;
  }
  held_ = true;
  dragged_ = false;
  StartTime = UserDataManager::TimeStamp();
  if (Movable) {
    const SceneObject& moving = Moving();
    // A press during the way back keeps the old home; otherwise the point in mid-flight would
    // become the place to return to.
    if (!goingBack_.Running()) {
      home_ = {moving.Parent(), moving.SiblingIndex(), moving.AnchoredPosition(),
               moving.LocalRotation(), moving.LocalScale()};
    }
    goingBack_.Stop();
    travels_ = false;
    // This comes after the home is recorded, which must hold the order from before the press.
    if (ComesToFront) object->MoveToLast();
  }
  OnPressed(event);
  Pressed();
}

// A press refused at 10.0 is taken at 10.3 if its turn has come by then, but no longer at 10.5.
// OnPointerDown clears the remembered time, so one refusal is redeemed at most once.
bool TouchItem::TakeEarlyPress(PointerEvent& event) {
  if (!cameEarly_ || Now().time - *cameEarly_ > kMoment || !CanBeTouched()) return false;
  OnPointerDown(event);
  return held_;
}

void TouchItem::OnBeginDrag(PointerEvent& event) {
  if (!held_) TakeEarlyPress(event);
  if (!held_ || !CanDrag) return;
  dragged_ = true;
  // The item lies under the finger and would itself be hit; letting presses through is what allows
  // AimAt to find a target beneath it.
  LetPressesThrough(true);
  DragBegan();
}

void TouchItem::OnDrag(PointerEvent& event) {
  // The drag began while the item was still refused, so its beginning is made up for here.
  if (!held_ && TakeEarlyPress(event)) OnBeginDrag(event);
  if (!held_ || !CanDrag) return;
  SetDragPos(event);
  AimAt(event);
  OnMoved(event);
}

void TouchItem::OnPointerUp(PointerEvent& event) {
  // A lift without a press that was taken ends here, and so does a second lift, as held_ is
  // already cleared.
  if (!std::exchange(held_, false)) return;
  EndTime = UserDataManager::TimeStamp();
  cutOff_ = event.interrupted;
  // An interrupted press counts as a drop only if the item asks for it and time is not standing
  // still.
  const bool drops = !event.interrupted || (DropsWhenCutOff && Now().scale != 0);
  const bool lifted = drops && IsLive();
  if (dragged_) {
    // A target may have come under a finger that rested.
    if (CanDrag && lifted) AimAt(event);
    LetPressesThrough(false);
    if (CanDrag && lifted && !target_) TellOfBareTargets();
  }

  if (CanDrag && lifted) {
    mayBeTap_ = !dragged_;
    OnReleased();
    Released();
  } else if (CanDrag) {
    // The target is left before the item goes home, so the cut-off handlers find no target.
    AimAt(nullptr);
    GoBack();
    OnCutOff();
    CutOff();
  }
  // Only now is the target let go, because the release handlers read it through Target().
  AimAt(nullptr);
}

void TouchItem::OnPointerClick(PointerEvent& event) {
  // A quick tap may be pressed and lifted before its turn comes. The click then replays both, and
  // OnPointerUp sets mayBeTap_ for the next line.
  if (!event.dragging && TakeEarlyPress(event)) OnPointerUp(event);
  // CanDrag is asked again because a release handler may have cleared it, and then no tap follows.
  if (!std::exchange(mayBeTap_, false) || !CanDrag) return;
  OnTapped();
  Tapped();
}

// --- Moving ---

void TouchItem::SetDragPos(const PointerEvent& event) {
  std::optional<Vec3> point = event.WorldPoint(Moving());
  if (!point) return;
  if (const std::optional<Rect> bounds = Bounds()) {
    point->x = Within(point->x, bounds->min.x, bounds->max.x);
    point->y = Within(point->y, bounds->min.y, bounds->max.y);
  }
  Moving().SetPosition(*point);
}

RoutineHandle TouchItem::GoBack(float seconds, Ease ease) {
  goingBack_.Stop();
  // Without a recorded home, or with its parent gone, the item stays where it is and the handle is
  // empty.
  if (!home_ || !home_->parent) return {};
  SceneObject& moving = Moving();
  // Keeping the world place lets the way back start where the item is seen; the order is set
  // afterwards, as it counts among the new siblings.
  moving.SetParent(home_->parent, Keep::World);
  moving.SetSiblingIndex(home_->order);
  travels_ = seconds > 0 && object->IsShown();
  if (travels_) return goingBack_ = StartRoutine(Travel(*home_, seconds, ease));
  Arrive();
  return {};
}

void TouchItem::Arrive() {
  travels_ = false;
  Moving().SetAnchoredPosition(home_->place);
  Moving().SetLocalRotation(home_->rotation);
  Moving().SetLocalScale(home_->scale);
}

// An item hidden on its way is put straight into its home, so that it is not found halfway when
// shown again.
void TouchItem::OnDisable() {
  if (travels_ && !object->IsShown()) Arrive();
}

Routine TouchItem::Travel(Home home, float seconds, Ease ease) {
  const Vec2 place = Moving().AnchoredPosition();
  const Quat rotation = Moving().LocalRotation();
  const Vec3 scale = Moving().LocalScale();
  // Only the place follows the ease; rotation and scale go evenly with the share.
  co_await Over(seconds, [&](float share) {
    Moving().SetAnchoredPosition(place + (home.place - place) * Eased(ease, share));
    Moving().SetLocalRotation(Lerp(rotation, home.rotation, share));
    Moving().SetLocalScale(Lerp(scale, home.scale, share));
  });
  travels_ = false;
}

// --- Targets ---

void TouchItem::LetPressesThrough(bool through) {
  Moving().GetOrAdd<CanvasGroup>()->raycast = !through;
}

void TouchItem::AimAt(const PointerEvent& event) {
  DropTarget* target = event.hit ? event.hit->FindAbove<DropTarget>() : nullptr;
  AimAt(target && target->Accepts(*this) ? target : nullptr);
}

// A developer sees the item go back, and nothing else says why.
void TouchItem::TellOfBareTargets() const {
  SceneObject* screen = object;
  while (screen->Parent()) screen = screen->Parent();
  for (DropTarget* target : screen->FindAllBelow<DropTarget>()) {
    // Each target is told of once, and only if it would have accepted this item.
    if (target->toldBare_ || !target->IsLive() || !target->Accepts(*this)) continue;
    const auto graphics = target->object->FindAllBelow<Graphic>();
    if (std::ranges::any_of(graphics, &Graphic::raycast)) continue;
    target->toldBare_ = true;
    Print("Nothing can be dropped on {0}: it has no graphic that takes presses",
          target->object->name);
  }
}

void TouchItem::AimAt(DropTarget* target) {
  if (target == target_) return;
  // target_ is changed before either call, so Target() already gives the new target while the old
  // one is being left.
  if (DropTarget* left = std::exchange(target_, target)) left->Leave(*this);
  if (target_) target_->Enter(*this);
}

}  // namespace nimbra

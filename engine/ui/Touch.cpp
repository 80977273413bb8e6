/*
 * Leads one touch from press to release. PutDown finds who takes the press and who may take a
 * drag, MoveTo starts the drag once the slack is passed, and Lift or Interrupt ends what is left.
 * BeginFrame has to come before the frame's other calls, as it clears the marks that they set.
 */
#include "engine/ui/Touch.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/draw/View.h"

namespace engine {
namespace {

// Works on a copy, so a receiver that ends the drag while it is told can't change the list being
// gone through.
Receivers StillLive(Receivers receivers) {
  std::erase_if(receivers, [](const auto& one) { return !one || !one->IsLive(); });
  return receivers;
}

// In pixels, of whoever gives the most.
float SlackOf(const Receivers& dragged, Vec2 way) {
  float slack = 0;
  for (const Ref<Component>& one : dragged)
    slack = std::max(slack, dynamic_cast<const DragHandler&>(*one).DragSlack(way));
  // The usual 1/60 is 18 pixels on a screen 1080 high.
  return slack * Stage::Current().ScreenSize().y;
}

}  // namespace

void Touch::BeginFrame() {
  wentDown = wentUp = false;
  event.delta = Vec2(0);
}

void Touch::PutDown(Vec2 position, SceneObject* hit) {
  // Only the finger's number outlives the touch before.
  event = {.finger = event.finger, .position = position, .pressPosition = position, .hit = hit};
  isDown = wentDown = true;
  Hover(event.hit);
  event.pressed = TakerFrom<PressHandler>(event.hit);
  event.dragged = TakerFrom<DragHandler>(event.hit);
  pressed_ = ReceiversOn<PressHandler>(event.pressed);
  Tell(pressed_, &PressHandler::OnPointerDown, event);
}

void Touch::MoveTo(Vec2 position) {
  if (position == event.position) return;
  event.delta = position - event.position;
  event.position = position;
  if (!isDown) return;
  if (!event.dragging) BeginDrag();
  event.hit = ObjectAt(position);  // now that what is dragged lets presses through
  if (event.dragging) Tell(StillLive(dragged_), &DragHandler::OnDrag, event);
  Hover(event.hit);
}

void Touch::Rest() {
  // Things may move under a finger that rests, so what it hovers over is looked up again, unless
  // this frame's press or move has done so.
  if (!isDown || wentDown || event.IsMoving()) return;
  event.hit = ObjectAt(event.position);
  Hover(event.hit);
}

void Touch::BeginDrag() {
  const Receivers dragged = ReceiversOn<DragHandler>(event.dragged);
  const Vec2 way = event.position - event.pressPosition;
  if (dragged.empty() || glm::length(way) <= SlackOf(dragged, way)) return;
  dragged_ = dragged;
  event.dragging = true;
  // If another object has the press, it gets its release now, marked as interrupted, and no click
  // later. If it is the same object, the press lasts until the finger is lifted.
  event.interrupted = event.dragged != event.pressed;
  if (event.interrupted) EndPress();
  event.interrupted = false;
  Tell(dragged_, &DragHandler::OnBeginDrag, event);
}

void Touch::Lift() {
  if (!isDown) return;
  // What lies under the finger is settled before the release can change it.
  event.hit = ObjectAt(event.position);
  const bool isClick = TakerFrom<PressHandler>(event.hit) == event.pressed;
  // Copied first, because EndPress empties the list.
  const Receivers clicked = isClick ? pressed_ : Receivers();
  EndPress();
  Tell(StillLive(clicked), &PressHandler::OnPointerClick, event);
  if (event.dragging) {
    Tell(ReceiversOn<DropHandler>(TakerFrom<DropHandler>(event.hit)), &DropHandler::OnDrop, event);
  }
  End();
}

void Touch::Interrupt() {
  event.interrupted = true;
  End();
}

bool Touch::Keeps(const SceneObject* object, Vec2 wantedAt) const {
  const auto keepsTo = [](const auto& one) {
    const auto* handler = dynamic_cast<const PressHandler*>(one.Get());
    return handler && handler->KeepsToOneFinger();
  };
  if (!isDown || !event.pressed || std::ranges::none_of(pressed_, keepsTo)) return false;
  if (event.pressed == object) return true;
  // What is dragged lets presses through to its goal.
  const std::optional<Vec2> point = ViewOf(*event.pressed).ScreenToLocal(*event.pressed, wantedAt);
  // A dragged object may no longer be hit itself, so a place within the rectangle of the pressed
  // one counts too.
  return event.dragging && point && event.pressed->LocalRect().Contains(*point);
}

void Touch::LetGo(const SceneObject* object) {
  if (!isDown || !object) return;
  // Set only while the release and the drag's end are told, since the touch itself goes on.
  event.interrupted = true;
  if (event.pressed == object) {
    EndPress();
    event.pressed = nullptr;
  }
  if (event.dragged == object) {
    EndDrag();
    event.dragged = nullptr;
  }
  event.interrupted = false;
}

// The list is emptied before anyone is told, so a later End doesn't release them twice.
void Touch::EndPress() { Tell(std::exchange(pressed_, {}), &PressHandler::OnPointerUp, event); }

void Touch::EndDrag() { Tell(std::exchange(dragged_, {}), &DragHandler::OnEndDrag, event); }

void Touch::End() {
  // Cleared first, so a receiver that ends the touch again from within finds nothing to do.
  if (!std::exchange(isDown, false)) return;
  wentUp = true;
  EndPress();
  EndDrag();
  Hover(nullptr);
}

void Touch::Hover(SceneObject* object) {
  Refs<SceneObject> now;
  for (; object; object = object->Parent()) now.emplace_back(object);
  const auto before = std::exchange(entered_, now);

  const auto tellThoseOf = [this](const auto& these, const auto& butNotOf, auto hear) {
    for (const Ref<SceneObject>& one : these) {
      // From one child to its sibling, only these two are told; their parent is in both lists and
      // stays entered.
      if (std::ranges::count(butNotOf, one.Get(), &Ref<SceneObject>::Get) > 0) continue;
      Tell(ReceiversOn<HoverHandler>(one), hear, event);
    }
  };
  tellThoseOf(before, now, &HoverHandler::OnPointerExit);
  tellThoseOf(now, before, &HoverHandler::OnPointerEnter);
}

}  // namespace engine

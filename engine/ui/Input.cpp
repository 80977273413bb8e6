#include "engine/ui/Input.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/ui/Receivers.h"

namespace engine {
namespace {

// A small finger wobbles: up to this share of the screen's height a touch has not moved.
constexpr float kWobble = 1.0f / 60;

// A receiver may destroy the others, so each is looked up only when its turn comes.
template <class Handler, class Parameter, class Argument>
void Tell(const Receivers& receivers, void (Handler::*hear)(Parameter), Argument& argument) {
  for (const Ref<Component>& receiver : receivers) {
    if (auto* handler = dynamic_cast<Handler*>(receiver.Get())) {
      Guarded([&] { (handler->*hear)(argument); });
    }
  }
}

Receivers StillLive(Receivers receivers) {
  std::erase_if(receivers, [](const auto& one) { return !one || !one->IsLive(); });
  return receivers;
}

}  // namespace

Input::Input() {
  Stage& stage = Stage::Current();
  stage.At(Phase::Input).Add(this, [this] { Deliver(); });
  stage.focusChanged.Add(this, [this](bool gained) {
    if (!gained) waiting_.push_back([this] { Interrupt(); });
  });
  stage.backgroundChanged.Add(this, [this](bool away) {
    if (away) waiting_.push_back([this] { Interrupt(); });
  });
}

// --- Feeding ---

void Input::Press(Vec2 position) {
  waiting_.push_back([this, position] {
    if (down_) return;
    touch_ = {.position = position, .pressPosition = position};
    PutDown();
  });
}

void Input::Move(Vec2 position) {
  waiting_.push_back([this, position] { MoveTo(position); });
}

void Input::Release(Vec2 position) {
  Move(position);
  waiting_.push_back([this] { Lift(); });
}

void Input::TurnWheel(Vec2 notches) {
  waiting_.push_back([this, notches] {
    Tell(ReceiversOn<WheelHandler>(TakerFrom<WheelHandler>(ObjectAt(Position()))),
         &WheelHandler::OnWheel, notches);
  });
}

void Input::PressKey(Key key) {
  waiting_.push_back([this, key] {
    keys_.push_back(key);
    keyPressed(key);
  });
}

void Input::Type(std::string text) {
  waiting_.push_back([this, text = std::move(text)] { typed(text); });
}

bool Input::WasPressed(Key key) const { return std::ranges::count(keys_, key) > 0; }

// --- Delivering ---

void Input::Deliver() {
  wentDown_ = wentUp_ = false;
  touch_.delta = Vec2(0);
  keys_.clear();
  for (const auto& step : std::exchange(waiting_, {})) step();
  // Things also move under a finger that rests.
  if (down_ && !wentDown_ && !touch_.IsMoving()) Hover(ObjectAt(Position()));
}

void Input::PutDown() {
  down_ = wentDown_ = true;
  const Ref<SceneObject> hit = ObjectAt(Position());
  if (const Canvas* canvas = hit ? hit->FindAbove<Canvas>() : nullptr) {
    touch_.camera = canvas->GetCamera();
  }
  Hover(hit);
  selected_ = touch_.pressed = TakerFrom<PressHandler>(hit);
  touch_.dragged = TakerFrom<DragHandler>(hit);
  pressed_ = ReceiversOn<PressHandler>(touch_.pressed);
  Tell(pressed_, &PressHandler::OnPointerDown, touch_);
}

void Input::MoveTo(Vec2 position) {
  if (position == touch_.position) return;
  touch_.delta = position - touch_.position;
  touch_.position = position;
  if (!down_) return;
  Drag();
  Hover(ObjectAt(position));
}

void Input::Drag() {
  if (!touch_.dragging) {
    const float wobble = kWobble * Stage::Current().ScreenSize().y;
    if (glm::distance(touch_.position, touch_.pressPosition) <= wobble) return;
    dragged_ = ReceiversOn<DragHandler>(touch_.dragged);
    if (dragged_.empty()) return;
    touch_.dragging = true;
    touch_.interrupted = touch_.dragged != touch_.pressed;
    if (touch_.interrupted) EndPress();
    touch_.interrupted = false;
    Tell(dragged_, &DragHandler::OnBeginDrag, touch_);
  }
  Tell(StillLive(dragged_), &DragHandler::OnDrag, touch_);
}

void Input::Lift() {
  if (!down_) return;
  // What lies under the pointer is settled before the release can change it.
  const Ref<SceneObject> hit = ObjectAt(Position());
  const Receivers clicked = TakerFrom<PressHandler>(hit) == touch_.pressed ? pressed_ : Receivers();
  EndPress();
  Tell(StillLive(clicked), &PressHandler::OnPointerClick, touch_);
  if (touch_.dragging) {
    Tell(ReceiversOn<DropHandler>(TakerFrom<DropHandler>(hit)), &DropHandler::OnDrop, touch_);
  }
  EndTouch();
}

void Input::Interrupt() {
  touch_.interrupted = true;
  EndTouch();
}

void Input::EndPress() { Tell(std::exchange(pressed_, {}), &PressHandler::OnPointerUp, touch_); }

void Input::EndTouch() {
  if (!std::exchange(down_, false)) return;
  wentUp_ = true;
  EndPress();
  Tell(std::exchange(dragged_, {}), &DragHandler::OnEndDrag, touch_);
  Hover(nullptr);
}

void Input::Hover(SceneObject* object) {
  Refs<SceneObject> now;
  for (; object; object = object->Parent()) now.emplace_back(object);
  const auto before = std::exchange(entered_, now);

  const auto tellThoseOf = [this](const auto& these, const auto& butNotOf, auto hear) {
    for (const Ref<SceneObject>& one : these) {
      if (std::ranges::count(butNotOf, one.Get(), &Ref<SceneObject>::Get) > 0) continue;
      Tell(ReceiversOn<HoverHandler>(one), hear, touch_);
    }
  };
  tellThoseOf(before, now, &HoverHandler::OnPointerExit);
  tellThoseOf(now, before, &HoverHandler::OnPointerEnter);
}

}  // namespace engine

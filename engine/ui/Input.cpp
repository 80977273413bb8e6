/*
 * Queues what windows and hands feed it and plays it to the scene once a frame, in the order it
 * came. A step that puts a finger down or lifts it carries that finger, and the first step of a
 * second finger ends the frame's delivery, so everything behind it waits too. A press finds its
 * hit and its taker, may be refused, and otherwise makes its touch the latest and its taker the
 * selected object. Lost focus and a stopped clock interrupt the touches.
 */
#include "engine/ui/Input.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/io/Format.h"

namespace engine {
namespace {

constexpr int kMostFramesToWait = 3;  // for other fingers; a whole palm would wait for ever

// What counts as one tap after the other on the same spot.
constexpr double kTapSeconds = 0.4;
constexpr float kTapReach = 1.0f / 15;  // of the screen's height

std::string PathOf(const SceneObject& object) {
  const SceneObject* parent = object.Parent();
  return parent ? PathOf(*parent) + "/" + object.name : object.name;
}

bool IsNear(Vec2 one, Vec2 other) {
  return glm::distance(one, other) <= kTapReach * Stage::Current().ScreenSize().y;
}

// Who takes a press, or why nobody does.
std::string Outcome(const SceneObject* hit, const SceneObject* taker) {
  if (!hit) return "nothing is there";
  if (!taker) return PathOf(*hit) + " takes no presses and covers what is behind it";
  std::string outcome = PathOf(*taker);
  for (const Component* receiver : ReceiversOn<PressHandler>(taker)) {
    const char* refusal = dynamic_cast<const PressHandler*>(receiver)->Refusal();
    if (refusal) outcome += Format(" is {0}", refusal);
  }
  return outcome;
}

}  // namespace

Input::Input() {
  Stage& stage = Stage::Current();
  stage.At(Phase::Input).Add(this, [this] { Deliver(); });
  stage.focusChanged.Add(this, [this](bool gained) {
    // Fed like a gesture, so that what was queued earlier is still played first.
    if (!gained) Feed([this] { InterruptAll(); });
  });
  stage.backgroundChanged.Add(this, [this](bool away) {
    if (away) Feed([this] { InterruptAll(); });
  });
}

// --- Feeding ---

void Input::Feed(std::function<void()> step, std::optional<Finger> finger) {
  waiting_.push_back({std::move(step), finger, Now().frame});
}

void Input::Press(Vec2 position, Finger finger) {
  Feed([=, this] { PutDown(position, finger); }, finger);
}

void Input::Move(Vec2 position, Finger finger) {
  Feed([=, this] {
    // A finger without a touch has nothing to move. The mouse keeps its touch, so it also moves
    // while it is up.
    if (Touch* touch = Find(finger)) touch->MoveTo(position);
  });
}

void Input::Release(Vec2 position, Finger finger) {
  // Moves first, so the touch is lifted at its final position.
  Move(position, finger);
  Feed(
      [=, this] {
        if (Touch* touch = Find(finger)) Lift(*touch);
      },
      finger);
}

void Input::TurnWheel(Vec2 notches) {
  Feed([=, this] {
    // The mouse's touch is never erased, so Find can't return null here.
    SceneObject* pointed = ObjectAt(Find(kMouse)->event.position);
    Tell(ReceiversOn<WheelHandler>(TakerFrom<WheelHandler>(pointed)), &WheelHandler::OnWheel,
         notches);
  });
}

void Input::PressKey(Key key) {
  Feed([=, this] {
    // Noted before the event, so listeners already see it in WasPressed.
    keys_.push_back(key);
    keyPressed(key);
  });
}

void Input::Type(std::string text) {
  Feed([this, text = std::move(text)] { typed(text); });
}

// --- Asking ---

bool Input::WasPressed(Key key) const { return std::ranges::count(keys_, key) > 0; }

const Touch* Input::TouchOf(Finger finger) const {
  const auto found =
      std::ranges::find(touches_, finger, [](const Touch& touch) { return touch.event.finger; });
  return found == touches_.end() ? nullptr : &*found;
}

Touch* Input::Find(Finger finger) { return const_cast<Touch*>(TouchOf(finger)); }

// --- Delivering ---

void Input::Deliver() {
  keys_.clear();
  // A lifted touch stays until the next frame, so the scene can see that it went up. The latest
  // stays longer, because latest_ points to it.
  std::erase_if(touches_, [this](const Touch& touch) {
    return !touch.isDown && &touch != latest_ && touch.event.finger != kMouse;
  });
  for (Touch& touch : touches_) touch.BeginFrame();

  NoticePause();
  std::optional<Finger> acting;
  // The count is taken once: what a step feeds while it runs waits for the next frame.
  for (size_t left = waiting_.size(); left > 0; --left) {
    const auto& [run, finger, frame] = waiting_.front();
    const bool another = finger && acting && finger != acting;
    // With one finger served, another's step fed in frame 10 is held back up to frame 13 and goes
    // through in frame 14.
    if (another && Now().frame - frame <= kMostFramesToWait) break;
    if (finger) acting = finger;
    // Taken out first, because the pop ends the references bound above.
    const std::function<void()> step = std::move(run);
    waiting_.pop_front();
    step();
    // A step may have stopped the clock, and the touches must end before the next step runs.
    NoticePause();
  }
  for (Touch& touch : touches_) touch.Rest();
}

void Input::PutDown(Vec2 position, Finger finger) {
  Touch* touch = Find(finger);
  if (touch && touch->isDown) return;

  const Ref<SceneObject> hit = ObjectAt(position);
  const Ref<SceneObject> taker = TakerFrom<PressHandler>(hit);
  const auto tell = [&](const std::string& outcome) {
    LogInfo(Format("Press at {0}, {1}{2}: {3}", int(position.x), int(position.y),
                   Now().scale == 0 ? " in a pause" : "", outcome));
  };
  if (LandsOnWhatATapUncovered(position, taker)) {
    // The renewed time means that quick taps in a row are all held off, until more than 0.4
    // seconds pass between two.
    lastTap_->time = Now().realTime;
    return tell("a second tap, on what the first has uncovered");
  }
  // All fingers are asked before one has to let go, so a refused press leaves the other touches
  // and the selection as they were.
  for (const Touch& other : touches_) {
    if (other.Keeps(taker, position)) return tell("another finger holds it");
  }
  tell(Outcome(hit, taker));

  const Ref<SceneObject> moved = TakerFrom<DragHandler>(hit);
  for (Touch& other : touches_) {
    other.LetGo(taker);
    other.LetGo(moved);
  }
  // touches_ is a list, so adding or erasing others leaves this pointer valid.
  latest_ = touch ? touch : &touches_.emplace_back(finger);
  // A press that nobody takes clears the selection, and with it whoever had the keys.
  selected_ = taker;
  lastTap_.reset();
  if (taker) lastTap_ = {position, taker, Now().realTime};
  latest_->PutDown(position, hit);
}

void Input::Lift(Touch& touch) {
  if (&touch == latest_ && lastTap_) {
    // The wait for a second tap counts from the release, in real time, so it also runs in a pause.
    lastTap_->time = Now().realTime;
    if (!IsNear(touch.event.position, lastTap_->position)) lastTap_.reset();  // it was a drag
  }
  touch.Lift();
}

void Input::InterruptAll() {
  for (Touch& touch : touches_) touch.Interrupt();
}

void Input::NoticePause() {
  const bool wasPaused = std::exchange(paused_, Now().scale == 0);
  // Only the change into a pause interrupts; a touch that begins during one, as on a menu, goes
  // on.
  if (paused_ && !wasPaused) InterruptAll();
}

// The first may have closed a panel: then what lay behind it gets nothing of the second.
bool Input::LandsOnWhatATapUncovered(Vec2 position, const SceneObject* taker) const {
  if (!lastTap_ || Now().realTime - lastTap_->time > kTapSeconds) return false;
  if (!IsNear(position, lastTap_->position)) return false;
  const SceneObject* first = lastTap_->taker;
  // Only a press with a taker is stored, so a null one has gone since. If the first taker still
  // takes presses at its old spot, nothing was uncovered, and a quick tap on its neighbour counts.
  return !first ||
         (first != taker && TakerFrom<PressHandler>(ObjectAt(lastTap_->position)) != first);
}

}  // namespace engine

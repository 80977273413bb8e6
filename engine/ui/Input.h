#pragma once

#include <deque>
#include <functional>
#include <list>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Touch.h"

namespace engine {

// The keys that write no text. Escape is also the device's back key.
enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End };

// The fingers, the mouse and the keys: a service of the stage. A window or a `Hand` feeds it at any
// time; the scene hears of it in the next frame, in the same order, also while the lesson is
// paused. Each finger has its own touch, but only one goes down or up in a frame: so a screen that
// takes one answer can close before the next one comes. When the clock is stopped, every touch that
// is under way ends, as if the app had lost its focus: what was held is not dropped behind a panel.
class Input : public Object {
 public:
  Input();

  // --- Feeding; places are screen pixels from the lower left ---

  void Press(Vec2 position, Finger finger = kMouse);  // ignored while that finger is down
  void Move(Vec2 position, Finger finger = kMouse);
  void Release(Vec2 position, Finger finger = kMouse);
  void TurnWheel(Vec2 notches);
  void PressKey(Key key);
  void Type(std::string text);  // UTF-8

  // --- Asking: the pointer is the finger that went down last, for a thumb may rest ---

  Vec2 Position() const { return latest_->event.position; }
  bool IsDown() const { return latest_->isDown; }
  bool WentDown() const { return latest_->wentDown; }  // in this frame
  bool WentUp() const { return latest_->wentUp; }
  const Touch& Latest() const { return *latest_; }
  const Touch* TouchOf(Finger finger) const;  // null once the frame of its release is over
  bool WasPressed(Key key) const;

  // The object that took the latest press; it has the keys.
  SceneObject* Selected() const { return selected_; }
  void Select(SceneObject* object) { selected_ = object; }

  // Whoever is being typed into: while there is one, a device without keys shows its keyboard.
  Ref<Component> editor;

  Event<Key> keyPressed;
  Event<const std::string&> typed;

 private:
  struct Step {
    std::function<void()> run;
    std::optional<Finger> finger;  // that goes down or up
    int64_t frame = 0;             // when it was fed
  };
  // What a second tap is held against.
  struct Tap {
    Vec2 position{0};
    Ref<SceneObject> taker;
    double time = 0;
  };

  void Feed(std::function<void()> step, std::optional<Finger> finger = {});
  void Deliver();
  void PutDown(Vec2 position, Finger finger);
  void Lift(Touch& touch);
  void InterruptAll();
  void NoticePause();
  bool LandsOnWhatATapUncovered(Vec2 position, const SceneObject* taker) const;

  Touch* Find(Finger finger);

  std::deque<Step> waiting_;
  std::list<Touch> touches_{Touch(kMouse)};  // the mouse's stays, and so does the latest
  Touch* latest_ = &touches_.front();
  std::optional<Tap> lastTap_;
  Ref<SceneObject> selected_;
  bool paused_ = false;
  std::vector<Key> keys_;
};

}  // namespace engine

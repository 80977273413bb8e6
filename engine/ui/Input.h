#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Pointer.h"

namespace engine {

// The keys that write no text. Escape is also the device's back key.
enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End };

// The one pointer and the keys: a service of the stage. A window or a `Hand` feeds it at any time;
// the scene hears of it in the next frame, in the same order, also while the lesson is paused.
class Input : public Object {
 public:
  Input();

  // --- Feeding; places are screen pixels from the lower left ---

  void Press(Vec2 position);  // ignored while the pointer is down
  void Move(Vec2 position);
  void Release(Vec2 position);
  void TurnWheel(Vec2 notches);
  void PressKey(Key key);
  void Type(std::string text);  // UTF-8

  // --- Asking ---

  Vec2 Position() const { return touch_.position; }
  bool IsDown() const { return down_; }
  bool WentDown() const { return wentDown_; }  // in this frame
  bool WentUp() const { return wentUp_; }
  bool WasPressed(Key key) const;

  // The object that took the latest press; it has the keys.
  SceneObject* Selected() const { return selected_; }
  void Select(SceneObject* object) { selected_ = object; }

  // Whoever is being typed into: while there is one, a device without keys shows its keyboard.
  Ref<Component> editor;

  Event<Key> keyPressed;
  Event<const std::string&> typed;

 private:
  void Deliver();
  void MoveTo(Vec2 position);
  void PutDown();
  void Drag();
  void Lift();
  void Interrupt();
  void EndPress();
  void EndTouch();
  void Hover(SceneObject* object);

  std::vector<std::function<void()>> waiting_;
  PointerEvent touch_;
  Refs<Component> pressed_;
  Refs<Component> dragged_;
  Refs<SceneObject> entered_;  // the innermost first
  Ref<SceneObject> selected_;
  std::vector<Key> keys_;
  bool down_ = false;
  bool wentDown_ = false;
  bool wentUp_ = false;
};

}  // namespace engine

#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Receivers.h"

namespace engine {

// One finger on the screen, or the mouse: tells whoever takes it of its press, drag and hover.
// `Input` keeps one for each.
class Touch {
 public:
  explicit Touch(Finger finger) { event.finger = finger; }

  PointerEvent event;
  bool isDown = false;
  bool wentDown = false;  // in this frame
  bool wentUp = false;

  void BeginFrame();
  void PutDown(Vec2 position, SceneObject* hit);
  void MoveTo(Vec2 position);
  void Rest();  // things also move under a finger that doesn't
  void Lift();
  void Interrupt();  // the app lost its focus

  // Another finger wants that object: it is let go, unless its handler keeps to one finger.
  bool Keeps(const SceneObject* object, Vec2 wantedAt) const;
  void LetGo(const SceneObject* object);

 private:
  void BeginDrag();
  void EndPress();
  void EndDrag();
  void End();
  void Hover(SceneObject* object);

  Receivers pressed_;
  Receivers dragged_;
  Refs<SceneObject> entered_;  // the innermost first
};

}  // namespace engine

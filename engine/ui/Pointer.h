// What a component inherits, beside `Component`, to hear of the pointer. Presses, drags, drops and
// the wheel each go to the nearest object that takes them, from the one under the pointer upwards.
#pragma once

#include <optional>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

class Camera;
class SceneObject;

// One touch, from its press to its release. Places are screen pixels from the lower left.
struct PointerEvent {
  Vec2 position{0};
  Vec2 pressPosition{0};
  Vec2 delta{0};  // since the event before
  int id = 0;     // free for handlers: what they write stays until the release
  bool dragging = false;
  bool interrupted = false;  // no finger was lifted: the app lost its focus, or a drag took over
  Ref<Camera> camera;        // the one that shows what was pressed
  Ref<SceneObject> pressed;  // took the press
  Ref<SceneObject> dragged;  // takes the drag; known from the press on

  bool IsMoving() const { return delta != Vec2(0); }

  // Where the pointer is on the plane of that object's rectangle; nothing if it is seen edge on.
  std::optional<Vec3> WorldPoint(const SceneObject& plane) const;
  std::optional<Vec2> LocalPoint(const SceneObject& plane) const;
};

// Who got the press gets exactly one release, wherever the pointer is by then, also when the app
// loses its focus or another object takes the touch over as a drag. The click follows if the
// pointer was lifted on the same object.
class PressHandler {
 public:
  virtual bool TakesPresses() const { return true; }
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}
  virtual void OnPointerClick(PointerEvent&) {}

 protected:
  ~PressHandler() = default;
};

// A drag begins once the pointer has left its place. Its end comes after the release, the click
// and the drop, and before any exit.
class DragHandler {
 public:
  virtual bool TakesDrags() const { return true; }
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnDrag(PointerEvent&) {}
  virtual void OnEndDrag(PointerEvent&) {}

 protected:
  ~DragHandler() = default;
};

// The object under the pointer and all above it are entered, during a drag too. A pointer that is
// lifted leaves them.
class HoverHandler {
 public:
  virtual void OnPointerEnter(PointerEvent&) {}
  virtual void OnPointerExit(PointerEvent&) {}

 protected:
  ~HoverHandler() = default;
};

class DropHandler {
 public:
  virtual void OnDrop(PointerEvent&) = 0;

 protected:
  ~DropHandler() = default;
};

class WheelHandler {
 public:
  virtual void OnWheel(Vec2 notches) = 0;  // to the right and away from the user

 protected:
  ~WheelHandler() = default;
};

}  // namespace engine

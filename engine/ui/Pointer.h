// What a component inherits, beside `Component`, to hear of the pointer. Presses, drags, drops and
// the wheel each go to the nearest object that takes them, from the one under the pointer upwards.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

namespace engine {

class SceneObject;

// Whose touch it is: a finger by the number that the device has given it, or the mouse.
using Finger = int64_t;
inline constexpr Finger kMouse = -1;

// One touch, from its press to its release. Places are screen pixels from the lower left.
struct PointerEvent {
  Finger finger = kMouse;
  Vec2 position{0};
  Vec2 pressPosition{0};
  Vec2 delta{0};  // since the event before
  bool dragging = false;
  // No finger was lifted: the app lost its focus, or a drag or another finger took over.
  bool interrupted = false;
  Ref<SceneObject> pressed;  // took the press
  Ref<SceneObject> dragged;  // takes the drag; known from the press on
  Ref<SceneObject> hit;      // lies topmost under the pointer, of all that takes presses

  bool IsMoving() const { return delta != Vec2(0); }

  // Where the pointer is on the plane of that object's rectangle; nothing if it is seen edge on.
  std::optional<Vec3> WorldPoint(const SceneObject& plane) const;
  std::optional<Vec2> LocalPoint(const SceneObject& plane) const;
};

// Who got the press gets exactly one release, wherever the pointer is by then, also when the app
// loses its focus or another object takes the touch over as a drag. The click follows if the
// pointer was lifted on the same object. A second finger on the object takes it over from the
// first, so that a thumb may rest anywhere.
class PressHandler {
 public:
  virtual bool TakesPresses() const { return true; }
  virtual bool KeepsToOneFinger() const { return false; }  // true: the second goes nowhere
  virtual const char* Refusal() const { return nullptr; }  // for the log: why a press does nothing
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}
  virtual void OnPointerClick(PointerEvent&) {}

 protected:
  ~PressHandler() = default;
};

// A drag begins once the pointer has left its place, and ends if another finger is put on the same
// object. Its end comes after the release, the click
// and the drop, and before any exit.
class DragHandler {
 public:
  virtual bool TakesDrags() const { return true; }
  // A small finger wobbles: up to this share of the screen's height a touch has not moved. It may
  // depend on the way from the press.
  virtual float DragSlack(Vec2 /*way*/) const { return 1.0f / 60; }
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

#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Pointer.h"

namespace engine {

// A screen point where a touch lands on that object or on something below it in the tree: its
// middle if that is free. Nothing when the object is hidden, covered or off the screen.
std::optional<Vec2> ReachablePoint(const SceneObject& object);
// The middle of an object's rectangle on the screen, whatever lies over it.
Vec2 ScreenCenter(const SceneObject& object);

// Something that would answer the pointer right now, and where to touch it.
struct Touchable {
  Ref<SceneObject> object;
  Vec2 point{0};
  bool draggable = false;
};
// In the order of the tree; without locked controls.
std::vector<Touchable> Touchables();

// A finger for whoever plays without a person. Its gestures feed `Input`, one after the other and
// one step a frame, at about a child's pace. It never leaves the screen: what lies beyond the edge
// is out of its reach. The stage has one as a service; more of them, each with a finger of its own,
// play at the same time.
class Hand : public Object {
 public:
  explicit Hand(Finger finger = kMouse);

  void Rest(Vec2 point);  // until its next gesture, or until the app loses its focus
  void Tap(Vec2 point);
  void Drag(Vec2 from, Vec2 to, int frames = 8);

  // False, and nothing is done, when the object can't be reached.
  bool Tap(const SceneObject& object);
  bool Drag(const SceneObject& object, const SceneObject& onto);
  // Through points in the object's own units. It must be free at the first of them.
  bool Stroke(const SceneObject& object, const std::vector<Vec2>& points);
  bool Type(const SceneObject& field, std::string text);  // taps it, types, presses Enter

  // Until the scene has heard the last step.
  bool Busy() const { return !steps_.empty(); }

 private:
  void Press(Vec2 point);
  void Slide(Vec2 from, Vec2 to, int frames);
  void Release(Vec2 point);
  void Step();

  Finger finger_;
  std::deque<std::function<void()>> steps_;
};

}  // namespace engine

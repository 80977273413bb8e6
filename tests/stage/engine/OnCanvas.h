#pragma once

#include <string>

#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {

// Adds to a stage test one canvas of 1920 x 1080 units, and a hand to touch it with.
template <class Test = StageTest>
class OnCanvas : public Test {
 protected:
  void Show(const std::string& objects) {
    canvas = this->Screen("<Canvas>" + objects + "</Canvas>");
  }

  SceneObject& Named(std::string_view name) { return *canvas->Find(name); }
  template <class T>
  T& Named(std::string_view name) {
    return *Named(name).template Get<T>();
  }

  // The screen point of a place on the canvas.
  Vec2 Pixel(float x, float y) const {
    const Vec2 screen = this->stage->ScreenSize();
    return screen / 2.0f + Vec2(x, y) * (screen.y / 1080);
  }

  // Each of these runs frames until the scene has heard of it.
  void Tap(std::string_view name) {
    if (!Service<Hand>().Tap(Named(name))) ADD_FAILURE() << name << " can't be reached";
    this->AwaitHand();
  }
  void Drag(Vec2 from, Vec2 to, int frames = 8) {
    Service<Hand>().Drag(from, to, frames);
    this->AwaitHand();
  }
  void Press(Vec2 point, Finger finger = kMouse) { Feed(&Input::Press, point, finger); }
  void Move(Vec2 point, Finger finger = kMouse) { Feed(&Input::Move, point, finger); }
  void Release(Vec2 point, Finger finger = kMouse) { Feed(&Input::Release, point, finger); }

  Ref<SceneObject> canvas;

 private:
  void Feed(void (Input::*feed)(Vec2, Finger), Vec2 point, Finger finger) {
    (Service<Input>().*feed)(point, finger);
    this->Frames();
  }
};

inline testing::AssertionResult Near(Vec2 actual, Vec2 expected, float tolerance = 0.05f) {
  if (glm::distance(actual, expected) <= tolerance) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "(" << actual.x << ", " << actual.y << ") is not ("
                                     << expected.x << ", " << expected.y << ")";
}

}  // namespace engine

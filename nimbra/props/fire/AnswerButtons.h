#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Button;
}  // namespace engine

namespace nimbra {

// Buttons that slide in together and out again. They are its children; one may leave for a while.
class AnswerButtons final : public Component {
 public:
  void Describe(Fields& fields) override;

  Event<int> Clicked;
  Ref<SceneObject> ButtonStart, ButtonEnd;  // where it hides, and where it is shown

  // Once, when the buttons have their places: it hides, and none can be pressed.
  void Init();
  void Arrange(const std::vector<Vec3>& places, Vec2 size);
  int Count() const { return buttonS.size(); }
  Button& At(int index) const { return *buttonS.at(index); }

  Routine SlideIn();  // then all can be pressed
  Routine SlideOut(float seconds);
  void Lock();
  void Gather();  // every button is back in its place

 private:
  Refs<Button> buttonS;
  std::vector<Vec3> homes_;
};

}  // namespace nimbra

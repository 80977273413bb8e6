#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

class DrawImageGraphic;
class LetterDraw;

// Shows where a stroke begins and which way it goes, until the child draws it. It shares the centre
// and the scale of the strokes.
class StrokeGuide : public Component {
 public:
  void Describe(Fields& fields) override;

  void Lead(LetterDraw* stroke);
  void DrawOnce(float lineWidth, Color color);  // the friend draws that stroke first

 private:
  void OnUpdate() override;
  Routine Draw(std::vector<Vec2> road);
  void SendHome();

  Ref<SceneObject> Start;   // a dot, with an arrow to its right
  Ref<SceneObject> Friend;  // stands on its tip
  Ref<DrawImageGraphic> trail_;
  Ref<LetterDraw> stroke_;
  RoutineHandle drawing_;
  std::optional<Vec2> home_;
};

}  // namespace nimbra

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

  // As long as the child waits, the friend draws the stroke now and then; a new one very soon.
  void Lead(LetterDraw* stroke, bool isNew);

 private:
  void OnUpdate() override;
  void PointAlong(const std::vector<Vec2>& road);
  float RoomAt(Vec2 place) const;
  Routine Draw(std::vector<Vec2> road, float patience);
  void SendHome();

  Ref<SceneObject> Start;   // a dot, and an "Arrow" to the right beside it: the pattern for each
  Ref<SceneObject> Friend;  // stands on its tip
  Ref<DrawImageGraphic> trail_;
  Ref<LetterDraw> stroke_;
  Ref<SceneObject> start_;  // of that stroke
  float patience_ = 0;
  RoutineHandle drawing_;
  Vec2 home_{0};
};

}  // namespace nimbra

#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Lays out its children, the places in which pictures wait under the train, from the left edge of
// its parent. A row that fits is centred; one that doesn't closes up once, when its first picture
// has been taken.
class Train_UI_LayOut final : public Component {
 public:
  void Describe(Fields& fields) override;

  float LeftSpace = 15;
  float MiddleSpace = 25;
  float MoveTime = 0.5f;

  Refs<SceneObject> LayOut(int count);  // gives that many places, if it has them
  void Centre();                        // its scale or its room has changed
  void DragOutChild(int place);
  bool IsMoving(int place) const { return place >= firstMoved_ && !closing_.Ended(); }

 private:
  void TurnMoveState_Pos(SceneObject& place, float time);  // one place to the left
  float Pitch() const;
  float SpareRoom() const;

  int _childCount = 0;
  int firstMoved_ = 0;
  Completion closing_;
};

}  // namespace nimbra

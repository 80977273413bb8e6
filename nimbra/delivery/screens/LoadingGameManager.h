#pragma once

#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

class MoveTarget;

// A game for a waiting child: bubbles with the letters of its name float in this rectangle, and
// each one that is popped comes back.
class LoadingGameManager : public XSingleton<LoadingGameManager> {
 public:
  LoadingGameManager();
  void Describe(Fields& fields) override;

  void DieBack(MoveTarget* tar);  // takes a popped bubble back
  void EnableClick();             // from now on, taps no longer pop the bubbles that are out
  void DealBubbleHide();          // pops them one by one, for good

  static constexpr float kFreeAtTheTop = 170;  // for the way out

  Vec2 LimitPos() const;  // how far a bubble's centre may go
  Vec2 FreeSpot();        // clear of the other bubbles, and of the figure in the middle
  // Not the stage's: the lesson must take the same course however long its download was.
  RandomSource& Random() { return random_; }

  Ref<SceneObject> Move_Bubble;  // the template
  int AllCount = 6;
  Refs<MoveTarget> TheMove;  // in the order of their last showing

 private:
  void OnCreate() override;
  MoveTarget* MakeBubble();
  void ShowBubble();
  std::string DrawLetter();
  Routine ShowAll();
  Routine Return(Ref<MoveTarget> bubble);
  Routine PopAll();

  RandomSource random_;
  std::u32string letters_;  // still to come
  Refs<MoveTarget> pool_;
  bool stopCreat_ = false;
};

}  // namespace nimbra

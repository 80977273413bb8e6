#pragma once

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Animator;
}  // namespace engine

namespace nimbra {

// The stars of an award: they appear over the module and fly to the counter.
class StarMovePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void GetStar(int count);

  // A big star with the lesson's count, which the flight's clips may bring in.
  void ShowOrHideStar(bool v);
  void ShowTotalStar() { StartRoutine(CountUp()); }

 private:
  void OnOpen() override;
  void ShowCount();
  Routine Chime(int count);
  Routine BringStarIn();
  Routine CountUp();

  Ref<Animator> ani;
  Ref<Animator> StarSpine;
  Vec2 counter_{0};  // where the flight ends
  RoutineHandle corShow, showStar;
};

}  // namespace nimbra

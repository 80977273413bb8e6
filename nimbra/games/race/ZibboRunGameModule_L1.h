#pragma once

#include "nimbra/games/race/RunningGame.h"

namespace nimbra {

class HurdleRun;

// She says four words, and the child steers the mascot past a hurdle by tapping each. A word that
// goes wrong comes once more. There are no stars, reports or reactions.
class ZibboRunGameModule_L1 final : public RunningGame {
 public:
  void Describe(Fields& fields) override;

  // For a control of its screen.
  void ClickRead(int index) { ResultButon_Click(index); }
  void ZibboMoveOutDeal();  // he runs for the line, whatever rounds are left
  void CanContainEnd();     // the last wait begins, wherever he is

 private:
  void OnInit() override;
  Routine Story() override;
  Routine PlayRounds();
  Routine ZibboStartDeal();
  void SetButtonText(int word);
  Routine AskFor(int word);
  Routine ZibboOut();

  Ref<HurdleRun> ContentUI;
  Ref<SceneObject> TestResult;  // holds the results
  std::vector<int> rightWords_;
  RoutineHandle rounds_, finish_;
  bool canEnd = false;
};

}  // namespace nimbra

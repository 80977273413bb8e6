#pragma once

#include <vector>

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

class FireFightingUI;

// The child presses the word that the teacher says, and the mascot's fire engine puts out the fire
// on one floor of the house.
class FireFightingGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine Story() override;
  void DealIndex(int word);
  Routine FindRightButton();
  bool IsRight(int button) const;

  Ref<FireFightingUI> UIS;
  int GameNum = 3;  // turns; the house has a floor for each

  std::vector<int> allIndexList;
  int CurrentIndex = 0;
  std::vector<int> words_;  // on each button
  int rightButton_ = 0;
};

}  // namespace nimbra

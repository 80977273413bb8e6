#pragma once

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

class WhoIsTrue_Click;

// Three monsters show one picture and three words. The child taps the one whose word it is.
class WhoIsTrueGameModule : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 protected:
  // --- Where its twin differs ---

  virtual std::vector<int> WordsToAsk();
  // One for each monster; the first is the one to find.
  virtual std::vector<std::string> LabelsFor(int word, int count) const;
  virtual Routine MonsterMove();
  virtual Routine EndSen();

 private:
  void OnInit() override;
  void SetItemPos();
  Routine Story() override;
  void DealMessage(int word);
  Routine PlayRound(int word);
  Routine Show(Ref<WhoIsTrue_Click> monster);
  Routine ReadAgain(int word, Completion after);
  void PointUpDeal(WhoIsTrue_Click& monster);

  Ref<SceneObject> ItemParent;
  Ref<SceneObject> DownBG;
  Ref<SceneObject> FireEffcet;
  Color ErrorColor;
  int GameNum = 4;
  float MonsterSpeed = 100;

  Refs<WhoIsTrue_Click> Items;
  std::vector<int> _useIndex;  // in the order of the rounds
  Ref<WhoIsTrue_Click> _currentRightItem;
};

}  // namespace nimbra

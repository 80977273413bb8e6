#pragma once

#include "nimbra/games/cards/FlipCardCA.h"
#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

// Each card that the child taps shows a word, which the teacher says; the last one is a star.
class FlipCardGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;
  void ResetRecord() { hint_.Stop(); }  // no hand comes until after the next tap

 protected:
  void OnInit() override;
  virtual bool ShowsPhotos(int /*deal*/) const { return false; }

  int GameCount = 2;  // deals still to play

 private:
  Routine Story() override;
  void AnimojiFinish() override;
  void DealUseIndex();
  Routine PlayDeal(int deal);
  Routine WaitForFreshCard();
  Routine Hint();
  Routine Repeat(Ref<FlipCardCA> card);
  Routine Reveal(FlipCardCA& card);
  Routine Name(FlipCardCA& card);
  Routine Celebrate(bool afterReaction);
  Routine PutBack(FlipCardCA& card);
  void DimOthers(const FlipCardCA& card, float dimness);
  void WordShowDeal(FlipCardCA& card);
  void HideWord();

  Ref<SceneObject> ContentLayOut;
  Ref<SceneObject> StarGO;
  Ref<SceneObject> TheWord;
  Ref<SceneObject> HidPos;
  Refs<SceneObject> Points;
  FlipCardCA::Tints Colors;
  float RotateTime = 0.5f;
  bool HasEndingCardAnim = true;

  Refs<FlipCardCA> cardS;  // those in play
  std::vector<int> _wordIndexList;
  std::vector<int> _useWordIndex;  // of the deal, still hidden
  size_t getIndex = 0;             // where the next deal begins
  int CurrentIndex = 0;
  float _leadTime = 2;
  RoutineHandle repeat_, hint_;
};

}  // namespace nimbra

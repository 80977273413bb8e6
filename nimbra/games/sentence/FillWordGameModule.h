#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/sentence/FillWord.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class FillWordLayOut;

// The child rebuilds up to four lines of the book by tapping their words in order. She says each
// word, and then the page. There are no stars or reports.
class FillWordGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  void ContentFadeIn() override;
  Routine Story() override;

  void SetItemValue();
  void SetShowSentence(int page);
  FillWord* MakeTile(FillWordLayOut& row, const std::string& word, std::shared_ptr<Sprite> sprite);
  Routine FillSentence();

  bool IsNext(const FillWord& tile) const;
  void ClickAction(FillWord& tile);
  Routine Land(Ref<FillWord> tile, Ref<FillWord> slot);
  void HighlightNext(float handAfter);

  void RestartLead();
  void StopLead();
  Routine lead();

  Ref<SceneObject> padLayOut, phoneLayOut;  // each holds the bank, the sentence and `DownPoint`
  Ref<SceneObject> YanHuaEffect;
  Decoration<SkeletonView> Friend;               // is glad of each sentence
  std::vector<Decoration<SceneObject>> Artists;  // one after the other they have a turn in the ring
  std::vector<std::shared_ptr<Sprite>> BgSprites;
  float MoveDownTime = 0.2f;
  float MinWidth = 500;

  Ref<FillWordLayOut> upLayout, downLayout;  // the first child of each is its model tile
  Vec2 bankPlace_{0};
  Ref<SceneObject> DownPoint;
  std::vector<int> pageList;
  int pageIndex = 0;
  Refs<FillWord> fixedItemList, aroundItemList;  // slots, and the word for each
  int CurrentIndex = 0;                          // the slot that is next
  int sprite_Index = 0;

  RoutineHandle flight_;  // of the last right tap
  Completion word_;
  float leadTime = 0;
  RoutineHandle leadCor;
};

}  // namespace nimbra

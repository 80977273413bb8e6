#pragma once

#include "engine/core/Decoration.h"
#include "engine/motion/Curve.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/Reviewing.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class CWVReviewWordItem;
class GridCenterLayout;

// Up to nine words of the week pop in as cards. The child says three that are picked at random, and
// then as many more as it likes.
class CurrentWeekVocabReview final : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void End() override;

 private:
  void OnInit() override;
  void SetCardLayOut();
  void CreatCardItem();
  void SayStartSentence() override;
  void SayEndSentence() override;

  Routine Story() override;
  Routine CardShow();
  void RefillPicks();
  Routine RandomOneWord();
  Routine NameAll();
  Routine Practise(const Lecture::Word& word);
  int Award(float score);  // gives the stars
  void Choose(bool more);

  Ref<GridCenterLayout> CardPanel;  // its first child is the cards' template
  Curve curve;                      // of a pick
  Ref<SceneObject> ButtonPanel;
  Decoration<SkeletonView> Friend;

  ReviewWords words;
  Refs<CWVReviewWordItem> ItemList;
  Ref<CWVReviewWordItem> picked_;
  std::vector<int> useIndexList;  // not yet picked
  int echoTime = 0;               // failed repeats, of all words
  bool firstRead = true;
  bool wantsMore_ = false;
};

}  // namespace nimbra

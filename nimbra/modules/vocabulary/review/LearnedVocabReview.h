#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/Reviewing.h"

namespace engine {
class GridLayout;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class LearnedReviewItem;
class LearnedReview_CardItem;
class LearnedReview_TextItem;

// Words of earlier lessons come in groups of three. The child connects each picture with its word:
// by a line from either, or by tapping the picture and then the word. It waits without a limit.
class LearnedVocabReview final : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  using Card = LearnedReview_CardItem;
  using Label = LearnedReview_TextItem;
  struct Tie {  // between two that match
    Ref<SceneObject> line;
    Ref<const Card> card;
    Ref<const Label> label;
  };

  void OnInit() override;
  void DealItemLayOut();
  void Listen(LearnedReviewItem& item);
  void SayStartSentence() override;
  void SayEndSentence() override;

  Routine Story() override;
  void SetItemContent(size_t first);
  Routine Slide(float from, float to);  // in widths of the content
  Routine WaitForMatches();
  Routine HandLeader();

  void OnPress(const LearnedReviewItem& item);
  void UpDeal(const LearnedReviewItem& item, Card* card, Label* label);
  void OnCardTap(Card& card);
  void OnLabelTap(Label& label);
  void ForgetTappedCard();
  bool Fits(const Card& card, const Label& label) const;
  void Judge(Card& card, Label& label);
  void Match(Card& card, Label& label);
  void DrawImageLine();
  void OnLateUpdate() override;

  Ref<GridLayout> UpGroup, DownGroup;
  Decoration<SceneObject> StartPoint, DragPoint;  // the ends of the line that is being drawn
  Ref<SceneObject> Line;                          // their template: a bar from its pivot along x
  Ref<SceneObject> LeaderHand;
  Decoration<SkeletonView> Friend;

  ReviewWords words;  // none if there are too few
  Refs<Card> CardItemList;
  Refs<Label> TextItemList;
  std::vector<Tie> ties_;             // of this group
  Ref<SceneObject> CurrentLineImage;  // is not tied yet
  Ref<Card> clickCard;                // waits for a tap on a word
  Ref<const LearnedReviewItem> pressed_;
  int errorTime = 0;  // in this group

  bool canRecord = false;  // the time to the next hint runs
  float recordLeaderTime = 0;
  RoutineHandle handCor;
};

}  // namespace nimbra

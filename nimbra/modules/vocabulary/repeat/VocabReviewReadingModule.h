#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/StarReview.h"
#include "nimbra/lesson/parts/TakeRecorder.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

class ThrownFlowers;
class WordPicture;

// Each word once more, with the stars that the child got for saying it after the teacher, and with
// its own voice and picture of that moment, if it was in this lesson. A word with fewer than three
// stars gets one more try.
class VocabReviewReadingModule final : public StarReview<LessonModule> {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void End() override;

 private:
  void OnInit() override;

  Routine Story() override;
  void ShowCard();
  Routine PlayBack(bool reviewAgain);
  Routine PlayTake(bool reviewAgain);
  Routine ReplayFrames(float seconds, bool reviewAgain);
  Routine ReadAgain();
  Routine FlyAway(bool isLast);
  int StoredStars() const { return StoredStarsOf(_currentPage); }
  bool HasTake(int word) const;  // of this lesson; an earlier one has left others there

  std::string TitleWithoutVoice;  // where the child has said none of the words for this
  Ref<SceneObject> _cardRoot;
  Ref<SceneObject> Card, MovedCard;
  Decoration<SceneObject> Stars;  // beside the card
  Ref<WordPicture> CardImage, MoveImage;
  Ref<Text> CardText, MoveText;
  Ref<SceneObject> MoveEndTransform;
  Ref<SceneObject> CaptureImage;      // the child's photos are shown on it or below
  Decoration<SkeletonView> Radio;     // plays along with the recording
  Decoration<ThrownFlowers> Flowers;  // for its stars
  Decoration<SkeletonView> Parrot;    // comes when there is something to repeat

  TakeRecorder takes_{*this};
  int _currentPage = 0;  // the word
};

}  // namespace nimbra

#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/parts/YesNoButtons.h"

namespace engine {
class Graphic;
class RawImage;
struct SkeletonEvent;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class Correction;
class WordAnim;

// The teacher reads a line of the book while a page's picture is shown, and the child answers
// whether they belong together. It gives no stars.
class SentenceJudgementModule : public GameModule {
 public:
  struct Question {
    int picture = 0;  // both are pages
    int line = 0;
    bool Matches() const { return picture == line; }
  };

  SentenceJudgementModule() = default;

  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

  const std::vector<Question>& Questions() const { return questions_; }
  void OnClick(int index);  // 1 is yes, any other no

  // For an animated picture; the screen has none.
  void SpineEvent(const SkeletonEvent& event) const;
  float ScreenScale() const;

 protected:
  // A plain one has fixed sentences in place of her brain, and neither shows nor reads the answer.
  explicit SentenceJudgementModule(bool plain) : plain_(plain) {}

 private:
  void OnInit() override;
  void InitQuestion();
  void AddQuestion(int picture, int line);
  Routine Story() override;
  Routine ShowQuestion();
  Routine WaitForAnswer();
  Routine GiveFeedback(bool right);
  Routine SlideAnswerAway();
  void SetOutQuestion();
  bool TakesAnswer() const { return _beginSelect && !saidYes_ && !IsInPause; }
  void ShowAnswer();
  const Question& Asked() const { return questions_[CurrentPage]; }

  YesNoButtons buttons_;
  std::array<Color, 2> AnswerColors;  // no, yes
  Ref<Graphic> _answerBG;
  Ref<Text> _answerText;
  Ref<SceneObject> CartoonImage_Rect, MovedImage_Rect;  // the question's card and the answer's
  Ref<RawImage> CartoonRawImage, MovedRawImage;
  Ref<WordAnim> MovedWordText;
  Decoration<Correction> Heard;  // the line that didn't belong to the picture
  Ref<SceneObject> MoveEndTransform;
  Decoration<SkeletonView> Mascot;

  const bool plain_ = false;
  std::vector<Question> questions_;
  int CurrentPage = 0;  // which of the questions
  Vec2 MoveStartPositon{0};
  bool _beginSelect = false;
  std::optional<bool> saidYes_;
  RoutineHandle restOfFeedback_;
};

}  // namespace nimbra

#pragma once

#include <string>

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class ActingPage;
class UISequenceFrame;

// Did the child like the book? A thumb up or down goes to the host, and the teacher answers it.
class BookFeedbackModule final : public LessonModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

  void OnThumbUpClick() { Choose(*ThumbUp, "thumb_up"); }
  void OnThumbDownClick() { Choose(*ThumbDown, "thumb_down"); }

 private:
  void OnInit() override;
  void SayStartSentence() override;
  Routine Story() override;

  Routine ShowThumbs();
  void Choose(UISequenceFrame& thumb, const std::string& feedback);
  void ShowThanks(UISequenceFrame& thumb);
  Routine LeafThrough();
  void TurnLeaf();
  Routine AnswerThumb();

  Ref<SceneObject> LikeBG;
  Ref<RawImage> LessonIcon;
  Ref<Text> LessonName;
  Ref<UISequenceFrame> ThumbUp;
  Ref<UISequenceFrame> ThumbDown;
  Decoration<SkeletonView> Friend;
  Decoration<ActingPage> LivingCover;      // over the icon, if the book has such
  Decoration<SceneObject> Confetti, Book;  // which hops with the confetti, if the child likes it
  Decoration<SceneObject> Others;          // come if not

  bool _clicked = true;   // or it is too early for that
  std::string feedback_;  // the chosen thumb's key in "answer"
};

}  // namespace nimbra

#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/schema/lecture.pb.h"

namespace engine {
class RawImage;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class QuestionAswerOptionItem;

// The module's "exercises", one after the other. A right first tap is worth three stars; a later
// one, and twenty seconds without any, are worth one.
class QuestionAnswer final : public LessonModule, public AsksChild {
 public:
  static void ListFiles(const Lecture::LessonModule& module, std::vector<UrlParser>& files);

  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void End() override;
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine Story() override;
  void Show(int index, const Lecture::QuestionAnswerExercise& exercise);
  Routine WaitForAnswer();
  Routine NodInTurn();
  void OnOptionClick(bool right);
  void SetItemClick(bool open);
  Completion Slide(Vec3 question, Vec3 answers);  // to so far from their homes

  Ref<RawImage> _questionTexture;
  Ref<Text> _questionText;
  Refs<QuestionAswerOptionItem> _optionItems;
  Ref<SceneObject> _questionGO, _answerGO;
  float Pitch = 340;  // from option to option
  Decoration<SkeletonView> Friend;
  Ref<SceneObject> Paper;  // confetti beside the question, for a right answer

  std::vector<const Lecture::QuestionAnswerExercise*> exercises_;  // that have a right answer
  Vec3 _textPos{0}, _questionPos{0}, _answerPos{0};
  float _answerScale = 1;  // with as many options as there can be
  float _overTime = 0;
  int _clickNumber = 0;
  bool found_ = false;
};

}  // namespace nimbra

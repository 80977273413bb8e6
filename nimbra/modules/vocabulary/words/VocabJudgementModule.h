#pragma once

#include <array>
#include <optional>

#include "engine/core/Decoration.h"
#include "nimbra/course/Answers.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/YesNoButtons.h"
#include "nimbra/modules/vocabulary/words/WordPictureModule.h"

namespace engine {
class Animator;
class Graphic;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class Correction;

// The child sees a picture, hears a word, and taps yes or no: is it that word's picture?
class VocabJudgementModule : public WordPictureModule, public AsksChild {
 public:
  static constexpr int kYes = 1;

  void Describe(Fields& fields) override;
  void OnClick(int index);  // any other than `kYes` is no
  void ListAnswers(Answers& answers) const override;

  // A plate for a written answer, which this module only ever empties and hides.
  Ref<Graphic> _answerBG;
  Ref<Text> _answerText;
  Color _questionColor = kWhite;

  YesNoButtons buttons_;
  // The no's and the yes's, which shake and nod while they wait.
  std::array<Decoration<Animator>, 2> Heads;
  Decoration<SkeletonView> Friend;
  Decoration<Correction> Heard;  // the word that isn't the picture's

  // For each question.
  std::vector<int> _textureList;
  std::vector<int> _audioList;

 private:
  void OnInit() override;
  Routine Story() override;

  void InitQuestion();
  bool IsMatch() const { return WordsAreTwins(_textureList[question_], _audioList[question_]); }
  Routine AwaitAnswer();
  Routine Judge(bool yes);
  void RevealAnswer();
  void ResetAnswerBtn();
  void RestHeads();
  void ClearAnswerPlate();

  size_t question_ = 0;
  bool _beginSelect = false;
  std::optional<bool> saidYes_;
};

}  // namespace nimbra

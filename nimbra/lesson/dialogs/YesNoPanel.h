#pragma once

#include <string>

#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"

namespace engine {
class CanvasGroup;
class Text;
}  // namespace engine

namespace nimbra {

// One question over a module's content: it shows the answer, reports it, and removes itself. It
// does not listen; `AskYesOrNo` does. `LearnAgainPanel` and `ReadAgainPanel` are its
// two looks.
class YesNoPanel : public Component, public AsksChild {
 public:
  static constexpr float kDealTime = 3.5f;
  static constexpr char kNoAnswer[] = " ... ";

  Callback<> onYes;  // as that answer is shown, before the panel leaves

  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  // The report names that module. Without a question the screen's own stays.
  void Init(std::string moduleName, const std::string& question);
  void ShowHint();
  // No tap within `waittime` seconds counts as no.
  void ShowButton(Callback<> yes, Callback<> no, float waittime = kDealTime);
  // Only the first answer counts. `action` runs when the panel has left.
  void ShowAnswer(const std::string& answer, Callback<> action, bool isYes = false);
  void YesClick() { ShowAnswer("Yes", _yesAction, true); }
  void NoClick() { ShowAnswer("No", _noAction); }

 protected:
  static constexpr float kComeIn = 0.5f;  // seconds

  static void GrowIn(CanvasGroup* bubble);
  static void Brighten(CanvasGroup* part);
  void RevealAnswer();

  Ref<CanvasGroup> TeacherCG, HintCG, ButtonCG, AnswerCG;
  Ref<Text> HintText;

 private:
  // How a look moves.
  virtual void ComeIn() {}
  virtual void BringHint() = 0;
  virtual void DropHint() = 0;  // for the buttons
  virtual Routine AnswerAndLeave() = 0;

  Routine Finish(Callback<> action);

  Ref<Text> QuestionText, AnswerText;
  Ref<SceneObject> Yes, No;
  std::string moduleName_;
  Callback<> _yesAction, _noAction;
  RoutineHandle timeOut_;
  bool _buttonShow = false;
  bool answered_ = false;
};

}  // namespace nimbra

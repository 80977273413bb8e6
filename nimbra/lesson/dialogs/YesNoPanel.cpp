/*
 * Runs one question from its first bubble to its own removal. Init puts up the question and hides
 * the rest, ShowHint and ShowButton bring in further parts, and ShowAnswer ends it, whether a tap,
 * the timer or another caller brings the answer. How the parts move is left to the derived looks
 * through the private virtuals.
 */
#include "nimbra/lesson/dialogs/YesNoPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {

void YesNoPanel::Describe(Fields& fields) {
  fields("TeacherCG", TeacherCG)("QuestionText", QuestionText);
  fields("HintCG", HintCG)("HintText", HintText);
  fields("ButtonCG", ButtonCG)("Yes", Yes)("No", No);
  fields("AnswerCG", AnswerCG)("AnswerText", AnswerText);
  fields.Operation("YesClick", [this] { YesClick(); }).Operation("NoClick", [this] { NoClick(); });
}

void YesNoPanel::ListAnswers(Answers& answers) const {
  // The timer runs just while the buttons wait for a tap, so its handle also tells whether they
  // can be answered.
  if (!timeOut_.Running()) return;
  answers.Tap(Yes);
  answers.Tap(No, false);
}

void YesNoPanel::Init(std::string moduleName, const std::string& question) {
  moduleName_ = std::move(moduleName);
  if (!question.empty()) QuestionText->SetText(question);
  for (CanvasGroup* part : Refs<CanvasGroup>{HintCG, ButtonCG, AnswerCG})
    part->object->SetActive(false);
  GrowIn(TeacherCG);
  ComeIn();
}

void YesNoPanel::ShowHint() {
  HintCG->object->SetActive(true);
  BringHint();
}

void YesNoPanel::ShowButton(Callback<> yes, Callback<> no, float waittime) {
  _yesAction = std::move(yes);
  _noAction = std::move(no);
  _buttonShow = true;
  DropHint();
  ButtonCG->object->SetActive(true);
  Brighten(ButtonCG);
  timeOut_.Stop();
  timeOut_ = Delay(waittime, [this] { ShowAnswer(kNoAnswer, _noAction); });
}

void YesNoPanel::ShowAnswer(const std::string& answer, Callback<> action, bool isYes) {
  // A tap and the timer can both arrive here. The flag lets the first through, so one report goes
  // out and one Finish runs.
  if (std::exchange(answered_, true)) return;
  UserDataManager::S().SendDealAgainResult(moduleName_, answer, _buttonShow);
  AnswerText->SetText(answer);
  if (isYes) onYes();
  StartRoutine(Finish(std::move(action)));
  timeOut_.Stop();
}

// Waits until the look has left, as destroying the object sooner would cut that short. The action
// still finds the panel in place.
Routine YesNoPanel::Finish(Callback<> action) {
  co_await AnswerAndLeave();
  action();
  object->Destroy();
}

void YesNoPanel::GrowIn(CanvasGroup* bubble) {
  Tween::Scale(bubble->object, 0.0f, kComeIn).From().With(Ease::InOutSine);
  Brighten(bubble);
}

void YesNoPanel::Brighten(CanvasGroup* part) {
  part->alpha = 0.5f;
  Tween::Fade(part, 1, kComeIn).With(Ease::InOutSine);
}

void YesNoPanel::RevealAnswer() {
  ShowSoftly(*HintCG->object, false);
  ShowSoftly(*ButtonCG->object, false);
  ShowSoftly(*AnswerCG->object, true);
}

}  // namespace nimbra

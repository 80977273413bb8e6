/*
 * Gives the child 6 seconds to tap one of two buttons. A tap and the end of the time both go
 * through OnButtonClick, which reports, pays the stars and ends the exercise, so each outcome is
 * handled in one place.
 */
#include "nimbra/video/older/YesOrNoInteraction.h"

#include "engine/core/Fields.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void YesOrNoInteraction::Describe(Fields& fields) {
  VideoInteractionBase::Describe(fields);
  fields("RightIcon", RightIcon);
  fields.Operation<bool>("OnButtonClick", [this](bool isYes) { OnButtonClick(isYes); });
}

bool YesOrNoInteraction::Init() {
  for (SceneObject* icon : RightIcon) icon->SetActive(false);
  answered_ = false;
  return true;
}

Routine YesOrNoInteraction::HintFinish() {
  StartTime = UserDataManager::TimeStamp();
  co_await CountDown(6, [this] { return answered_; });
  if (!answered_) OnButtonClick(true);
}

void YesOrNoInteraction::OnButtonClick(bool isYes) {
  // The first call counts: exchange sets the flag and returns its old value, so a second tap
  // neither reports nor pays again. The flag also ends the wait in HintFinish.
  if (std::exchange(answered_, true)) return;
  UserDataManager::S().SendYesOrNoSubject(isYes ? "Yes" : "No", StartTime);
  FlyStar(3);
  HideCountDown();
  RightIcon[isYes ? 0 : 1]->SetActive(true);
  FinishAfter(1);
}

void YesOrNoInteraction::ListAnswers(Answers& answers) const {
  if (answered_) return;
  answers.Tap(RightIcon[0]->Parent());
  answers.Tap(RightIcon[1]->Parent(), false);
}

}  // namespace nimbra

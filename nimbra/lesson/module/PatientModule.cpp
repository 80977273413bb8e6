#include "nimbra/lesson/module/PatientModule.h"

#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

// A module that has thrown may never ask for the next one, so the lesson is told.
void PatientModule::Attempt(const std::function<void()>& work) {
  if (abandoned_) return;
  try {
    work();
  } catch (const std::exception& error) {
    LogException(error);
    if (Alive()) RunningLesson::Current().SkipBrokenModule(*this);
  }
}

Routine PatientModule::Attempt(Routine work) {
  if (abandoned_) co_return;
  try {
    co_await work;
  } catch (const std::exception&) {
    Attempt([] { throw; });
  }
}

void PatientModule::IfAway(AwayRule rule) {
  rule_ = std::move(rule);
  ++stretch_;
}

Wait PatientModule::Round(Routine round) { return Round(std::move(round), rule_); }

Wait PatientModule::Round(Routine round, AwayRule rule) {
  ruleAround_ = rule_;
  IfAway(std::move(rule));
  round_ = Tell(ThenLeaveRound(std::move(round)));
  // An abandoned story would go on from round to round at once, and never let go.
  return Until([this] { return !abandoned_ && !round_.Running() && !IsInPause; });
}

Routine PatientModule::ThenLeaveRound(Routine round) {
  co_await round;
  co_await Until([this] { return !IsInPause; });  // its rule still has a say
  IfAway(ruleAround_);
}

// The round first: it would take the end of its turn for a reason to go on.
void PatientModule::BreakOffRound() {
  round_.Stop();
  silence_.Cancel();
  RunningLesson::Current().CancelCurrentStep();
  IfAway(ruleAround_);
}

void PatientModule::ReplaceRound(Routine rest) {
  AwayRule rule = rule_;
  BreakOffRound();
  IfAway(std::move(rule));
  round_ = Tell(ThenLeaveRound(std::move(rest)));
}

bool PatientModule::StopIfAway(std::function<void()> goOn) {
  if (!waitsWhileAway_ || IsInPause || !LessonRoom::S().IsToPause) return false;
  IsInPause = true;
  heldBack_ = std::move(goOn);
  RunningLesson::Current().CallUserBack();
  return true;
}

void PatientModule::OnUserBack() {
  RecordManager::S().StopRecord();
  if (waitsWhileAway_ && IsInPause && !welcome_.Running()) welcome_ = Tell(UserBackAction());
}

Routine PatientModule::UserBackAction() {
  const AwayRule rule = rule_;
  const std::function<void()> goOn = std::exchange(heldBack_, nullptr);
  if (rule.onReturn) round_.Stop();

  co_await FaceHasFindSentence();
  IsInPause = false;
  if (rule.onReturn) {
    heldTurn_.Cancel();
    round_ = Tell(ThenLeaveRound(rule.onReturn()));
  } else if (goOn) {
    goOn();
  }
}

}  // namespace nimbra

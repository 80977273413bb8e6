#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule.h"

#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/ColouringPicture.h"

namespace nimbra {

void ReadAfterMeModule::OnInit() {
  RepeatingModule::OnInit();
  ChooseWords();
  if (Require(1, "word", order_.size())) lastWord_ = order_.back();
  rule_.strict = true;
  practice_.whileListening = {.onReturn = [this] { return ThenFlyAway(RepeatPhonemeNow()); }};
}

void ReadAfterMeModule::ChooseWords() {
  LoadAvailablePagesRange();
  order_ = AvailableWords();
  TotalStar = 3 * LessonContent().GetWordsCount();
}

Routine ReadAfterMeModule::Story() {
  co_await ChooseRecordMode();
  co_await RepeatWords();
}

Routine ReadAfterMeModule::RepeatWords() {
  for (const int word : order_) {
    Present(word);
    co_await Seconds(0.5);
    co_await Round(TryNormally());
  }
  CloseWords(reviewCards_);
}

// Both tries share a folder, so the second replaces the first.
RoutineOf<float> ReadAfterMeModule::Listen(bool slowly) {
  const float delay = Read(slowly).seconds - Const::S().WORD_VAD_START_TIME;
  return takes_.Record(TakeIn(Format("Word_{0}_review/", CurrentWord)), delay);
}

Routine ReadAfterMeModule::TryNormally() {
  IfAway({.onReturn = [this] { return AfterRule(this, TryNormally()); }});
  const float score = co_await Listen(false);
  EvalRecordUtil::SendRecord(Video().text, 0, rule_.isFirstAnswer, score);
  const StarRule::Verdict verdict = Judge(score);
  if (!verdict.passed) co_return co_await AfterFailure();

  LessonStars::S().FlyStar(verdict.stars);
  UserDataManager::S().SendStarOfFastRead(verdict.stars);
  takes_.SendBestPage(Video());
  co_await ThenFlyAway(FindWeakPhoneme() ? PractisePhoneme() : Praise());
}

Routine ReadAfterMeModule::AfterFailure() {
  // A child who was away after a counted failure goes on with the next word.
  IfAway({.onReturn = [this] {
    return FeedbackMute ? AfterRule(this, TryNormally()) : CoroutineSentence("session_rule");
  }});
  co_await React();
  if (FeedbackMute) co_return co_await TryNormally();

  IfAway({});
  ColourIn();
  co_await HelpAfterFailure();
  co_await Seconds(0.5);
  co_await TrySlowly();
}

Routine ReadAfterMeModule::HelpAfterFailure() { return SpellPhonemes(); }

Routine ReadAfterMeModule::TrySlowly() {
  IfAway({.onReturn = [this] { return AfterRule(this, TrySlowly()); }});
  ShowPlainWord(true);
  const float score = co_await Listen(true);
  EvalRecordUtil::SendRecord(Video().text, 1, 0, score);
  const StarRule::Verdict verdict = Judge(score);
  LessonStars::S().FlyStar(verdict.stars);
  UserDataManager::S().SendStarOfSlowRead(verdict.stars);
  takes_.SendBestPage(Video());

  if (verdict.passed) {
    co_await Praise();
  } else {
    IfAway({.goesOn = true});
    ColourIn();
    co_await React();
    co_await Seconds(1.5);
  }
  co_await FlyAway();
}

Routine ReadAfterMeModule::Praise() {
  IfAway({});
  ColourIn();
  Delay(kColouringSeconds, [this] {
    if (Colouring->Mask() == 1) Colouring->Wake();
  });
  co_await React();
  co_await PlayWordSound();
}

RoutineHandle ReadAfterMeModule::PlayWordSound() { return PlaySound(CurrentWord); }

Routine ReadAfterMeModule::ThenFlyAway(Routine practice) {
  co_await practice;
  co_await FlyAway();
}

}  // namespace nimbra

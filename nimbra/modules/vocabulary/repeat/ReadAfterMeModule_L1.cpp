#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule_L1.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/MouthShapePanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/ColouringPicture.h"

namespace nimbra {
namespace {

constexpr int kTakeInColour = 2;  // the slow turn's last, and the normal turn's first

struct Pace {
  float seconds;
  Ease ease;
};
// The slow one is past the microphone before that opens.
constexpr Pace kPaces[] = {{2, Ease::Linear}, {0.9f, Ease::InOutSine}};
constexpr float kStart = 170, kGoalWidth = 165;
constexpr float kNose = 130;        // between two who don't cover each other
constexpr float kMicrophone = 350;  // it stands in the middle of the way, and nobody before it

}  // namespace

void ReadAfterMeModule_L1::Describe(Fields& fields) {
  RepeatingModule::Describe(fields);
  fields("mouthShapePanel", Optional(_mouthShapePanel))("Runners", Runners)("Joy", Joy);
}

void ReadAfterMeModule_L1::OnInit() {
  RepeatingModule::OnInit();
  wordList = WordsToPractise();
  if (Require(1, "word", wordList.size())) lastWord_ = wordList.back();
  TotalStar = 3 * std::ssize(wordList);
  runFor_.assign(Runners.size(), -1);
  Stage::Current().screenResized.Add(this, [this] {  // their lane is as long as the screen is wide
    for (int turn = 0; turn < std::ssize(Runners); ++turn)
      if (runFor_[turn] >= 0) RunToMark(turn, 0);
  });
  rule_.tries = 3;
  practice_.whileListening = {.onReturn = [this] { return RepeatPhonemeNow(); }};
  practice_.byButton = true;
  if (_mouthShapePanel) {
    _mouthShapePanel->object->SetActive(false);
    _mouthShapePanel->ScaleContent();
  }
}

Routine ReadAfterMeModule_L1::Story() {
  co_await ChooseRecordMode();
  for (const int word : wordList) {
    Joy->SetActive(false);
    Present(word);
    for (_repeatTurn = 0; _repeatTurn < kTurns;) co_await Round(ReadAndListen());
    co_await Seconds(1.5);
    co_await FlyAway();
    ++done_;
  }
  CloseWords();
}

Routine ReadAfterMeModule_L1::ReadAndListen() {
  RemindIfAway();
  if (_repeatTurn == 0) RunOn(0);
  ShowPlainWord(false);
  co_await Seconds(0.5);
  if (Colouring->Mask() == 1) Colouring->Wake();  // something new for the second turn
  const Turn reading = Read(_repeatTurn == 0);
  reading.Then(this, [this] { RemindIfAway(true); });  // now it is the child's turn
  co_await Listen(reading.seconds - Const::S().WORD_VAD_START_TIME);
}

// A turn's runner goes on to the next mark: the slow one while she reads, the fast one for the
// child's own fast word. He then waits in front of the slow one's next mark, and ends at the goal.
void ReadAfterMeModule_L1::RunOn(int turn) {
  if (turn >= std::ssize(Runners)) return;
  runFor_[turn] = done_;
  RunToMark(turn, kPaces[turn].seconds);
}

void ReadAfterMeModule_L1::RunToMark(int turn, float seconds) {
  SceneObject& runner = *Runners[turn];
  const float width = runner.Parent()->Size().x;
  const int words = std::ssize(wordList), marksBefore = words / 2, done = runFor_[turn];
  const bool before = done < marksBefore;  // the microphone
  const float from = before ? kStart : (width + kMicrophone) / 2;
  const float to = before ? (width - kMicrophone) / 2 : width - kGoalWidth;
  const float step = (to - from - kNose) / (before ? marksBefore + 1 : words - marksBefore);
  const float mark = from + step * (before ? done + 1 : done - marksBefore);
  Tween::MoveAnchored(
      &runner, {turn == 0 ? mark : mark + step + kNose, runner.AnchoredPosition().y}, seconds)
      .With(kPaces[turn].ease);
}

// A child who has been away hears the rule, and then her reading again.
void ReadAfterMeModule_L1::RemindIfAway(bool goesOn) {
  IfAway({.goesOn = goesOn, .onReturn = [this] { return CoroutineSentence("session_rule"); }});
}

Routine ReadAfterMeModule_L1::Listen(float delay) {
  const Take take = TakeIn(Format("Word_{0}_review_{1}/", CurrentWord, TakeNumber()));
  const float score = co_await takes_.Record(take, delay);
  RemindIfAway(true);

  EvalRecordUtil::SendRecord(NameOf(CurrentWord), _repeatTurn, rule_.failures, score);
  const StarRule::Verdict verdict = Judge(score);
  const bool practises = verdict.passed && _repeatTurn == 0 && FindWeakPhoneme();
  if (verdict.over) FlyStar(verdict.stars);
  if (TakeNumber() == kTakeInColour) ColourIn();
  if (practises) co_return co_await PractisePhoneme();

  co_await React();
  if (verdict.stars < 1 && StopIfAway()) co_return rule_.TakeBackFailure();
  if (rule_.failures > 0) co_await Help();
}

void ReadAfterMeModule_L1::FlyStar(int stars) {
  if (++_repeatTurn == kTurns) {
    RunOn(1);
    UserDataManager::S().SendStarOfFastRead(stars);
    takes_.SendBestPage(Video());
  } else {
    UserDataManager::S().SendStarOfSlowRead(stars);
  }
  LessonStars::S().FlyStar(stars);
  if (_repeatTurn == kTurns) Joy->SetActive(true);
}

Routine ReadAfterMeModule_L1::Help() {
  if (_repeatTurn == 0) co_await SpellPhonemes();
  IfAway({.onReturn = [this] { return AfterRule(this, ShowMouth()); }});
  co_await SetTeacherAnimoji("feedback_command");
  co_await ShowMouth();
}

// The videos take the place of her reading. Without them the round ends, and she reads again.
Routine ReadAfterMeModule_L1::ShowMouth() {
  const auto* word = RecordOf(CurrentWord);
  if (!_mouthShapePanel || !word || !_mouthShapePanel->SetMouthShape(*word, *LessonData)) co_return;

  co_await _mouthShapePanel->PlayInPlaceOf(CartoonImage_Rect);
  co_await Listen(0);
}

void ReadAfterMeModule_L1::PauseApp() {
  if (_mouthShapePanel) _mouthShapePanel->Pause();
}

void ReadAfterMeModule_L1::ResumeApp() {
  if (_mouthShapePanel) _mouthShapePanel->Resume();
}

void ReadAfterMeModule_L1::End() {
  RepeatingModule::End();
  if (_mouthShapePanel) _mouthShapePanel->GC();
}

}  // namespace nimbra

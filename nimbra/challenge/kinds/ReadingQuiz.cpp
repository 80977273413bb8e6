/*
 * Has the child read items aloud and judges each by the score that the recorder sends back. For
 * each item Ask shows the card, Listen records until there is a score or no more hope of one, and
 * Judge shows and reports the outcome. They share `playTime`, which a tap on the play button sets,
 * `res`, which the recorder sets, and `deadline_`, which Record renews.
 */
#include "nimbra/challenge/kinds/ReadingQuiz.h"

#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/challenge/windows/Quiz_Ani_Config.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr double kSecondsForTheScore = 10;  // after the count-down
constexpr double kBreathSeconds = 0.6;

// A recording can't be ended while its notice sounds: it would open on the teacher's voice.
void MakeWayForTheTeacher() {
  RecordManager& recorder = RecordManager::S();
  if (recorder.CurrentState() == RecordManager::State::Notice) return recorder.CancelRecord();
  if (recorder.CurrentState() != RecordManager::State::Idle) recorder.EndRecording();
}

}  // namespace

Routine ReadingQuiz::OnUpdate() {
  // Text always counts as there, so a missing picture or voice keeps no item out.
  const std::vector<QuizItem> pool = Askable(Written(rules_.items), kClueText, kClueText);
  for (int i = 0, questions = QuestionsFor(pool); i < questions; ++i) co_await Ask(i, pool[i]);
}

Routine ReadingQuiz::Ask(int index, QuizItem item) {
  Scene->ShowProgress();
  ResetBG();
  if (item.page) Announce(index, item);
  if (item.word) Scene->AddFilter(item.id);

  // Cleared before the button is bound, because a tap while the card is still being shown must
  // survive until Listen, which then plays out the voice before the first recording.
  playTime.reset();
  ui->OnPlayVoice = [quiz = Ref(this), item] { return *(quiz->playTime = quiz->Play(item)); };
  co_await ui->ShowCard(index == 0, item, Covered(),
                        rules_.playButton && ModuleData.version() == "L0");
  if (item.page) Print("Line:{0}", item.text);
  if (item.word) Announce(index, item);
  co_await Guide(index);

  co_await Listen(item);
  co_await Judge(item);
  ResetBG();
}

// The play button interrupts, and the child then begins anew with all of the time.
Routine ReadingQuiz::Listen(QuizItem item) {
  Scene->BeginRecord();
  if (!playTime) co_await Record(item, rules_.takesBreath);
  // A long line may take longer than the count-down, and is heard to its end.
  const auto isInVain = [this] {
    // With a limit of 10 seconds it gives up after 20 at the earliest, and not while the recorder
    // is busy. The deadline is read anew each time, so a new recording moves it.
    return Now().time >= deadline_ + kSecondsForTheScore &&
           RecordManager::S().CurrentState() == RecordManager::State::Idle;
  };
  while (true) {
    co_await Until([&] { return playTime || res || isInVain(); });
    // A tap goes before a score that came in the same frame: the child begins anew and that score
    // is dropped.
    if (!playTime) break;
    MakeWayForTheTeacher();
    Scene->SetCD(-1);
    ui->ShowMic(false);
    co_await Seconds(*playTime + 1);
    // Cleared after the wait, so that further taps during the voice don't lead to another round.
    playTime.reset();
    co_await Record(item, true);
  }
  if (!res) RecordManager::S().CancelRecord();
}

Routine ReadingQuiz::Record(QuizItem item, bool afterBreath) {
  deadline_ = Now().time + rules_.seconds(ModuleData.timelimit());
  Scene->SetCD(deadline_);
  ui->ShowMic(true);
  if (afterBreath) co_await Seconds(kBreathSeconds);
  // Cleared last, after the breath, so that a score from an interrupted recording that came in
  // meanwhile isn't taken for this one.
  res.reset();
  RecordManager::S().StartEvalRecord(
      {this, [this](float score) { res = score; }},
      item.word ? DataTransTool::GetTextForASR(*item.word, item.text) : item.text);
}

Routine ReadingQuiz::Judge(QuizItem item) {
  // The score must be above RIGHT_SCORE, not equal to it. Without a score the answer is wrong, and
  // it is reported as such, not as a time-out.
  const bool right = res && *res > Const::S().RIGHT_SCORE;
  ui->HidePlay();
  ui->ShowMic(false);
  ui->Show(right);
  Scene->SetCD(-1);
  Scene->FinishRecord();

  if (Covered() && rules_.revealsFirst) co_await ui->RotateShow();
  co_await ReportResult(right, false);
  if (Covered() && !rules_.revealsFirst) co_await ui->RotateShow();
  if (!right) co_await Seconds(Play(item));
}

Routine ReadingQuiz::OnExit() {
  if (!ui) co_return;
  ui->HidePlay();
  co_await Quiz_Ani_Config::MoveOut(ui->object);
  ui->Close();
}

}  // namespace nimbra

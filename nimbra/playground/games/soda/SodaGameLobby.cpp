#include "nimbra/playground/games/soda/SodaGameLobby.h"

#include "engine/core/InTurn.h"
#include "nimbra/framework/Const.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

constexpr double kSecondsForAWord = 25;
constexpr double kLongestGame = 90;

bool Is(RecordManager::State state) { return RecordManager::S().CurrentState() == state; }
bool IsHeld() { return Is(RecordManager::State::Held); }

}  // namespace

Routine SodaGameLobby::OnEnter() {
  co_await LobbyGameIn::OnEnter();
  AudioManager::S().PlayBGM("soda", 0.2f);
}

Routine SodaGameLobby::OnUpdate() {
  Const::S().EVAL_LV_PLAYERPRF = 0;
  const Words words = ShuffledWords();
  if (words.empty()) co_return;
  co_await ui->ZibboAnim("tiao", "daiji1");
  co_await PlayZibboLead("Playground/SodaGameSound/SodaGameIntro");
  co_await ui->TimeCountDown();

  const double closingTime = Now().time + std::min(kSecondsForAWord * words.size(), kLongestGame);
  for (size_t turn = 0; Now().time <= closingTime; ++turn) co_await PlayTurn(*InTurn(words, turn));
}

Routine SodaGameLobby::PlayTurn(const Lecture::Word& word) {
  ui->SetContent(word.pic_cartoon_choose());
  co_await ui->CardTextureDeal();
  AudioManager::S().PauseBGM();
  co_await teacher().PlayWordNormal(word);

  RoutineHandle timeBar = ui->EvalRecordImage();
  co_await Seconds(0.5f);
  grade.reset();
  RecordManager::S().StartEvalRecord({this, [this](float score) { grade = score; }},
                                     DataTransTool::GetTextForASR(word, word.word()),
                                     {.forceStopTime = 3.5f});
  for (bool asksAgain = true; asksAgain;) {
    co_await Until([&] { return grade || !timeBar.Running() || IsHeld(); });
    asksAgain = IsHeld();
    // No music starts behind the pause.
    co_await Until([] { return Now().scale != 0 && !IsHeld(); });
    if (asksAgain) timeBar = ui->EvalRecordImage();  // … and all of the time is there anew
  }
  if (!grade) RecordManager::S().EndRecording();
  ui->HideEval();
  // What was said in time counts, however long the host takes to judge it.
  co_await Until([&] { return (grade || Is(RecordManager::State::Idle)) && Now().scale != 0; });
  AudioManager::S().ContinePlayBGM();
  co_await Seconds(0.5f);

  teacher().PlayWordNormalTime(word);
  co_await ui->DealBearState(Level());
}

int SodaGameLobby::Level() const {
  if (!grade) return 1;
  return *grade >= Const::S().THRESHOLD3 ? 3 : *grade >= Const::S().RIGHT_SCORE ? 2 : 1;
}

}  // namespace nimbra

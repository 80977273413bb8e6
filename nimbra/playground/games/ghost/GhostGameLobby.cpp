#include "nimbra/playground/games/ghost/GhostGameLobby.h"

#include "engine/core/InTurn.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kRounds = 3;

}  // namespace

Routine GhostGameLobby::OnUpdate() {
  AudioManager::S().PlayBGM("GhostBGM", 0.2f);
  co_await PlayZibboLead("GhostGameSound/GhostIntroduce", {.mascot = ui->ZibboSpine});
  ShowSoftly(*ui->ZibboSpine->object, false);

  const Words ghostWords = ShuffledWords();
  for (int round = 0; round < kRounds && !ghostWords.empty(); ++round) {
    co_await PlayRound(*InTurn(ghostWords, round));
  }
}

Routine GhostGameLobby::PlayRound(const Lecture::Word& word) {
  ui->SetItemsContent(word.word(), {this, [this] { CatchGhost(); }});
  ui->SetItemsRandomMove();
  co_await ui->ItemsShow(true);
  co_await ui->CountDownShow();
  ui->SetItemExpediteMove();
  co_await Seconds(1);
  co_await ui->CanvasTurnBlack();
  ui->SetItemUpDownState();

  while (!ui->hadFinish() || unnamed_ > 0) {
    co_await Until([this] { return isReading; });
    co_await TeacherSpeakWord(word);
    co_await NextFrame();
  }

  co_await NextFrame();
  co_await Seconds(0.5f);
  co_await PlayAnimojiListRandom(Config.feedback_positive());
  co_await ui->ItemsShow(false);
}

// Every touch but one that it took to catch it counts as wrong.
void GhostGameLobby::CatchGhost() {
  ++RightClick;
  WrongClick += std::max(std::exchange(ui->ClickNum, 0) - 1, 0);
  ++unnamed_;
  if (!isReading) ui->PlayFeedBack({this, [this] { isReading = true; }});
}

Routine GhostGameLobby::TeacherSpeakWord(const Lecture::Word& word) {
  for (; unnamed_ > 0; --unnamed_) {
    ui->CheerNext();
    co_await teacher().PlayWordNormal(word);
  }
  isReading = false;
}

}  // namespace nimbra

/*
 * Runs the train game: at each station the train arrives, its cars are loaded one after another,
 * and it leaves, except from the last station, where the goodbye follows at once.
 */
#include "nimbra/playground/games/train/TrainGameLobby.h"

#include "engine/core/InTurn.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kStations = 4;
constexpr int kCars = 4;
constexpr int kPictures = 2;

}  // namespace

Routine TrainGameLobby::OnEnter() {
  co_await LobbyGameIn::OnEnter();
  AudioManager::S().PlayBGM("BGM_xiaohuoche", 0.2f);
}

Routine TrainGameLobby::OnUpdate() {
  if (AudibleWords().empty()) co_return;
  for (int station = 0; station < kStations; ++station) {
    // The list is fetched anew for each station; if it has only three words, the fourth car gets
    // the first again.
    const Words words = AudibleWords();
    co_await ui->Arrive(station);
    for (int car = 0; car < kCars; ++car) co_await LoadWord(*InTurn(words, car));
    if (station + 1 < kStations) co_await ui->Leave();
  }
  co_await SayGoodbye();
}

Routine TrainGameLobby::LoadWord(const Lecture::Word& word) {
  ui->SetCardTexture(OptionsFor(word, kPictures), word);
  co_await SayWhile(word, ui->TextureLayOutMoveDeal(true));
  // Taps count only once the row is in and the word has been said.
  ui->ItemCanClick(true);
  co_await WaitForRightTap(word, ui->clickCallBack, {});
  co_await PraiseWhile(ui->TextureLayOutMoveDeal(false));
}

}  // namespace nimbra

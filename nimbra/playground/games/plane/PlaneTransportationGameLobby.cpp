#include "nimbra/playground/games/plane/PlaneTransportationGameLobby.h"

#include "nimbra/framework/Extends.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int kTrips = 2;
constexpr size_t kWordsOfATrip = 4;
constexpr int kPictures = 3;

}  // namespace

Routine PlaneTransportationGameLobby::OnUpdate() {
  if (AudibleWords().empty()) co_return;
  AudioManager::S().PlayBGM("quancheng01", 0.2f);
  co_await ui->BGDeal();

  for (int trip = 1; trip <= kTrips; ++trip) {
    co_await ui->DriveIn();
    for (const Lecture::Word* word : AtMost(kWordsOfATrip, AudibleWords()))
      co_await LoadWord(*word);
    co_await ui->FinishTrip(trip < kTrips);
  }
  co_await ui->EndAnimation();
}

Routine PlaneTransportationGameLobby::LoadWord(const Lecture::Word& word) {
  ui->SetContent(word, OptionsFor(word, kPictures));
  co_await SayWhile(word, ui->DownPlanMove(true));
  ui->ItemCanClick(true);
  co_await WaitForRightTap(word, ui->clickCallBack, {.later = 6, .commentsOnMistakes = false});
  co_await PraiseWhile(ui->DownPlanMove(false));
}

}  // namespace nimbra

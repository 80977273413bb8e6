#include "nimbra/playground/games/puzzle/PuzzleGameLobby.h"

#include "engine/core/InTurn.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int gameCount = 6;

}  // namespace

Routine PuzzleGameLobby::OnUpdate() {
  AudioManager::S().PlayBGM("BGM_pintu", 0.2f);
  Pages usePage = ShuffledPages();
  std::erase_if(usePage, [](const Lecture::BookPage* page) { return page->pic().empty(); });
  for (int round = 0; round < gameCount && !usePage.empty(); ++round) {
    const Lecture::BookPage& page = *InTurn(usePage, round);
    ui->SetContent(page.pic(), page.line(), {this, [this](bool right) { Judge(right); }});
    co_await teacher().PlayPageNormal(page);
    co_await ui->Disorganize();
    if (round == 0) co_await PlayZibboLead("Zibbo/BMG_pintu");
    ui->DealItemCanDrag();
    co_await Until([this] { return ui->Finish(); });
    co_await PlayAnimojiListRandom(Config.feedback_positive());
    ++RightClick;
  }
}

// The story itself answers the drop that finishes the picture.
void PuzzleGameLobby::Judge(bool right) {
  if (ui->Finish()) return;
  CountTap(right);
  PlayAnimojiByKey(RandomItem(right ? Config.feedback_positive() : Config.feedback_negative()));
}

Routine PuzzleGameLobby::OnExit() {
  AudioManager::S().StopBGM(0.5f);
  return LobbyGameIn::OnExit();
}

}  // namespace nimbra

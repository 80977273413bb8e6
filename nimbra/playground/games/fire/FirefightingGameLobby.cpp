/*
 * Asks six rounds in which the child picks a word among up to three buttons, and has a fire put
 * out after each right pick. Rounds run strictly in turn: fill the buttons, slide them in while
 * the word is said, open them for taps, wait for the right one, then praise and clear away.
 */
#include "nimbra/playground/games/fire/FirefightingGameLobby.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr size_t gameCount = 6;
constexpr int kButtons = 3;

}  // namespace

Routine FirefightingGameLobby::OnUpdate() {
  Words words = AudibleWords();
  if (words.empty()) co_return;
  const size_t drawn = words.size();
  std::ranges::copy(LiveWords(words), std::back_inserter(words));

  AudioManager::S().PlayBGM("BGM_xiangce_bg", 0.1f);
  co_await ui->ZibboCarMoveIn();
  co_await PlayZibboLead("FireFighting/xiaofangche_animal",
                         {.dealSpine = [this] { ui->SetZibboSpine("jieshao", "Idle"); }});
  co_await ui->MonsterMoveOut();

  for (size_t round = 0; round < gameCount; ++round) {
    // The index also tells the kind of round. With 4 drawn words and 3 live ones, rounds 0 to 3
    // ask the words and 4 and 5 the photos; with fewer than six entries it starts over.
    const size_t index = round % words.size();
    co_await PlayRound(*words[index], index >= drawn);
  }
  ui->GameEnd();
  co_await SayGoodbye();
}

Routine FirefightingGameLobby::PlayRound(const Lecture::Word& word, bool isLive) {
  // The wrong options pass the same filter as the word, so no button in a photo round lacks its
  // photo.
  const Words pool = isLive ? LiveWords(ShuffledWords()) : ShuffledWords();
  ui->SetButtonContent(OptionsFor(word, kButtons, pool, ShownAs(isLive)), word, isLive);
  co_await SayWhile(word, ui->ButtonMove(true));
  ui->ButonCanClick = true;
  co_await WaitForRightTap(word, ui->clickCallBack, {.afterSpeech = false});
  co_await PraiseWhile(ui->ItemAndWaterDeal());
  co_await ui->ButtonMove(false);
  co_await Seconds(1);
}

LobbyGame::Words FirefightingGameLobby_L0::LiveWords(Words words) const {
  std::erase_if(words,
                [](const Lecture::Word* word) { return word->pic_cartoon_live().size() <= 5; });
  return words;
}

}  // namespace nimbra

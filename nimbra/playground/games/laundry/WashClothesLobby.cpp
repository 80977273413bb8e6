#include "nimbra/playground/games/laundry/WashClothesLobby.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/playground/games/laundry/WashMachine.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr int wordsNum = 3;
constexpr float kBetweenSayings = 2;

}  // namespace

Routine WashClothesLobby::OnUpdate() {
  allWord = DrawWords(wordsNum);
  if (allWord.empty()) co_return;
  ui->theMatchResult = {this, [this](bool result) { CountTap(result); }};
  ui->dragAction = {this, [this] { hasDrg = true; }};

  AudioManager::S().PlayBGM("washing_bgm", 0.25f);
  co_await ui->TheStartShow();
  // His last three seconds are the count-down.
  co_await PlayZibboLead("Playground/WashClothes/WashLeader_Introduce",
                         {.mascot = ui->ZibboSpine, .volume = 0.2f, .overlap = 3});
  co_await ui->CountDown();
  ui->HideZibbo();

  for (const Lecture::Word* word : allWord) co_await WashIn(*word);
  co_await ui->TransitionOfShots();
  co_await Seconds(0.5f);
  co_await ui->XiYiJi->WashingClothes({this, [this] { SpeakOneWord(); }});
  co_await ui->TransitionOfShots();
  ui->SetXiyijiAnim("dakai_02");
  for (int piece = 0; piece < wordsNum; ++piece) co_await HangOut(piece);
  co_await ui->TransitionOfShots();
  co_await Dry();

  co_await Seconds(0.2f);
  co_await ui->CLothesShakeScale();
  co_await Seconds(2);
  ui->CloseEffect();
}

Routine WashClothesLobby::WashIn(const Lecture::Word& word) {
  hasDrg = false;
  co_await ui->DirtyBoxPushClothes(word.pic_cartoon_choose());
  co_await teacher().PlayWordNormal(word);
  ui->ItemCanDrag();
  co_await RepeatUntil(word, kBetweenSayings, [this] { return hasDrg; });
  co_await ui->IntoTheMachine();
  co_await Seconds(0.5f);
}

void WashClothesLobby::SpeakOneWord() {
  const Lecture::Word* word = RandomItem(allWord);
  ui->XiYiJi->ShakeColor(DownloadManager::S().GetDownloadedImage(word->pic_cartoon_choose()),
                         {this, [this, word] { teacher().PlayWordNormalTime(*word); }});
}

Routine WashClothesLobby::HangOut(int piece) {
  co_await ui->MachinePushClothes(piece);
  if (piece == wordsNum - 1) ui->SetXiyijiAnim("dakai_01");
  co_await teacher().PlayWordNormal(*allWord[piece]);
  ui->ItemCanDrag();
  co_await ui->OntoTheLine(piece);
  co_await Seconds(0.5f);
}

Routine WashClothesLobby::Dry() {
  ui->CloudMove({this, [this] { ++dried_; }});
  for (int piece = 0; piece < wordsNum; ++piece) {
    co_await Until([&] { return dried_ > piece; });
    co_await Seconds(AudioManager::S().PlayAudioClip("Playground/WashClothes/clean", 0.2f));
    teacher().PlayWordNormalTime(*allWord[piece]);
  }
}

}  // namespace nimbra

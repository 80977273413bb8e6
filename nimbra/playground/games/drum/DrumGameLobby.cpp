/*
 * Runs the drum song from the lead to the score. PlayTheSong turns frame time into beats,
 * CurrentPaiIsShow says whether a beat has a card, and BackIndex picks the lane, which is also the
 * index of the word. After the last beat the routine waits for the cards still falling before it
 * stops the music and shows the result.
 */
#include "nimbra/playground/games/drum/DrumGameLobby.h"

#include "engine/core/Random.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kBeat = 0.54644805f;
constexpr float kSongSeconds = 60;
constexpr bool DrumSpectrumDic[][4] = {{1, 0, 0, 0}, {1, 0, 1, 0}, {1, 0, 1, 1}, {1, 1, 0, 1}};

// Bars count from 1. Up to bar 4 one card falls in each, up to bar 8 one or two with equal chance.
// Later the chances are 15, 15, 35 and 35 percent for patterns 0 to 3, about two and a half cards
// a bar.
int PatternOf(int bar) {
  const float chance = RandomFloat(0, 1);
  if (bar <= 4) return 0;
  if (bar <= 8) return chance >= 0.5f ? 1 : 0;
  return chance > 0.85f ? 0 : chance > 0.7f ? 1 : chance > 0.35f ? 2 : 3;
}

}  // namespace

Routine DrumGameLobby::OnUpdate() {
  words_ = DrawWords(UIDrumGameLobby::kLanes);
  if (words_.empty()) co_return;
  ui->ClickCallBack = {this, [this](const Lecture::Word* word) { ClickIsRight(word); }};
  const float firstDelay = ui->WaitTime(kBeat);

  // His last three seconds are the count-down.
  const auto showWords = [this] { ui->SetTextContent(words_); };
  if (!LeadIsDue()) showWords();
  co_await PlayZibboLead("DrumMusic/drum_Introduce",
                         {.dealSpine = showWords, .mascot = ui->ZibboSpine, .overlap = 3});
  ui->HideZibboSPine();
  co_await ui->TimeCountDown();

  AudioManager::S().PlayBGM("DrumBGM", 0.25f);
  // Counted from the start of the music, because cards must set off between beats to cross the
  // line on one.
  co_await Seconds(firstDelay);
  co_await PlayTheSong();
  co_await Until([this] { return ui->AllItemFinish(); });
  AudioManager::S().StopBGM(0.5f);
  co_await Seconds(0.2f);

  ui->ShowResult(true);
  co_await Seconds(4.5f);
  ui->ShowResult(false);
}

Routine DrumGameLobby::PlayTheSong() {
  for (float played = 0, sinceBeat = 0; played < kSongSeconds; co_await NextFrame()) {
    played += Now().delta;
    // A loop and not a single test: a frame longer than a beat still pushes each beat it covers,
    // and the remainder is carried over so that the cards do not drift from the music.
    for (sinceBeat += Now().delta; sinceBeat >= kBeat; sinceBeat -= kBeat) PushOneWord();
  }
}

void DrumGameLobby::PushOneWord() {
  if (!CurrentPaiIsShow()) return;
  const int lane = BackIndex();
  ui->SetCardContent(*words_[lane], lane);
}

bool DrumGameLobby::CurrentPaiIsShow() {
  // Each call uses up one beat, so it must run once a beat, card or no card. Jie moves on every
  // four calls.
  if (CurrentIndexs.empty())
    std::ranges::copy(DrumSpectrumDic[PatternOf(Jie++)], std::back_inserter(CurrentIndexs));
  const bool falls = CurrentIndexs.front();
  CurrentIndexs.pop_front();
  return falls;
}

int DrumGameLobby::BackIndex() {
  // Draws until the lane differs from the last, which needs at least two lanes. The initial 100
  // matches none, so the first draw stands.
  for (const int last = oldIndex; oldIndex == last;)
    oldIndex = RandomInt(0, UIDrumGameLobby::kLanes);
  return oldIndex;
}

void DrumGameLobby::ClickIsRight(const Lecture::Word* word) {
  CountTap(word != nullptr);
  if (word) teacher().PlayWordNormalTime(*word);
}

}  // namespace nimbra

/*
 * Runs the turn-over memory game from the deal to the report that it is done. Init must come
 * first, since it sets the host and listens to the board's events; GetWords then starts Play,
 * which deals, turns the cards down, waits for the pairs and celebrates, once per board. The event
 * handlers run beside that routine and share RecordTime with it: a card turned up pushes back the
 * prompt from WaitForPairs.
 */
#include "nimbra/games/kit/memory/OverGameManager.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/memory/MemoryCard.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/props/TurningCard.h"

namespace nimbra {
namespace {

constexpr float kLookSeconds = 2;
constexpr float kBetweenCards = 0.2f;
constexpr double kPromptAfter = 6;
constexpr size_t kMostWordsForOneBoard = 5;

}  // namespace

OverGameManager* OverGameManager::Make(SceneObject* slot) {
  return &*Instantiate("UI/OverWordGame", slot)->Get<OverGameManager>();
}

void OverGameManager::Describe(Fields& fields) {
  MemoryBoard::Describe(fields);
  fields("IsWord", IsWord);
}

void OverGameManager::Init(GameModule& game, TurnOverHost& host) {
  host_ = &host;
  Join(game);
  FitToScreen(this, {Up->object}, [this] {
    if (!OnPad()) Up->object->SetLocalScale(0.8f * Up->object->LocalScale());
  });

  TurnedUp.Add(this, [this] {
    RecordTime = Now().realTime;
    // Cards turned up while the ball is still peeping start no second peep.
    if (!ball_.Running()) ball_ = Game().Tell(LetBallPeep(0));
  });
  PairTried.Add(this, [this](bool matched) {
    matched ? host_->OnePieceDoneAnimoji() : host_->OnePiceErrorAnimoji_NoNegative();
  });
}

// It sounds on the press and turns on the release, wherever that is.
void OverGameManager::Connect(MemoryCard& card) {
  card.Card->RealTime = true;
  card.Pressed.Add(this, [this] {
    Game().StopHand();
    SoundTurn();
  });
  card.Released.Add(this, [this, &card] { TurnUp(card); });
}

void OverGameManager::OnBGClick() {
  if (Introduced() && MascotsRest()) Tickle();
}

void OverGameManager::GetWords() {
  // A second call drops the game that is running, so two routines do not deal to the same cards.
  play_.Stop();
  play_ = Game().Tell(Play());
}

void OverGameManager::SetIconShowOrHid(bool show, const std::vector<int>& words) {
  if (show) return Deal(words, IsWord);
  for (MemoryCard* card : Cards()) card->Resect();
}

Routine OverGameManager::Play() {
  const std::vector<int> words = LessonContent().GetAllWordIndex();
  // With too few words there is no board, and Play goes straight to OnPuzzleDone. With word cards,
  // five words make one board and six make two; picture cards make one in either case.
  const int boards = std::ssize(words) < kFewestWords                 ? 0
                     : IsWord && words.size() > kMostWordsForOneBoard ? 2
                                                                      : 1;
  for (int board = 0; board < boards; ++board) {
    SetIconShowOrHid(true, words);
    Down->Play("idle", true);
    co_await TurnWord();
    if (HandBudget{"FlipGame", 1, 3}.Spend()) Game().TapHandOn(Cards().front()->object);
    co_await WaitForPairs();
    co_await Celebrate();
  }
  host_->OnPuzzleDone();
}

Routine OverGameManager::TurnWord() {
  co_await Seconds(kLookSeconds);
  for (MemoryCard* card : Cards()) {
    const RoutineHandle turn = StartHide(*card);
    // Told, not awaited, so the other cards go on turning meanwhile. With ten cards the
    // introduction waits for the first turn and then 10 * 0.2 = 2 seconds.
    if (card == Cards().front() && !Introduced()) Game().Tell(IntroduceAfter(turn));
    co_await Seconds(kBetweenCards);
  }
}

Routine OverGameManager::IntroduceAfter(RoutineHandle firstTurn) {
  co_await firstTurn;
  co_await Seconds(Cards().size() * kBetweenCards);
  co_await Introduce();
}

Routine OverGameManager::WaitForPairs() {
  for (RecordTime = Now().realTime; PairsLeft() > 0; co_await NextFrame()) {
    if (Now().realTime - RecordTime < kPromptAfter) continue;
    // Restarted before the test, so a prompt that is skipped still uses up its six seconds.
    RecordTime = Now().realTime;
    // A break lets the time run out while Zibbo explains the game.
    if (Introduced()) host_->NoActionAnimoji();
  }
}

}  // namespace nimbra

#include "nimbra/games/kit/memory/MemoryBoard.h"

#include <set>
#include <span>

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/memory/MemoryCard.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/ShowSoftly.h"
#include "nimbra/props/TurningCard.h"

namespace nimbra {
namespace {

constexpr float kQuiet = 0.2f;
constexpr float kVoice = 0.5f;
constexpr float kBallSeconds = 5;
constexpr float kBetweenPairs = 0.06f, kMeetSeconds = 0.3f, kLeaveSeconds = 0.25f;

constexpr int kEightPairs[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
constexpr int kFivePairs[] = {1, 2, 5, 6, 7, 8, 9, 10, 11, 14};
constexpr int kFourPairs[] = {0, 3, 5, 6, 9, 10, 12, 15};
constexpr std::span<const int> kSlotTables[] = {kEightPairs, kFivePairs, kFourPairs};
static_assert(std::size(kFourPairs) == 2 * MemoryBoard::kFewestWords);

std::span<const int> SlotsFor(int words) {
  for (const std::span<const int> table : kSlotTables)
    if (2 * words >= std::ssize(table)) return table;
  return {};
}

}  // namespace

void MemoryBoard::Describe(Fields& fields) {
  fields("IconParent", IconParent)("Up", Up)("Down", Down)("WinEffect", WinEffect);
  fields("RotateTime", RotateTime)("PartnerPulses", PartnerPulses);
  fields.Operation("OnBGClick", [this] { OnBGClick(); });
}

// --- Dealing ---

void MemoryBoard::Join(GameModule& game) {
  game_ = &game;
  for (MemoryCard* card : IconParent->FindAllBelow<MemoryCard>()) {
    slots_.push_back(card);
    card->Resect();
    Connect(*card);
  }
}

void MemoryBoard::Connect(MemoryCard& card) {
  card.Tapped.Add(this, [this, &card] {
    SoundTurn();
    TurnUp(card);
  });
}

void MemoryBoard::Deal(const std::vector<int>& words, bool asText) {
  Dissolve(IconParent);
  dealt_.clear();
  asText_ = asText;
  for (const int slot : SlotsFor(words.size())) dealt_.push_back(slots_.at(slot));
  pairsLeft_ = dealt_.size() / 2;
  const auto alike = [this](int word, int other) {
    return AreAlike(word, other) || (!asText_ && WordsHaveOneFigure(word, other));
  };
  const std::vector<int> unlike = UnlikeFirst(words, alike, pairsLeft_);
  first_ = nullptr;

  const Refs<MemoryCard> cards = BackAList(dealt_, dealt_.size());
  for (size_t i = 0; i < cards.size(); ++i) {
    cards[i]->Deal(unlike[i / 2], asText);
    if (i % 2 == 0) continue;
    cards[i]->PairWith(*cards[i - 1]);
    cards[i]->ShareTexturesOf(*cards[i - 1]);
  }
  if (asText) FitWords();
  FitCards();
}

// All are as large as the longest may be.
void MemoryBoard::FitWords() {
  float size = INFINITY;
  for (const MemoryCard* card : dealt_) size = std::min(size, card->WordSize());
  for (MemoryCard* card : dealt_) card->SetWordSize(size);
}

// Fewer cards are larger.
void MemoryBoard::FitCards() {
  float reach = 1;
  for (const MemoryCard* card : dealt_)
    reach = std::max(reach, card->object->LocalPosition().x + card->object->Size().x / 2);
  IconParent->SetLocalScale(IconParent->Size().x / (2 * reach));
}

// --- Turning ---

void MemoryBoard::SoundTurn() const {
  game_->PlaySound("ZiboRun_GameSound/BGM_jl_fanmian1", kQuiet);
}

void MemoryBoard::TurnUp(MemoryCard& card) { game_->Tell(Raise(&card)); }

RoutineHandle MemoryBoard::StartHide(MemoryCard& card) { return game_->Tell(Lower(&card)); }

Routine MemoryBoard::Raise(Ref<MemoryCard> card) {
  card->CanClick = false;
  card->HasShow = true;
  ++rising_;
  co_await card->Card->Turn(true, RotateTime);
  --rising_;
  TurnedUp();
  if (MemoryCard* first = std::exchange(first_, nullptr)) co_return Judge(*first, *card);

  first_ = card;
  game_->SayWord(card->Index);
  UserDataManager::S().SendTurnOverGameFirst(card->Index);
}

Routine MemoryBoard::Lower(Ref<MemoryCard> card) {
  if (card->HasShow) card->ShowSeenBack();
  co_await card->Card->Turn(false, RotateTime);
  card->CanClick = introduced_;
}

// To the eye, which tells "A" from "a"; a card that was seen has its word on its back.
bool MemoryBoard::AreAlike(int word, int other) const {
  return LessonContent().GetLessonWordName(word) == LessonContent().GetLessonWordName(other) ||
         (!asText_ && WordsAreDrawnAlike(word, other));
}

bool MemoryBoard::IsPair(const MemoryCard& card, const MemoryCard& other) const {
  return card.TheOtherCard == &other || AreAlike(card.Index, other.Index);
}

void MemoryBoard::Judge(MemoryCard& first, MemoryCard& second) {
  const bool matched = IsPair(first, second);
  if (matched) {  // of two pairs that look alike, the other two now belong together
    first.TheOtherCard->PairWith(*second.TheOtherCard);
    first.PairWith(second);
  }
  game_->PlaySound(matched ? "FlipGameClip/Positive" : "FlipGameClip/Negative", kQuiet);
  UserDataManager::S().SendTurnOverGameSecond(second.Index, matched);
  if (matched) {
    --pairsLeft_;
    Down->PlayThenLoop("excited", "idle");
    first.MarkFound();
    second.MarkFound();
  } else {
    StartHide(first);
    StartHide(second);
  }
  PairTried(matched);
}

void MemoryBoard::OnLateUpdate() {
  if (!PartnerPulses) return;
  for (MemoryCard* card : dealt_)
    card->SetBlink(card->HasShow && !card->Card->ShowsFace() &&
                   card->TheOtherCard->Card->ShowsFace());
}

// A card whose back gives it away is no mistake that anybody would make.
void MemoryBoard::ListAnswers(Answers& answers) const {
  if (rising_ > 0) return;
  for (const MemoryCard* card : dealt_) {
    const bool right = !first_ || IsPair(*first_, *card);
    if (card->CanClick && card->object->IsActive() && (right || !card->HasShow))
      answers.Tap(card->object, right);
  }
}

// --- The mascots ---

Routine MemoryBoard::Introduce() {
  const Completion move = Down->Play("Introduction");
  co_await game_->PlaySound("FlipGameClip/BMG_fanpai", kVoice);
  co_await move;
  Down->Play("idle", true);
  introduced_ = true;
  for (MemoryCard* card : dealt_) card->CanClick = true;
}

Routine MemoryBoard::Celebrate() {
  ShowAnew(*WinEffect);
  co_await NextFrame();
  Down->Play("excited", true);
  co_await game_->PlayCheer(kVoice);
  co_await Seconds(0.5f);
}

Routine MemoryBoard::PutAway() {
  ShowSoftly(*Down->object->Parent(), false);
  std::set<MemoryCard*> gone;
  for (MemoryCard* card : dealt_) {
    if (!gone.insert(card).second || !gone.insert(card->TheOtherCard).second) continue;
    game_->Tell(LeaveTogether(card, card->TheOtherCard));
    co_await Seconds(kBetweenPairs);
  }
  co_await Seconds(kMeetSeconds);
}

// They meet halfway.
Routine MemoryBoard::LeaveTogether(Ref<MemoryCard> card, Ref<MemoryCard> other) {
  const Vec3 middle = (card->object->LocalPosition() + other->object->LocalPosition()) / 2.0f;
  Tween::MoveLocal(card->object, middle, kMeetSeconds).With(Ease::InOutSine);
  co_await Tween::MoveLocal(other->object, middle, kMeetSeconds).With(Ease::InOutSine);
  other->Resect();
  co_await Tween::Scale(card->object, 0, kLeaveSeconds).With(Ease::InBack);
  card->Resect();
}

Routine MemoryBoard::LetBallPeep(float firstAfter) {
  if (firstAfter > 0) co_await Seconds(firstAfter);
  for (;;) {
    Up->PlayThenLoop("in", "idle");
    co_await Seconds(kBallSeconds);
    Up->Play("out");
    co_await Seconds(kBallSeconds);
  }
}

bool MemoryBoard::MascotsRest() const {
  return Down->Animation() == "idle" && (Up->Animation() == "idle" || Up->IsComplete());
}

void MemoryBoard::OnBGClick() {
  if (introduced_ && !std::exchange(tickled_, true)) Tickle();
}

void MemoryBoard::Tickle() {
  const bool giggles = RandomInt(0, 2) == 1;
  if (giggles) game_->PlaySound("FlipGameClip/TouchClip", kQuiet);
  Down->PlayThenLoop(giggles ? "touch" : "touch02", "idle");
}

}  // namespace nimbra

#include "nimbra/games/vehicles/VehicleGame.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/DrawDistinct.h"

namespace nimbra {
namespace {

constexpr float kEncourageEvery = 6;

}  // namespace

void VehicleGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("Cards", Cards);
}

void VehicleGame::TakeTaps(int cards) {
  EndUnless(cards, "card", Cards.size(), Spoken::NoSentence);
  for (int i = 0; i < std::ssize(Cards); ++i) {
    Cards[i]->Movable = false;
    Cards[i]->Tapped.Add(this, [this, i] { MakeMove(i); });
  }
}

void VehicleGame::ListTaps(Answers& answers, int rightWord) const {
  if (!TakesMoves()) return;
  for (const CargoCard* card : Cards)
    if (card->CanBeTouched()) answers.Tap(card->object, card->Shows(rightWord));
}

void VehicleGame::PutCardsAway() {
  for (CargoCard* card : Cards) card->PutAway();
}

std::vector<int> VehicleGame::DrawWords(const std::vector<int>& pool, int count, bool byEar) {
  std::vector<int> words = DrawDistinct(pool, std::ssize(pool));
  if (byEar) words = UnlikeFirst(words, WordsSoundAlike);
  return UnlikeFirst(words, WordsLookAlike, count);
}

void VehicleGame::Give(CargoCard& card, int word) {
  for (CargoCard* other : Cards)
    if (other->StandsFor == word) return std::swap(other->StandsFor, card.StandsFor);
}

Routine VehicleGame::Celebrate(Ref<SkeletonView> vehicle) {
  vehicle->Play("excited", true);
  co_await PlayCheer(0.5f);
  vehicle->Play("idle", true);
}

void VehicleGame::StartEncouraging() {
  StopEncouraging();
  encouraging_ = Tell(Encourage());
}

Routine VehicleGame::Encourage() {
  for (;;) {
    co_await Seconds(kEncourageEvery);
    SetTeacherAnimoji("feedback_encourage");
  }
}

}  // namespace nimbra

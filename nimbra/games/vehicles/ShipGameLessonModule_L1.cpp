/*
 * Plays two boatloads of matching words to pictures by taps. Story awaits each stage in turn:
 * LoadBoat deals the cards and gives the monsters the same words in another order, and Serve then
 * handles one monster until its card is tapped. RightIndex holds the word being asked, for the
 * judging and for ListAnswers. Cards end on the monsters' trays, and the next LoadBoat takes them
 * back to the boat.
 */
#include "nimbra/games/vehicles/ShipGameLessonModule_L1.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/Sea.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TapFigure.h"

namespace nimbra {
namespace {

constexpr int kBoats = 2;
constexpr float kStepSeconds = 0.3f;  // of a sign's pop and a card's flight

}  // namespace

void ShipGameLessonModule_L1::Describe(Fields& fields) {
  VehicleGame::Describe(fields);
  fields("Scene", Scene)("BGLerpTime", BGLerpTime);
  fields("BoatMoveTime", BoatMoveTime)("MonsterMoveTime", MonsterMoveTime);
  fields.Operation<int>("TeacherSpeak", [this](int word) { TeacherSpeak(word); });
}

void ShipGameLessonModule_L1::OnInit() {
  HasLead = HandBudget{"ShipGame_LV1", 6}.Spend();
  // A boat needs a different word for every card, so the pool is checked against the number of
  // cards.
  EndUnless(Cards.size(), "word", WordPool({.ignoresRange = true}).size(), Spoken::NoSentence);
  TakeTaps(Scene->Monsters.size());
  // Makes a card refuse taps during its bump without touching CanDrag, which ShowSign uses to tell
  // who is still aboard.
  for (CargoCard* card : Cards) card->OnlyWhile = [card] { return !card->IsShaking(); };
  GameModule::OnInit();
}

Routine ShipGameLessonModule_L1::Story() {
  // The sky changes alongside the fade awaited below; both last BGLerpTime, so they end together.
  Tell(Over(BGLerpTime, [this](float share) { Scene->FadeSky(share); }));
  co_await Scene->FadeIn(BGLerpTime);
  for (int boat = 1; boat <= kBoats; ++boat) {
    LoadBoat();
    co_await Scene->BoatIn(BoatMoveTime);
    Scene->Laugh->CanClick = true;
    co_await Scene->MonstersIn(MonsterMoveTime);
    // MonstersIn leaves them walking on the spot.
    Scene->MonstersPlay("idle");
    for (CargoMonster* monster : Scene->Monsters) co_await Serve(monster);

    Scene->Laugh->CanClick = false;
    ShowAnew(*Scene->Cheer);
    co_await Celebrate(Scene->Boat);
    // The last boat stays for the closing scene.
    if (boat == kBoats) break;
    // Both leave at once, but just the boat is awaited. At the default times the monsters need 1.5
    // seconds of its 2, so they are out of sight when LoadBoat takes the cards from their trays.
    Tell(Scene->MonstersOut(MonsterMoveTime));
    co_await Scene->BoatOut(BoatMoveTime);
  }
  Scene->Boat->Play("excited", true);
  // What was learnt hangs over the beach for as long as the last line lasts, which may be short.
  Scene->KeepBeachFree();
  co_await Scene->MonstersOut(MonsterMoveTime);
}

void ShipGameLessonModule_L1::LoadBoat() {
  std::vector<int> words = DrawWords(WordPool({.ignoresRange = true}), Cards.size());
  // The boat must have a place for every card, and below there must be a monster for every word,
  // as `at` throws otherwise.
  for (size_t i = 0; i < Cards.size(); ++i) {
    Cards[i]->Deal(words[i], Scene->Places.at(i));
    Cards[i]->CanDrag = true;
    Cards[i]->StartBlinking();
  }

  const CargoMonster::Lettering lettering{
      .fontSize = 100, .margin = 60, .minWidth = 150, .widest = OnPad() ? "" : "sdsegsedge"};
  // Shuffled after the cards are dealt, so the order of the monsters doesn't give away the order
  // of the pictures.
  ShuffleInPlace(words);
  for (size_t i = 0; i < words.size(); ++i)
    Scene->Monsters.at(i)->Want(words[i], NameOf(words[i]), lettering);
}

Routine ShipGameLessonModule_L1::Serve(Ref<CargoMonster> monster) {
  RightIndex = monster->TheIndex;
  // The lead is used up by the matching card alone, so the hand shows once, at the first monster
  // that finds its card.
  for (const CargoCard* card : Cards)
    if (card->Word() == RightIndex && std::exchange(HasLead, false)) TapHandOn(card->object);
  // Not awaited, so the loop below already waits for a tap while the sign grows.
  Tell(ShowSign(monster));

  for (;;) {
    co_await WaitForMove();
    CargoCard& card = TappedCard();
    // Sent before the tap is judged, so wrong choices are reported as well.
    UserDataManager::S().SendSelectWordToShip(ReportedName(card, RightIndex), NameOf(RightIndex),
                                              UserDataManager::TimeStamp());
    const bool right = card.Shows(RightIndex);
    monster->React(right);
    if (right) break;
    card.ErrorRotate();
    ReactTo(false);
  }

  Give(TappedCard(), RightIndex);
  // The flight isn't awaited; the spoken word below sets when the next monster begins.
  TappedCard().FlyTo(monster->Tray, kStepSeconds);
  ReportWord(RightIndex);
  co_await SayWord(RightIndex);
}

// Then the cards that are still aboard bump, and take no taps meanwhile.
Routine ShipGameLessonModule_L1::ShowSign(Ref<CargoMonster> monster) {
  monster->Glow->Start();
  PlaySound("ZiboRun_GameSound/BT01", 0.2f);
  co_await Tween::Scale(monster->Sign, OnPad() ? 0.65f : 0.6f, kStepSeconds).With(Ease::Linear);
  // A card tapped while the sign was still growing has lost CanDrag, so it isn't bumped on the
  // tray.
  for (CargoCard* card : Cards)
    if (card->CanDrag) card->ShakeScale();
}

void ShipGameLessonModule_L1::TeacherSpeak(int wordIndex) {
  // A request outside the wait for a tap is dropped, not kept for later.
  if (!TakesMoves()) return;
  SayWord(wordIndex);
}

}  // namespace nimbra

#include "nimbra/games/vehicles/VocabularyShipGameModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/Sea.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TapFigure.h"

namespace nimbra {
namespace {

constexpr int kFewPictures = 2;
constexpr int kManyPictures = 4;
constexpr float kHandAfter = 3;
constexpr float kHeldScale = 1.15f;
constexpr float kDeliveredScale = 1.2f;

constexpr float kDawnSeconds = 0.5f;
constexpr float BoatMoveTime = 3;
constexpr float TramcarMoveTime = 3;
constexpr float kLastLeaveSeconds = 1.5f * TramcarMoveTime;
constexpr float kLapSeconds = 4 * kLastLeaveSeconds;
constexpr float kSignSeconds = 1 / 3.0f;

}  // namespace

void VocabularyShipGameModule::Describe(Fields& fields) {
  VehicleGame::Describe(fields);
  fields("Scene", Scene);
}

void VocabularyShipGameModule::OnInit() {
  allIndexList = WordPool({.ignoresRange = true});
  EndUnless(kManyPictures, "word", allIndexList.size(), Spoken::NoSentence);
  for (CargoCard* card : Cards) {
    card->OnlyWhile = [this] { return canDrag_; };
    card->Pressed.Add(this, [this, card] { Press(*card); });
    card->Released.Add(this, [this, card] { Drop(*card, card->Target()); });
    // A pause takes the picture home. When the app loses its focus, it drops where it is.
    card->CutOff.Add(this, [this, card] {
      if (card->IsLive() && IsLive()) Drop(*card, Now().scale == 0 ? nullptr : card->LastTarget());
    });
  }
  for (CargoMonster* monster : Scene->Monsters) {
    monster->object->GetOrAdd<Button>()->onClick.Add(this, [this, monster] {
      if (CanSpeakWord) SayWord(monster->TheIndex);
    });
  }
  GameModule::OnInit();
}

// --- The story ---

Routine VocabularyShipGameModule::Story() {
  DealRound(kFewPictures);
  co_await Scene->FadeIn(kDawnSeconds);
  Tell(Over(BoatMoveTime, [this](float share) { Scene->FadeSky(share); }));
  co_await BringTramcar();
  co_await Match();
  co_await LevelUp();

  DealRound(kManyPictures);
  co_await BringTramcar();
  co_await Match();
  co_await LevelUp();

  DealRound(kManyPictures);
  Tell(Scene->BoatIn(BoatMoveTime));
  co_await Seconds(BoatMoveTime / 2);
  const RoutineHandle tramcar = Tell(CircleTramcar());
  co_await Match();

  matchFinish = true;
  Tell(Scene->BoatOut(kLastLeaveSeconds));
  co_await tramcar;
  co_await Tween::MoveBy(ContentGO, {20, 0, 0}, 1).With(Ease::InOutBack);
}

// The places are filled from the left, so a picture without a monster is the last one.
void VocabularyShipGameModule::DealRound(int pictures) {
  PutCardsAway();
  const std::vector<int> words = DrawWords(allIndexList, pictures);
  Refs<SceneObject> places;
  const Refs<SceneObject> drawn = DrawDistinct(Scene->Places, pictures);
  for (const Ref<SceneObject>& place : Scene->Places)
    if (std::ranges::count(drawn, place)) places.push_back(place);
  for (int i = 0; i < pictures; ++i) {
    Cards.at(i)->Deal(words[i], places.at(i));
    Cards[i]->CanDrag = true;
    Cards[i]->StartBlinking();
  }

  const Refs<CargoMonster> asking = DrawDistinct(Scene->Monsters, pictures);
  for (size_t i = 0; i < asking.size(); ++i)
    asking[i]->Want(words[i], NameOf(words[i]), {.longWord = 12});
  monsters_.clear();
  for (const Ref<CargoMonster>& monster : Scene->Monsters) {
    monster->object->SetActive(std::ranges::count(asking, monster) > 0);
    if (monster->object->IsActive()) monsters_.push_back(monster);
  }
  matchesLeft_ = monsters_.size();
}

Routine VocabularyShipGameModule::BringTramcar() {
  Tell(Scene->BoatIn(BoatMoveTime));
  co_await Seconds(BoatMoveTime / 2);
  co_await Scene->MonstersIn(TramcarMoveTime);
  for (const CargoMonster* monster : monsters_)
    monster->Spine->PlayThenLoop("walk_to_idle", "idle");
  if (HandBudget{"ShipGame", 1, 2}.Spend()) ShowHand();
  co_await Over(kSignSeconds, [this](float share) { ScaleSigns(share); });
}

Routine VocabularyShipGameModule::CircleTramcar() {
  TramCarLoop = true;
  ScaleSigns(1);
  Scene->MonstersPlay("walk_in");
  for (float lap = 0; lap < 1 || !matchFinish; co_await NextFrame()) {
    if (lap >= 1) lap = 0;
    if (!halt_.Running()) lap += (matchFinish ? 2 : 1) * Now().delta / kLapSeconds;
    Scene->Shore->SetLoopProgress(lap);
  }
}

Routine VocabularyShipGameModule::Match() {
  canDrag_ = CanSpeakWord = true;
  StartEncouraging();
  co_await Until([this] { return matchesLeft_ == 0; });

  Scene->Laugh->CanClick = false;
  co_await TeacherQuiet();
  co_await Celebrate(Scene->Boat);
  Scene->Laugh->CanClick = true;
}

Routine VocabularyShipGameModule::LevelUp() {
  co_await SetTeacherAnimoji("feedback_level_up");
  const RoutineHandle boat = Tell(Scene->BoatOut(TramcarMoveTime));
  co_await Scene->MonstersOut(TramcarMoveTime);
  co_await boat;
}

void VocabularyShipGameModule::ScaleSigns(float share) {
  for (const CargoMonster* monster : monsters_)
    monster->Sign->SetLocalScale(share * (OnPad() ? 0.6f : 0.65f));
}

void VocabularyShipGameModule::ShowHand() {
  const CargoMonster& first = *monsters_[0];
  for (const CargoCard* card : Cards)
    if (card->Word() == first.TheIndex) SlideHand(card->object, first.Tray, kHandAfter);
}

// --- The child's hand ---

void VocabularyShipGameModule::Press(CargoCard& card) {
  StopHand();
  StopEncouraging();
  card.object->SetLocalScale(kHeldScale);
  card.object->SetParent(object, Keep::World);
}

void VocabularyShipGameModule::Drop(CargoCard& card, DropTarget* target) {
  card.GoBack();
  if (!canDrag_) return;
  StartEncouraging();
  CargoMonster* monster = dynamic_cast<CargoMonster*>(target);
  if (!monster) return;

  const bool right = Fits(card, monster->TheIndex, *monster->Tray);
  UserDataManager::S().SendSelectWordToShip(ReportedName(card, monster->TheIndex),
                                            NameOf(monster->TheIndex), card.StartTime);
  Scene->Boat->PlayThenLoop(right ? "excited" : "sad", "idle");
  const Completion reaction = monster->React(right, TramCarLoop ? "walk_in" : "idle");
  if (TramCarLoop) {
    halt_.Stop();
    halt_ = Tell(HaltFor(monster, reaction));
  }
  if (!right) return;

  Give(card, monster->TheIndex);
  card.Land(monster->Tray, kDeliveredScale);
  ShowAnew(*Scene->Cheer);
  CanSpeakWord = false;
  SayWord(monster->TheIndex);
  if (--matchesLeft_ > 0) return;
  canDrag_ = false;
  StopEncouraging();
}

Routine VocabularyShipGameModule::HaltFor(Ref<CargoMonster> monster, Completion reaction) {
  Scene->MonstersPlay("idle", monster);
  co_await reaction;
  Scene->MonstersPlay("walk_in", monster);
}

void VocabularyShipGameModule::ListAnswers(Answers& answers) const {
  for (const CargoCard* card : Cards) {
    if (!card->CanBeTouched()) continue;
    for (const CargoMonster* monster : monsters_) {
      if (IsWellInside(*monster))
        answers.Drag(card->object, monster->object, Fits(*card, monster->TheIndex, *monster->Tray));
    }
  }
}

// So that it is still there at the end of a drag.
bool VocabularyShipGameModule::IsWellInside(const CargoMonster& monster) const {
  return std::abs(object->ToLocal(monster.object->Position()).x - object->LocalRect().Center().x) <
         0.4f * object->Size().x;
}

}  // namespace nimbra

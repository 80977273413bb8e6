#include "nimbra/games/vehicles/VocabularyTrainGameModule.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/games/vehicles/Train_UI_LayOut.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/props/railway/TrainCar.h"

namespace nimbra {
namespace {

constexpr int kFirstPictures = 4;
constexpr int kPlaysWithHand = 6;
constexpr float kHandAfter = 3;
constexpr double kAskAgainAfter = 10;
constexpr float kHeldScale = 1.3f;

constexpr float kDawnSeconds = 0.5f;
constexpr float MoveTime = 1.5f;
constexpr float kDriveSeconds = 1.5f * MoveTime;
constexpr float kRowSeconds = 2.25f * MoveTime;

}  // namespace

void VocabularyTrainGameModule::Describe(Fields& fields) {
  VehicleGame::Describe(fields);
  fields("Line", Line)("layOut", Optional(layOut))("DownLine_Speed", DownLine_Speed);
}

void VocabularyTrainGameModule::OnInit() {
  AllIndexList = WordPool({.sorted = true, .emptyRangeIsAll = true});
  if (variant_.listening) AllIndexList = Audible(AllIndexList);
  EndUnless(1, "word", AllIndexList.size(), Spoken::NoSentence);
  if (!layOut) layOut = object->FindBelow<Train_UI_LayOut>();
  FitToScreen(this, [this] {
    layOut->object->SetLocalScale(OnPad() ? 1.5f : 1.9f);
    layOut->Centre();
  });

  for (TrainCar* car : Line->Cars) {
    car->object->SetActive(cars_.size() < AllIndexList.size());
    if (car->object->IsActive()) cars_.push_back(car);
    car->Plate->Get<Button>()->onClick.Add(this, [this, car] { ReadPlate(*car); });
  }
  for (int i = 0; i < std::ssize(Cards); ++i) {
    Cards[i]->OnlyWhile = [this, i] { return CanDrag && !layOut->IsMoving(i); };
    Cards[i]->Pressed.Add(this, [this, i] { Press(*Cards[i]); });
    Cards[i]->Released.Add(this, [this, i] { Release(i); });
  }
  GameModule::OnInit();
}

// --- The story ---

Routine VocabularyTrainGameModule::Story() {
  const int words = AllIndexList.size();
  const int trains = std::clamp<int>(words - kFirstPictures + 1, 1, Railway::kTimes);
  for (int train = 0; train < trains; ++train) {
    DealRound(train == 0 ? std::min(words, kFirstPictures) : variant_.laterPictures);
    co_await Arrive(static_cast<Railway::Time>(train));

    CanDrag = true;
    if (train == 0)
      HandBudget{variant_.leadKey, kPlaysWithHand, 0}.Spend() ? ShowHand() : InviteToCards();
    co_await (variant_.listening ? LoadByListening() : LoadByReading());
    co_await Celebrate(Line->Train);
    Line->Laugh->CanClick = true;
    co_await ReactTo(true);
    if (train + 1 == trains) break;

    co_await SetTeacherAnimoji("feedback_level_up");
    Tell(Line->TurnTo(static_cast<Railway::Time>(train + 1), MoveTime));
    co_await Leave(kDriveSeconds);
  }
  co_await Leave(MoveTime);
}

// A picture beyond the cars' number belongs to none of them.
void VocabularyTrainGameModule::DealRound(int pictures) {
  PutCardsAway();
  RecordTextureCount = 0;
  std::vector<int> words = DrawWords(AllIndexList, TextureCount = pictures, variant_.listening);
  const Refs<SceneObject> places = layOut->LayOut(pictures);
  for (int i = 0; i < pictures; ++i) {
    Cards.at(i)->Deal(words[i], places[i]);
    Cards[i]->CanDrag = true;
  }

  ShuffleInPlace(words);
  for (size_t i = 0; i < cars_.size(); ++i) {
    cars_[i]->Empty();
    cars_[i]->TheIndex = words[i];
    cars_[i]->CanEnter = !variant_.listening;
    if (!variant_.listening) cars_[i]->Write(NameOf(words[i]));
  }
}

Routine VocabularyTrainGameModule::Arrive(Railway::Time time) {
  if (time == Railway::Day) {
    co_await Over(kDawnSeconds, [this](float share) { Line->FadeLand(Railway::Day, share); });
    Tell(Over(kDriveSeconds, [this](float share) { Line->FadeSky(Railway::Day, share); }));
  }
  Line->Dress(time);
  Line->RunBelt(DownLine_Speed);
  Tween::Value(this, Line->Width(), 0, kRowSeconds, [this](float x) { Line->PlaceRow(x); });
  co_await Line->TrainIn(kDriveSeconds);
  co_await Seconds(time == Railway::Day ? MoveTime : kRowSeconds - kDriveSeconds);
  Line->RunBelt(0);
}

// The belt takes away the picture that is left over.
Routine VocabularyTrainGameModule::Leave(float seconds) {
  if (RecordTextureCount < TextureCount) Line->RunBelt(DownLine_Speed);
  const RoutineHandle train = Tell(Line->TrainOut(seconds));
  co_await Over(seconds, [this](float share) { Line->PlaceRow(-share * Line->Width()); });
  co_await train;
  Line->RunBelt(0);
  Line->PlaceRow(Line->Width());
  PutCardsAway();
}

Routine VocabularyTrainGameModule::LoadByReading() {
  co_await Until([this] { return !CanDrag; });
  co_await TeacherQuiet();
}

Routine VocabularyTrainGameModule::LoadByListening() {
  for (const Ref<TrainCar>& car : cars_) {
    car->CanEnter = true;
    car->Glow->Start();
    Ask(*car);
    for (; car->CanEnter; co_await NextFrame()) {
      if (Now().time - askedAt_ < kAskAgainAfter || IsTeacherSpeaking()) continue;
      Ask(*car);
      if (IsEncouraging()) StartEncouraging();  // which would cut off the word
    }
    if (!CanDrag) break;
    co_await ReactTo(true);
  }
}

void VocabularyTrainGameModule::Ask(const TrainCar& car) {
  askedAt_ = Now().time;
  SayWord(car.TheIndex);
}

// From now on they swell in turn while they wait.
void VocabularyTrainGameModule::InviteToCards() {
  Tell(InviteTouch(object, [this](int shown) -> Invitation {
    for (size_t i = 0; i < Cards.size(); ++i)
      if (const CargoCard* card = InTurn(Cards, shown + i); card->CanBeTouched())
        return {card->object, nullptr};
    return {};
  }));
}

void VocabularyTrainGameModule::ShowHand() {
  for (const CargoCard* card : Cards)
    if (card->Word() == cars_[0]->TheIndex) SlideHand(card->object, cars_[0]->Slot, kHandAfter);
}

// --- The child's hand ---

void VocabularyTrainGameModule::Press(CargoCard& card) {
  card.object->SetLocalScale(kHeldScale);
  card.object->SetParent(object, Keep::World);
  ReportWord(card.Word());
  StopEncouraging();
}

void VocabularyTrainGameModule::Release(int index) {
  CargoCard& card = *Cards[index];
  TrainCar* car = CanDrag ? dynamic_cast<TrainCar*>(card.Target()) : nullptr;
  if (!car) {
    card.GoBack();
    return;
  }

  StopHand();
  UserDataManager::S().SendSelectWordToTrain(ReportedName(card, car->TheIndex),
                                             NameOf(car->TheIndex), card.StartTime);
  StartEncouraging();
  if (Fits(card, car->TheIndex, *car->Slot)) {
    layOut->DragOutChild(index);
    Load(card, *car);
  } else {
    card.FlyBack();
    Line->Train->PlayThenLoop("sad", "idle");
    if (variant_.listening) Ask(*car);
  }
}

void VocabularyTrainGameModule::Load(CargoCard& card, TrainCar& car) {
  Give(card, car.TheIndex);
  card.Land(car.Slot);
  card.StartBlinking();
  ShowAnew(*car.Effect);
  ShowAnew(*Line->Cheer);
  Line->Train->PlayThenLoop("excited", "idle");
  if (variant_.listening) {
    car.CanEnter = false;
    car.Glow->Stop();
    car.PopUp(NameOf(car.TheIndex));
  } else {
    SayWord(car.TheIndex);
  }

  if (++RecordTextureCount < std::ssize(cars_)) return;
  CanDrag = false;
  Line->Laugh->CanClick = false;
  StopEncouraging();
}

void VocabularyTrainGameModule::ReadPlate(const TrainCar& car) {
  if (!variant_.listening && RecordTextureCount < std::ssize(cars_)) SayWord(car.TheIndex);
}

void VocabularyTrainGameModule::ListAnswers(Answers& answers) const {
  for (const CargoCard* card : Cards) {
    if (!card->CanBeTouched()) continue;
    for (const TrainCar* car : cars_)
      if (car->CanEnter)
        answers.Drag(card->object, car->Slot, Fits(*card, car->TheIndex, *car->Slot));
  }
}

}  // namespace nimbra

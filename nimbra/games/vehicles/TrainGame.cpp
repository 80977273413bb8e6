#include "nimbra/games/vehicles/TrainGame.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/parts/Audible.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/railway/Railway.h"
#include "nimbra/props/railway/TrainCar.h"

namespace nimbra {
namespace {

constexpr IdleHelp kRepeat{.remind = 5};
constexpr int kPlaysWithHand = 6;
constexpr float kRowSpeed = 1350;
constexpr float kGap = 0.6f;  // between two cards, as a share of their width
constexpr float kPopped = 1.2f;
constexpr float kCardSeconds = 0.3f;  // of its pop, its flight and its way back to size

}  // namespace

void TrainGame::Describe(Fields& fields) {
  VehicleGame::Describe(fields);
  fields("Line", Line)("Places", Places)("DeepColor", DeepColor);
  fields("BGLerpTime", BGLerpTime)("CarLerpTime", CarLerpTime);
  fields("HasEndingCardAnim", HasEndingCardAnim);
}

void TrainGame::OnInit() {
  HasLead = HandBudget{level_.leadKey, kPlaysWithHand}.Spend();
  FitToScreen(this, [this] { Line->Row->SetLocalScale(OnPad() ? 1.5f : 1.9f); });
  // A picture on its way to a car passes before the others.
  Line->Train->object->Parent()->MoveToLast();
  // On the last car's turn, each of the others carries one.
  TakeTaps(std::ssize(Line->Cars) - 1 + std::ssize(Places));
  EndUnless(1, "word", Audible(GetCurrentStateWordsIndex()).size(), Spoken::BothSentences);
  GameModule::OnInit();
}

Routine TrainGame::Story() {
  const int trains = std::min<int>(GameCount, Railway::kTimes);
  for (int train = 0; train < trains; ++train) {
    if (!Line->HasSun(static_cast<Railway::Time>(train))) co_return;
    PutCardsAway();
    for (TrainCar* car : Line->Cars) car->Empty();
    co_await Line->TurnTo(static_cast<Railway::Time>(train), BGLerpTime);
    co_await Line->TrainIn(CarLerpTime);
    co_await LoadTrain(train == 0 ? CargoCard::Look::Animated : level_.laterTrains);

    ShowAnew(*Line->Cheer);
    co_await Celebrate(Line->Train);
    if (HasEndingCardAnim || train + 1 < GameCount) co_await Line->TrainOut(CarLerpTime);
  }
}

Routine TrainGame::LoadTrain(CargoCard::Look look) {
  const std::vector<int> words =
      DrawDistinct(Audible(GetCurrentStateWordsIndex()), Line->Cars.size());
  for (size_t car = 0; car < words.size(); ++car) {
    CurrentIndex = words[car];
    DealCards(look);
    co_await LoadCar(Line->Cars[car], car + 1 == words.size());
  }
}

void TrainGame::DealCards(CargoCard::Look look) {
  const bool photos = look == CargoCard::Look::Live;
  const std::vector<int> others = ApartByEye(CurrentIndex, WordPool({.ignoresRange = true}),
                                             photos ? Shown::Photo : Shown::Drawing);
  std::vector<int> words = WrongOnes(CurrentIndex, ApartByEar(CurrentIndex, others),
                                     Places.size() - 1, photos ? PhotosAreTwins : WordsAreTwins);
  words.push_back(CurrentIndex);
  ShuffleInPlace(words);

  const int count = words.size();
  const float width = Places.at(0)->Size().x;
  const float step = width * (1 + kGap);
  if ((width + step * (count - 1)) * Line->Row->LocalScale().x > Line->Width())
    PrintError("The TrainCard too length");

  onBelt_.clear();
  for (CargoCard* card : Cards) {
    const int i = onBelt_.size();
    if (i == count || card->object->IsActive()) continue;
    Places[i]->SetAnchoredPosition({step * FromMiddle(i, count), 0});
    card->Deal(words[i], Places[i], look);
    onBelt_.push_back(card);
  }
}

// --- One car ---

Routine TrainGame::LoadCar(Ref<TrainCar> car, bool isLast) {
  car->Glow->Start();
  Tell(BringCards());
  repeats_ = false;
  HelpWith(SayTheWord());
  const auto repeat = [this] {
    if (repeats_) HelpWith(SayTheWord());
  };
  Completion doubt;
  for (;;) {
    co_await WaitForMove({.after = kRepeat, .remind = repeat});
    if (TappedCard().Shows(CurrentIndex)) break;
    doubt = Reject(TappedCard());
  }

  CargoCard& card = TappedCard();
  std::erase(onBelt_, &card);
  for (CargoCard* other : onBelt_) other->CanDrag = false;
  card.FlyTo(car->Slot, kCardSeconds);
  car->Glow->Stop();
  car->PopUp(NameOf(CurrentIndex));
  ShowAnew(*car->Effect);

  // For the last car the train cheers, not the teacher.
  Completion praise;
  if (isLast) {
    if (!doubt.Ended()) LessonRoom::S().StopTeacherAnimoji();
    Line->Train->PlayThenLoop("excited", "idle");
  } else {
    praise = ReactTo(true);
  }
  ReportTap(card);
  co_await Line->SlideRow(0, -Line->Width(), kRowSpeed);
  for (CargoCard* other : onBelt_) other->PutAway();
  co_await praise;
}

Routine TrainGame::BringCards() {
  co_await Line->SlideRow(Line->Width(), 0, kRowSpeed);
  PlaySound("ZiboRun_GameSound/BT01", 0.2f);
  for (CargoCard* card : onBelt_) {
    card->StartBlinking();
    Tween::Scale(card->object, kPopped, kCardSeconds).With(Ease::OutElastic);
    if (card->Word() == CurrentIndex && std::exchange(HasLead, false)) TapHandOn(card->object);
  }
  co_await Seconds(kCardSeconds);
  for (CargoCard* card : onBelt_) card->CanDrag = true;
  ReportWord(CurrentIndex);
}

// A tap cuts this short; after a wrong one it comes again.
Routine TrainGame::SayTheWord() {
  co_await SayWord(CurrentIndex);
  repeats_ = true;
  RestartIdleClock();
}

Completion TrainGame::Reject(CargoCard& card) {
  repeats_ = true;
  card.CanDrag = false;
  card.Frame->Stop();
  card.Dye(DeepColor);
  Tween::Scale(card.object, 1.0f, kCardSeconds).With(Ease::OutElastic);
  const Completion doubt = ReactTo(false);
  ReportTap(card);
  return doubt;
}

void TrainGame::ReportTap(const CargoCard& card) const {
  UserDataManager::S().SendSelectWordToTrain(ReportedName(card, CurrentIndex), NameOf(CurrentIndex),
                                             card.EndTime);
}

}  // namespace nimbra

#include "nimbra/games/cards/FlipCardGame.h"

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/ShowPhoto.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/widgets/GridCenterLayout.h"

namespace nimbra {
namespace {

// As the log counts them.
enum Step { None, TeacherSpeak = 3, Positive };

constexpr size_t kWordsInDeal = 5;
constexpr int kStars = 3;
constexpr float kQuiet = 0.2f;
constexpr float kLaterLeadTime = 8;
constexpr float kNodSpeed = 1.8f;
constexpr float kBackTime = 0.3f;

}  // namespace

void FlipCardGame::Describe(Fields& fields) {
  GameModule::Describe(fields);
  fields("ContentLayOut", ContentLayOut)("StarGO", StarGO)("TheWord", TheWord)("HidPos", HidPos);
  fields("Points", Points)("Colors", Colors)("RotateTime", RotateTime)("GameCount", GameCount);
  fields("HasEndingCardAnim", HasEndingCardAnim);
}

void FlipCardGame::OnInit() {
  LoadAvailablePagesRangeUnSort();
  _wordIndexList = AvailablePages.empty() ? GetCurrentStateWordsIndex() : AvailableWords();
  EndUnless(1, "word", _wordIndexList.size(), Spoken::BothSentences);

  const size_t count = std::min(_wordIndexList.size(), kWordsInDeal) + 1;
  for (FlipCardCA* card : ContentLayOut->FindAllBelow<FlipCardCA>()) {
    card->object->SetActive(cardS.size() < count);
    if (!card->object->IsActive()) continue;
    card->CanClick = true;
    card->OnlyWhile = [this] { return TakesMoves(); };
    card->Tapped.Add(this, [this, slot = cardS.size()] { MakeMove(slot); });
    card->SetDimness(Colors, 0);
    cardS.push_back(card);
  }
  FitToScreen(this, [this] { ContentLayOut->SetLocalScale(OnPad() ? 1 : 1.3f); });
  GameModule::OnInit();
}

// --- The deals ---

Routine FlipCardGame::Story() {
  const auto aside = [this] { return Vec3(object->Size().x, 0, 0); };
  for (int deal = 0; GameCount > 0; ++deal) {
    if (deal > 0) {
      ContentLayOut->SetLocalPosition(aside());
      co_await Tween::MoveLocal(ContentLayOut, Vec3(0), 1).With(Ease::OutBack);
    }
    co_await PlayDeal(deal);
    --GameCount;

    co_await Seconds(0.1f);
    if (GameCount == 0 && !HasEndingCardAnim) break;
    co_await Tween::MoveLocal(ContentLayOut, -aside(), 0.5f).With(Ease::Linear);
    for (FlipCardCA* card : cardS) card->ResetRotateState();
  }
  CurrentStep = None;
  if (!HasEndingCardAnim) co_return;
  ShowWordCardOnModulesEnding(false);
  ContentLayOut->SetActive(false);
}

// Each deal goes on in the list where the one before has stopped.
void FlipCardGame::DealUseIndex() {
  _useWordIndex.clear();
  while (_useWordIndex.size() < cardS.size() - 1)
    _useWordIndex.push_back(InTurn(_wordIndexList, getIndex++));
  ShuffleInPlace(_useWordIndex);
}

Routine FlipCardGame::PlayDeal(int deal) {
  DealUseIndex();
  for (const int word : _useWordIndex) {
    co_await WaitForFreshCard();
    FlipCardCA& card = *cardS[*Move()];
    card.Index = CurrentIndex = word;
    ShowPhotoOrDrawing(*card.Picture, word, ShowsPhotos(deal));
    co_await Reveal(card);
    co_await Name(card);
    co_await PutBack(card);
  }

  co_await WaitForFreshCard();
  FlipCardCA& star = *cardS[*Move()];
  star.ShowStar();
  co_await Reveal(star);
  co_await Celebrate(deal == 0);
  co_await PutBack(star);
  StarGO->SetActive(false);
}

// --- Waiting ---

// Meanwhile the child may tap the open cards, and hears their words again.
Routine FlipCardGame::WaitForFreshCard() {
  for (;;) {
    hint_ = Tell(Hint());
    co_await WaitForMove();
    ResetRecord();
    repeat_.Stop();
    LessonRoom::S().StopTeacherAnimoji();
    for (FlipCardCA* card : cardS) card->HandSpine->StopLead();
    ContentLayOut->Get<GridCenterLayout>()->SetEnabled(false);
    PlaySound("AlbumSound/BGM_xiangce_BT", kQuiet);

    FlipCardCA* card = cardS[*Move()];
    card->object->MoveToLast();
    if (card->FirstClick) co_return;
    repeat_ = Tell(Repeat(card));
  }
}

Routine FlipCardGame::Hint() {
  co_await repeat_;
  for (;;) {
    co_await Seconds(_leadTime);
    _leadTime = kLaterLeadTime;
    const auto fresh =
        std::ranges::find_if(cardS, [](FlipCardCA* card) { return card->FirstClick; });
    co_await (*fresh)->HandSpine->ShowLead();
  }
}

Routine FlipCardGame::Repeat(Ref<FlipCardCA> card) {
  co_await Tell(card->Nod(RotateTime / kNodSpeed));  // it ends even if another card is tapped
  CurrentStep = TeacherSpeak;
  co_await SayWord(card->Index);
}

void FlipCardGame::ListAnswers(Answers& answers) const {
  if (!TakesMoves()) return;
  for (const FlipCardCA* card : cardS) answers.Tap(card->object, card->FirstClick);
}

// --- One card ---

Routine FlipCardGame::Reveal(FlipCardCA& card) {
  DimOthers(card, 1);
  co_await card.TurnToCentre(RotateTime);
}

Routine FlipCardGame::Name(FlipCardCA& card) {
  WordShowDeal(card);
  CurrentStep = TeacherSpeak;
  co_await SayWord(card.Index);
}

Routine FlipCardGame::Celebrate(bool afterReaction) {
  StarGO->SetActive(true);
  CurrentStep = Positive;
  const Turn reaction = ReactTo(true);
  if (afterReaction) co_await reaction;

  PlaySound("ClassActive/KTHD_fk_sl", kQuiet);
  for (const SceneObject* point : Points)
    EffectManager::S().PlayEffect("Effect_Shahua", point->Position(), 1);
  ReportPageStart(0);
  LessonStars::S().FlyStar(kStars);
  UserDataManager::S().SendWordInfo(0, NameOf(CurrentIndex), LessonContent().GetWordID(0));
  co_await Seconds(2);
}

Routine FlipCardGame::PutBack(FlipCardCA& card) {
  co_await Seconds(1);
  HideWord();
  Tween::Value(this, 1, 0, kBackTime, [this, &card](float dimness) {
    DimOthers(card, dimness);
  }).With(Ease::Linear);
  co_await card.SpinBack(kBackTime);
}

void FlipCardGame::DimOthers(const FlipCardCA& card, float dimness) {
  for (FlipCardCA* other : cardS) other->SetDimness(Colors, other == &card ? 0 : dimness);
}

void FlipCardGame::AnimojiFinish() {
  Print("--AnimojiFinish:{0}，GameCount:{1}", CurrentStep, GameCount);
}

// The label slides out from behind the card.
void FlipCardGame::WordShowDeal(FlipCardCA& card) {
  Tween::KillAll(TheWord);
  TheWord->FindBelow<Text>()->SetText(NameOf(card.Index));
  TheWord->SetParent(card.object);
  TheWord->MoveToFirst();
  TheWord->SetLocalRotation(kNoRotation);
  TheWord->SetLocalScale(card.object->Size().x / TheWord->Size().x);
  const float edge = -card.object->Size().y / 2;
  TheWord->SetLocalPosition({0, edge + TheWord->Size().y, 0});
  TheWord->SetActive(true);
  Tween::MoveLocal(TheWord, {0, edge, 0}, 0.3f);
}

void FlipCardGame::HideWord() {
  if (!TheWord->IsActive()) return;
  TheWord->SetParent(ContentGO, Keep::World);
  Tween::RotateBy(TheWord, 90, 0.6f);
  Tween::MoveLocal(TheWord, HidPos->LocalPosition(), 0.6f).Then(this, [this] {
    TheWord->SetActive(false);
  });
}

}  // namespace nimbra

#include "nimbra/modules/vocabulary/session/CardGrid.h"

#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kOffScreen = 2000;
constexpr float kMoveSeconds = 0.6f;
constexpr float kShakeInterval = 4;
constexpr float kSecondsUntilItPicks = 10;
constexpr float kEdgeOn = 85;  // degrees

Vec3 RestingAngles(const VocabTeachingCard& card) { return {0, card.IsFinished() ? 180 : 0, 0}; }

Tween Glide(SceneObject* card, Vec3 to, float seconds = kMoveSeconds) {
  return Tween::MoveLocal(card, to, seconds).With(Ease::InOutSine);
}

}  // namespace

void CardGrid::InitCards(Slots slots, int count) {
  for (VocabTeachingCard* card : std::exchange(_cardList, {})) card->object->Destroy();
  for (int i = 0; i < std::ssize(slots); ++i) {
    slots[i]->SetActive(i < count);
    if (i >= count) continue;
    const auto card = Instantiate("UI/VocabTeachingCard", slots[i])->Get<VocabTeachingCard>();
    ResetTRS(card->object);
    card->Init(i, {this, [this](int index) { OnCardClick(index); }},
               {this, [this](bool left) { onDrag(left); }});
    card->object->SetActive(false);
    _cardList.push_back(card);
  }
}

void CardGrid::ShowAsDone(int index, const std::string& word, std::shared_ptr<Texture> picture) {
  VocabTeachingCard& card = *_cardList.at(index);
  card.WordText->SetText(word);
  card.TurnOver(std::move(picture));
  card.SetFinishMask();
  card.object->SetLocalEuler(RestingAngles(card));
}

Routine CardGrid::TweenCards() {
  for (VocabTeachingCard* card : _cardList) {
    card->object->SetActive(true);
    Glide(card->object, {0, -kOffScreen, 0}).From();
    co_await Seconds(card == _cardList.back() ? kMoveSeconds : 0.3f);
  }
}

int CardGrid::FirstOpen() const {
  for (int i = 0; i < std::ssize(_cardList); ++i)
    if (!_cardList[i]->IsFinished()) return i;
  return -1;
}

// --- Picking ---

void CardGrid::OfferCards() {
  _commandClick = true;
  ResetShake();
}

void CardGrid::ResetShake() {
  RecordTime = kShakeInterval;
  _waitTime = 0;
}

void CardGrid::Tick() {
  if (!_commandClick) return;
  if ((_waitTime += Now().delta) > kSecondsUntilItPicks) return OnCardClick(FirstOpen());
  if ((RecordTime += Now().delta) < kShakeInterval) return;
  RecordTime = 0;
  for (VocabTeachingCard* card : _cardList)
    if (!card->IsFinished()) Tween::Shake(card->object, 20, 0.5f);
}

void CardGrid::ListAnswers(Answers& answers) const {
  for (VocabTeachingCard* card : _cardList)
    if (_commandClick && !card->IsFinished()) answers.Tap(card->object);
}

void CardGrid::OnCardClick(int index) {
  if (!std::exchange(_commandClick, false)) return onIdleTap();
  _curIndex = index;
}

// --- The picked card ---

Vec3 CardGrid::InSlot(Vec3 point) const {
  return Picked().object->Parent()->ToLocal(object->ToWorld(point));
}

Vec3 CardGrid::ExitPoint(bool left) const {
  const SceneObject& card = *Picked().object;
  const float offset = card.Parent()->LocalPosition().x * card.LocalScale().x;
  return InSlot(
      {left ? -kOffScreen - std::max(offset, 0.0f) : kOffScreen - std::min(offset, 0.0f), 0, 0});
}

Routine CardGrid::BringForward(float scale) {
  for (VocabTeachingCard* card : _cardList) {
    Tween::KillAll(card->object);
    card->object->SetLocalPosition(Vec3(0));
    card->object->SetLocalEuler(RestingAngles(*card));
    if (card != &Picked()) Glide(card->object, {0, -kOffScreen, 0});
  }
  Tween::Scale(Picked().object, scale, kMoveSeconds).With(Ease::InOutSine);
  co_await Glide(Picked().object, InSlot(Vec3(0)));
}

Routine CardGrid::CardTurnOver(std::shared_ptr<Texture> picture, float seconds) {
  co_await Seconds(0.3);
  for (VocabTeachingCard* card : _cardList) card->object->SetActive(card == &Picked());
  co_await Over(seconds, [&](float share) {
    if (180 * share > kEdgeOn) Picked().TurnOver(picture);
    Picked().object->SetLocalEuler({0, 180 * share, 0});
  });
  co_await Seconds(0.5);
}

bool CardGrid::PickedIsInView() const {
  return std::abs(object->ToLocal(Picked().object->Position()).x) < kOffScreen / 2;
}

Tween CardGrid::Leave(bool left) {
  return Glide(Picked().object, ExitPoint(left), 0.5f).After(0.1f);
}

void CardGrid::Return(bool fromLeft) {
  Picked().object->SetLocalPosition(ExitPoint(fromLeft));
  Glide(Picked().object, InSlot(Vec3(0)), 0.5f);
}

Tween CardGrid::DropIn(float seconds) {
  Print("----TweenReadAloneCard _curIndex:{0}", _curIndex);
  Picked().object->SetLocalPosition(InSlot({0, kOffScreen, 0}));
  // Too quick to be followed, it would flash up on its way: then it is just there, at the same
  // time.
  const float onItsWay = seconds < kTooQuickToFollow ? 0 : seconds;
  return Glide(Picked().object, InSlot(Vec3(0)), onItsWay).After(2 * seconds - onItsWay);
}

Routine CardGrid::ResetCardGrid() {
  Picked().SetFinishMask();
  EffectManager::S().PlayEffect("win_cfx", Picked().object->Position(), 2);
  AudioManager::S().PlaySoundEffect("VocabTeachingSession/WordDone", 1);
  co_await Seconds(0.5);

  for (VocabTeachingCard* card : _cardList) {
    card->object->SetActive(true);
    Glide(card->object, Vec3(0));
  }
  Tween::Scale(Picked().object, 1, 0.5f).With(Ease::InOutSine);
  co_await Seconds(1);
}

}  // namespace nimbra

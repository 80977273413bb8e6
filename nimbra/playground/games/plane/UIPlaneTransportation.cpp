#include "nimbra/playground/games/plane/UIPlaneTransportation.h"

#include <numbers>

#include "engine/motion/Tween.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/props/Airfield.h"
#include "nimbra/props/FreightCard.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kTruckScale = 1.5f;
constexpr float kLoadedCardScale = 0.55f;  // two fill the truck, and four leave the sun in sight
constexpr float kLoadStep = 156 * kTruckScale;
constexpr float kLoadRise = 99 * kTruckScale;  // onto the pictures below
constexpr float kTallestCard = 280;
constexpr float kMargin = 100;  // beside and between the cards
constexpr int kFullRow = 3;
constexpr Color ErrorColor{1, 1, 1, 0.35f};
constexpr float kBlinkSpeed = std::numbers::pi_v<float> / 2.5f;

void Sound(const std::string& name) { AudioManager::S().PlayAudioClip(name, 0.2f); }

}  // namespace

void UIPlaneTransportation::InitTemplate() {
  Bind(WordText, "WordText");
  Bind(Balloons, "Balloons");
}

void UIPlaneTransportation::InitModel() {
  field_ = object->FindBelow<Airfield>();
  FitToScreen(this, [this] {
    field_->FitInto(*object, kTruckScale);
    width_ = object->Size().x / field_->object->LocalScale().x;
    field_->Rail->Rect->Child(0)->SetWidth(width_ - kMargin);
    LayRow();
  });
}

Routine UIPlaneTransportation::BGDeal() { return field_->ShowSky(); }

// --- The truck ---

Routine UIPlaneTransportation::DriveIn() {
  Sound("PaintingSound/qiche_01");
  return field_->DriveIn();
}

Routine UIPlaneTransportation::FinishTrip(bool leave) {
  co_await field_->Play("5_tiaoshangche");
  field_->Play("1_jinchang", true);
  Sound("PaintingSound/qiche_01");
  if (leave) co_await field_->DriveOut();
}

Routine UIPlaneTransportation::EndAnimation() {
  co_await field_->Board();
  Balloons->SetActive(true);
  co_await field_->TakeOff();
}

// --- The cards ---

void UIPlaneTransportation::SetContent(const Lecture::Word& rightWord,
                                       const std::vector<const Lecture::Word*>& words) {
  WordText->SetText(rightWord.word());
  places_ = static_cast<int>(words.size());
  for (int i = 0; i < places_; ++i) {
    FreightCard* card =
        AddCard(field_->Rail->Rect, words[i]->pic_cartoon_color(), words[i] == &rightWord);
    card->Index = i;
    card->object->SetLocalScale(0.8f * cardScale_);
  }
  LayRow();
}

// Those that lie there when the screen changes its shape move and shrink along.
void UIPlaneTransportation::LayRow() {
  std::erase(row_, nullptr);
  const float before = cardScale_;
  for (FreightCard* card : row_) {
    const Vec2 size = card->object->Size();
    const Vec2 room{(width_ - kMargin * (kFullRow + 1)) / kFullRow, kTallestCard};
    cardScale_ = ScaleToFit(size, room);
    const float span = width_ - 2 * kMargin - size.x * cardScale_;
    const float x = places_ == 1 ? 0 : span * (card->Index / (places_ - 1.0f) - 0.5f);
    card->object->SetLocalPosition({x, 0, 0});
    card->object->SetLocalScale(card->object->LocalScale().x * cardScale_ / before);
  }
}

RoutineHandle UIPlaneTransportation::DownPlanMove(bool down) {
  return StartRoutine(down ? RowIn() : field_->RailOut());
}

Routine UIPlaneTransportation::RowIn() {
  co_await field_->RailIn();
  Sound("ZiboRun_GameSound/BT01");
  for (FreightCard* card : row_) Tween::Scale(card->object, cardScale_, 0.4f);
  co_await Seconds(0.4f);
  for (FreightCard* card : row_) {
    card->Highlight->Speed = kBlinkSpeed;
    card->Highlight->Start();
  }
}

void UIPlaneTransportation::ClickItem(FreightCard& card) {
  Sound(card.IsRight ? "PaintingSound/003PERFECT" : "PaintingSound/001a_o");
  field_->PlayThenIdle(card.IsRight ? "3_huanhu1" : "7_tuocuo");
  card.DeepColor = ErrorColor;
  if (!card.IsRight) return card.Dim(0.95f * cardScale_);
  StartRoutine(field_->Load(&card, kLoadStep, 0.5f, kLoadRise));
  Tween::Scale(card.object, kLoadedCardScale, 0.5f).With(Ease::Linear);
}

}  // namespace nimbra

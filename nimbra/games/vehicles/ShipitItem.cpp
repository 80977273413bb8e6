#include "nimbra/games/vehicles/ShipitItem.h"

#include <numbers>

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "nimbra/games/vehicles/CargoCard.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {
namespace {

constexpr float SelectRightDelayShowStarTime = 0.2f;
constexpr float StarShowTime = 0.3f;
constexpr float ShakeCardOncestep = 0.1f;  // a quarter of a swing
constexpr float kShakeQuarters = 6;
constexpr float kShakeWidth = 30;

}  // namespace

void ShipitItem::Describe(Fields& fields) {
  fields("Card", Card)("Place", Place)("Slot", Slot)("CardRedColor", CardRedColor);
  fields("Star", Star)("StarEffect", StarEffect);
}

void ShipitItem::SetContent(int word) {
  FadeDeal(0);
  Star->SetLocalScale(0);
  Card->Deal(word, Place, CargoCard::Look::Still);
  Card->CanDrag = true;
}

void ShipitItem::ShowStar() {
  Delay(SelectRightDelayShowStarTime, [this] {
    ShowAnew(*StarEffect);
    Tween::Scale(Star, 1.0f, StarShowTime).With(Ease::Smooth);
  });
}

void ShipitItem::FadeDeal(float share) { Slot->alpha = 1 - share; }

void ShipitItem::Shake() { StartRoutine(Shaking()); }

Routine ShipitItem::Shaking() {
  const Vec3 home = object->LocalPosition();
  Card->CanDrag = false;
  co_await Over(kShakeQuarters * ShakeCardOncestep, [&](float share) {
    const float quarters = share * kShakeQuarters;
    const float swing = std::sin(quarters * std::numbers::pi_v<float> / 2);
    const bool turning = quarters <= 1 || quarters >= kShakeQuarters - 1;
    object->SetLocalPosition(home + Vec3(kShakeWidth * swing, 0, 0));
    Card->Dye(Lerp(kWhite, CardRedColor, turning ? swing : 1));
  });
  object->SetLocalPosition(home);
  Card->Dye(kWhite);
  Card->CanDrag = Card->object->Parent() == Place;  // it may have been sent over meanwhile
}

}  // namespace nimbra

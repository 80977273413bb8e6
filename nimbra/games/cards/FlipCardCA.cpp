#include "nimbra/games/cards/FlipCardCA.h"

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/TurningCard.h"

namespace nimbra {
namespace {

constexpr float kOpenScale = 1.5f;
constexpr float kNodScale = 0.7f;

}  // namespace

void FlipCardCA::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Card", Card)("Picture", Picture)("Star", Star)("HandSpine", HandSpine);
  fields("Pattern", Pattern)("Whites", Whites);
}

void FlipCardCA::ShowStar() { Star->SetActive(true); }

Routine FlipCardCA::TurnToCentre(float seconds) {
  FirstClick = false;
  home_ = object->LocalPosition();
  Tween::Scale(object, kOpenScale, seconds).With(Ease::OutElastic);
  Tween::MoveLocal(object, Vec3(0), seconds).With(Ease::Linear);
  co_await Card->Turn(true, seconds);
}

Routine FlipCardCA::SpinBack(float seconds) {
  co_await Over(seconds, [this](float share) {
    Card->SetAngle(180 - 360 * share);
    object->SetLocalPosition(share * home_);
    object->SetLocalScale(Lerp(kOpenScale, 1.0f, share));
  });
}

Routine FlipCardCA::Nod(float seconds) {
  co_await Over(seconds, [this](float share) {
    Card->object->SetLocalScale(Lerp(kNodScale, 1.0f, 2 * std::abs(share - 0.5f)));
  });
}

void FlipCardCA::SetDimness(const Tints& tints, float dimness) {
  const Color white = Lerp(tints[1], tints[0], dimness);
  for (Graphic* graphic : Whites) graphic->color = white;
  Picture->SetColor(white);
  Pattern->color = Lerp(tints[3], tints[2], dimness);
}

void FlipCardCA::ResetRotateState() {
  FirstClick = true;
  Card->Lay(false);
  Picture->Clear();
  Star->SetActive(false);
}

}  // namespace nimbra

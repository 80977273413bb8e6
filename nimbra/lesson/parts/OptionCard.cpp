#include "nimbra/lesson/parts/OptionCard.h"

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "nimbra/lesson/parts/WordPicture.h"

namespace nimbra {
namespace {

constexpr float kSlideSeconds = 0.3f;
constexpr float kPopSeconds = 0.05f;
constexpr float kTurnSeconds = 0.3f;
constexpr float kTurnedScale = 0.8f;
constexpr float kAnswerScale = 2.1f;

}  // namespace

void OptionCard::Describe(Fields& fields) {
  fields("Picture", Picture)("RightMark", RightMark)("WrongMark", WrongMark);
}

void OptionCard::SlideIn(Vec3 home, float scale, float delay) {
  scale_ = scale;
  Tween::KillAll(object);
  Dye(kWhite);
  RightMark->SetActive(false);
  WrongMark->SetActive(false);
  object->Get<Button>()->interactable = true;

  object->SetLocalPosition(Vec3(0));
  object->SetLocalRotation(kNoRotation);
  object->SetLocalScale(0);
  object->SetActive(true);
  Tween::MoveLocal(object, home, kSlideSeconds).With(Ease::InOutSine).After(delay);
  Tween::Scale(object, scale, kPopSeconds).After(delay);
}

void OptionCard::Rest(Vec3 home, float scale) {
  if (RightMark->IsActive()) return;
  scale_ = scale;
  Tween::KillAll(object);  // it may be about to slide to where its place was
  object->SetLocalPosition(home);
  object->SetLocalScale(WrongMark->IsActive() ? scale * kTurnedScale : scale);
}

void OptionCard::TurnDark(Color deep) {
  object->Get<Button>()->interactable = false;
  WrongMark->SetActive(true);
  Tween::Scale(object, scale_ * kTurnedScale, kTurnSeconds).With(Ease::Linear);
  StartRoutine(Over(kTurnSeconds, [this, deep](float share) { Dye(Lerp(kWhite, deep, share)); }));
}

void OptionCard::ShowAsAnswer(const SceneObject& place, Ease ease) {
  RightMark->SetActive(true);
  Tween::Scale(object, kAnswerScale, kAnswerSeconds).With(ease);
  Tween::Move(object, place.Position(), kAnswerSeconds).With(ease);
  Stage::Current().screenResized.Remove(this);
  Stage::Current().screenResized.Add(this, [this, place = Ref(&place)] {
    if (RightMark->IsActive()) Tween::Move(object, place->Position(), 0);
  });
}

bool OptionCard::CanBeTapped() const {
  return object->IsShown() && object->Get<Button>()->interactable;
}

void OptionCard::Dye(Color color) {
  object->Get<Graphic>()->color = color;
  Picture->SetColor(color);
}

}  // namespace nimbra

#include "nimbra/games/choice/SelectPicItem.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/lesson/parts/ShowPhoto.h"
#include "nimbra/props/LineAnimationCurve.h"

namespace nimbra {

void SelectPicItem::Describe(Fields& fields) {
  JustClickBase::Describe(fields);
  fields("Picture", cardTexture)("Looks", Looks)("RightImageGO", _rightImageGO);
  fields("ShadowGO", ShadowGO)("ErrorAlpha", ErrorAlpha);
}

void SelectPicItem::Init(float startTime, const LineAnimationCurve& path) {
  _startTime = startTime;
  theCurve = &path;
  object->SetActive(true);
  ResetState();
}

void SelectPicItem::SetPicture(int word, bool photo, bool isRight) {
  Index = word;
  IsRight = isRight;
  ShowPhotoOrDrawing(*cardTexture, word, photo);
  object->SetLocalEuler({0, 0, RandomFloat(-5, 5)});
}

void SelectPicItem::SetPosition(float laps) {
  object->SetPosition(theCurve->GetPosition(_startTime + laps));
}

Routine SelectPicItem::Show(const Curve& growth) {
  co_await NextFrame();
  EffectManager::S().PlayEffect("card_in_cfx", object->Position(), 1);
  co_await Over(0.2f, [&](float share) { object->SetLocalScale(Clamp01(growth.Evaluate(share))); });
  CanClick = true;
}

void SelectPicItem::ShowResult() {
  CanClick = false;
  if (IsRight) {
    EffectManager::S().PlayEffect("correct_in_cfx", object->Position(), 1);
    _rightImageGO->object->SetActive(true);
  } else {
    ShadowGO->SetActive(false);
    Looks->alpha = ErrorAlpha;
    Tween::Shake(object, 10, kShakeSeconds);
  }
}

bool SelectPicItem::IsFound() const { return _rightImageGO->object->IsActive(); }

void SelectPicItem::Hide() {
  Tween::Fade(IsFound() ? _rightImageGO.Get() : Looks.Get(), 0, kHideSeconds).With(Ease::Linear);
}

void SelectPicItem::ResetState() {
  CanClick = false;
  Looks->alpha = _rightImageGO->alpha = 1;
  ShadowGO->SetActive(true);
  _rightImageGO->object->SetActive(false);
  object->SetLocalScale(0);
  SetPosition(0);
}

}  // namespace nimbra

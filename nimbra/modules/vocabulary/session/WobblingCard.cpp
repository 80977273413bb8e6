/*
 * Turns pointer events into a wobble or a single report of a drag. Releasing the pointer starts
 * the wobble, and `isPressing_` shuts out further taps until its last tween ends; a drag stops it,
 * puts the card back in its resting pose and sets `hasDraged_`, which only `ResetDragState`
 * clears. `wayBack_` tells whether a wobble is under way, and so whether `rest_` is still the pose
 * to return to.
 */
#include "nimbra/modules/vocabulary/session/WobblingCard.h"

#include "engine/core/Random.h"
#include "nimbra/effects/EffectManager.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kLegSeconds = 0.2f;
constexpr float kBackAfter = 0.21f;

}  // namespace

void WobblingCard::MakeInert() {
  // ComeToRest kills all tweens of the object, so it is called only if a wobble is running; other
  // motion is left alone.
  if (wayBack_.Running()) ComeToRest();
  isPressing_ = hasDraged_ = true;
}

void WobblingCard::OnPointerDown(PointerEvent&) {
  if (!hasDraged_ && !isPressing_) pointerDown_ = true;
}

void WobblingCard::OnPointerUp(PointerEvent& event) {
  if (IsFinished() || hasDraged_ || isPressing_ || event.interrupted) return;
  isPressing_ = true;
  AudioManager::S().PlaySoundEffect("VocabTeachingSession/tap_photo", 0.5f);
  const Vec2 finger = event.LocalPoint(*object).value_or(Vec2(0));
  EffectManager::S().PlayEffect("correct_in_cfx", object, {finger, 0});
  Wobble();
}

void WobblingCard::OnDrag(PointerEvent& event) {
  if (IsFinished() || !pointerDown_ || hasDraged_) return;
  pointerDown_ = false;
  hasDraged_ = true;
  ComeToRest();
  DragAction(event.delta.x < 0);
}

void WobblingCard::Wobble() {
  ComeToRest();
  Tween::Rotate(object, rest_.euler + Vec3(0, 0, RandomInt(-4, 4)), kLegSeconds);
  Tween::Scale(object, rest_.scale * RandomFloat(0.9f, 0.95f), kLegSeconds);

  Tween::Rotate(object, rest_.euler, kLegSeconds).After(kBackAfter).With(Ease::Linear);
  wayBack_ = Tween::Scale(object, rest_.scale, kLegSeconds).After(kBackAfter).With(Ease::Linear);
  wayBack_.Then(this, [this] { OnPressUp(); });
}

void WobblingCard::OnPressUp() {
  isPressing_ = false;
  TakeRestingPose();
}

void WobblingCard::ComeToRest() {
  // In mid-wobble the object is turned and shrunk, so the pose noted at the start is kept rather
  // than asked for again.
  if (!wayBack_.Running()) rest_ = RestingPose();
  Tween::KillAll(object);
  TakeRestingPose();
}

void WobblingCard::TakeRestingPose() {
  object->SetLocalEuler(rest_.euler);
  object->SetLocalScale(rest_.scale);
}

}  // namespace nimbra

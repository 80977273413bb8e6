/*
 * Shrinks its object away for a guest and lets it grow back once that guest is destroyed.
 */
#include "nimbra/lesson/parts/GivesWay.h"

#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float kLeaveSeconds = 0.25f, kReturnSeconds = 0.35f;

}  // namespace

void GivesWay::To(SceneObject& guest) {
  // Kept from the first call on, since another guest may come while the object is still shrunk.
  if (!scale_) scale_ = object->LocalScale();
  waiting_.Stop();
  Tween::KillAll(object);
  waiting_ = StartRoutine(Wait(&guest));
}

Routine GivesWay::Wait(Ref<SceneObject> guest) {
  Tween::Scale(object, 0, kLeaveSeconds).With(Ease::InOutSine);
  co_await Until([&guest] { return !guest; });
  Tween::Scale(object, *scale_, kReturnSeconds).With(Ease::OutBack);
}

}  // namespace nimbra

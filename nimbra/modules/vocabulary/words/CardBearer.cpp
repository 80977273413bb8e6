/*
 * Checks the parent's position after each update and prolongs the flight by 0.25 s whenever it has
 * changed, so that a brief standstill doesn't fold the wings.
 */
#include "nimbra/modules/vocabulary/words/CardBearer.h"

#include "engine/motion/SkeletonView.h"
#include "nimbra/widgets/HasMoved.h"

namespace nimbra {
namespace {

constexpr float kLandingSeconds = 0.25f;

}  // namespace

void CardBearer::OnLateUpdate() {
  if (HasMoved(seen_, object->Parent()->Position())) landed_ = Now().time + kLandingSeconds;
  const char* move = Now().time < landed_ ? "fly" : "idle";
  SkeletonView& bird = *object->Get<SkeletonView>();
  // Started only on a change, or the loop would begin anew in every frame.
  if (bird.Animation() != move) bird.Play(move, true);
}

}  // namespace nimbra

/*
 * Shortens a rope in eased steps and has its passenger cheer at each.
 */
#include "nimbra/games/choice/RopeLift.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

constexpr float kPullSeconds = 1.2f;

}  // namespace

void RopeLift::Describe(Fields& fields) { fields("Passenger", Passenger)("Way", Way); }

void RopeLift::OnCreate() { length_ = object->Size().y; }

void RopeLift::Pull(float share) {
  // Shares count from the length at creation, not from the present one, so Pull(0.5) after
  // Pull(0.25) ends at half of Way.
  const Vec2 size{object->Size().x, length_ - Way * share};
  Tween::Resize(object, size, kPullSeconds).With(Ease::InOutSine);
  Passenger->PlayThenLoop("cheer", "idle");
}

}  // namespace nimbra

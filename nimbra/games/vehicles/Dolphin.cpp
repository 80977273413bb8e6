/*
 * Runs two endless routines side by side, one for the crossing and one for the jumps, so a jump
 * doesn't interrupt the swimming.
 */
#include "nimbra/games/vehicles/Dolphin.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"

namespace nimbra {

void Dolphin::Describe(Fields& fields) { fields("Speed", Speed)("JumpAfter", JumpAfter); }

void Dolphin::Swim() {
  StartRoutine(Cross());
  StartRoutine(Jump(object->Get<SkeletonView>()));
}

Routine Dolphin::Cross() {
  const Rect path = object->Parent()->LocalRect();
  for (;; co_await NextFrame()) {
    // A path 800 wide at speed 10 takes 80 seconds, so Speed must not be 0.
    co_await Over(path.Size().x / Speed, [&](float share) {
      object->SetLocalPosition({Lerp(path.max.x, path.min.x, share), path.Center().y, 0});
    });
  }
}

Routine Dolphin::Jump(Ref<SkeletonView> figure) {
  for (;;) {
    co_await Seconds(JumpAfter);
    co_await figure->PlayThenLoop("jump", "idle");
  }
}

}  // namespace nimbra

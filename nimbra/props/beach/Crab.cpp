/*
 * Sends a crab along three way points in an endless round of 14 seconds: two of rest, four of
 * walking, two of rest, two of turning and four of walking. Each new round puts it back at the
 * first point.
 */
#include "nimbra/props/beach/Crab.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/FitToScreen.h"

namespace nimbra {

void Crab::Describe(Fields& fields) { fields("YellowCrab", YellowCrab)("YellowWays", YellowWays); }

Routine Crab::CrabMove() {
  for (;;) {
    co_await Rest();
    StandAt(*object, *YellowWays[0]);
    object->SetLocalRotation(YellowWays[0]->LocalRotation());
    co_await WalkTo(1);
    co_await Rest();
    YellowCrab->timeScale = 1;
    co_await Tween::Rotate(object, YellowWays[1]->LocalEuler(), 2).With(Ease::InOutSine);
    co_await WalkTo(2);
  }
}

Routine Crab::WalkTo(int way) {
  // `way` is where the walk ends, and must be at least 1.
  YellowCrab->timeScale = 1;
  co_await Over(4, [this, way](float share) {  // the points lie elsewhere on another screen
    object->SetLocalPosition(Lerp(YellowWays[way - 1]->LocalPosition(),
                                  YellowWays[way]->LocalPosition(), Eased(Ease::InOutSine, share)));
  });
  StandAt(*object, *YellowWays[way]);
}

Wait Crab::Rest() {
  // The animation stands until the caller sets its speed again.
  YellowCrab->timeScale = 0;
  return Seconds(2);
}

}  // namespace nimbra

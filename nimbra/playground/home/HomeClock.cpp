/*
 * Sets both hands as soon as the clock is enabled, and again every 60 seconds.
 */
#include "nimbra/playground/home/HomeClock.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/DateTimeUtil.h"

namespace nimbra {

void HomeClock::Describe(Fields& fields) {
  fields("HourTransform", HourTransform)("MinuteTransform", MinuteTransform);
}

Routine HomeClock::Tick() {
  using namespace std::chrono;
  for (;; co_await Seconds(60)) {
    const DateTime now = DateTimeUtil::LocalNow();
    const float minute = (floor<minutes>(now) - floor<hours>(now)).count();
    const float hour = DateTimeUtil::HourOf(now) + minute / 60;
    // The hour may run to 24, as twelve hours make a full turn: 15:30 gives -555 degrees, the same
    // direction as -195 for 3:30.
    HourTransform->SetLocalEuler({hour / -12 * 360 - 90, 90, -90});
    MinuteTransform->SetLocalEuler({minute / 60 * -360 - 90, 90, -90});
  }
}

}  // namespace nimbra

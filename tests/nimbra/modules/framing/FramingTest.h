/*
 * Lets a lesson test choose the moment at which it plays: day, hour and minute become milliseconds
 * since the epoch, a fixed calendar for the stage, which restarts with it.
 */
#pragma once

#include <chrono>

#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

class FramingTest : public LessonTest {
 protected:
  // Before the lesson starts.
  void SetClock(int hour, int minute = 0,
                std::chrono::sys_days day = std::chrono::March / 5 / 2024) {
    using namespace std::chrono;
    StageOptions options = DefaultOptions();
    const auto moment = day + hours(hour) + minutes(minute);
    options.fixedCalendar = duration_cast<milliseconds>(moment.time_since_epoch()).count();
    Restart(options);
  }
};

}  // namespace nimbra

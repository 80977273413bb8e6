#include "nimbra/lesson/parts/IdleHelp.h"

#include <cmath>

#include "engine/core/Clock.h"

namespace nimbra {

IdleClock::Due IdleClock::Tick() {
  const double before = seconds_;
  seconds_ += engine::Now().delta;
  if (help_.answer > 0 && seconds_ >= help_.answer) return {.answer = true};

  const auto comesUp = [&](float interval) {
    if (interval <= 0 || (help_.once && before >= interval)) return false;
    return std::floor(seconds_ / interval) > std::floor(before / interval);
  };
  return {.remind = comesUp(help_.remind), .showHand = comesUp(help_.showHand)};
}

}  // namespace nimbra

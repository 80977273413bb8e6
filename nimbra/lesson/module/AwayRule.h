#pragma once

#include <functional>

#include "nimbra/Engine.h"

namespace nimbra {

// A module that waits for a child who has gone away stops at the end of its start sentence, its end
// sentence or a turn, and has the child called. After the welcome it goes on from there, unless the
// story says otherwise for a stretch:
//
//   co_await Round(Ask(), {.onReturn = [this] { return AfterRule(this, Ask()); }});
//   co_await Round(Praise(), {.goesOn = true});
struct AwayRule {
  bool goesOn = false;  // its turns end as usual
  // Runs in place of what was held back, and of the rest of the round.
  std::function<Routine()> onReturn;
};

}  // namespace nimbra

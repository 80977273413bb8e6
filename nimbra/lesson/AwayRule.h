#pragma once

#include <functional>

#include "nimbra/Engine.h"

namespace nimbra {

// A module that waits for a child who has gone away stops at the end of its start sentence, its end
// sentence or a turn, and has the child called. After the welcome it goes on from there, unless the
// step has a rule:
//
//   WaitWhileAway({{.step = GoodJob, .goesOn = true},
//                  {.step = Oops, .onReturn = [this] { return Ask(); }}});
struct AwayRule {
  int step;
  bool goesOn = false;  // its turns end as usual
  // Runs in place of what was held back, and of the rest of the round.
  std::function<Routine()> onReturn;
};

}  // namespace nimbra

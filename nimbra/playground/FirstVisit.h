// The web service remembers what a child has seen once, so that a guide is shown only then.
#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// Whether the service doesn't know the event yet; it is told then. No reply: not first.
RoutineOf<bool> IsFirstVisit(std::string event);
Routine RecordVisit(std::string event);

}  // namespace nimbra

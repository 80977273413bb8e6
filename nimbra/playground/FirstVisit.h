// The web service remembers what a child has seen once, so that a guide is shown only then.
#pragma once

#include <string>

#include "nimbra/Engine.h"

namespace nimbra {

// Sets `isFirst` if the service doesn't know the event yet, and then tells it. No reply: not first.
Routine CheckFirstVisit(std::string event, bool& isFirst);
Routine RecordVisit(std::string event);

}  // namespace nimbra

#pragma once

#include "engine/core/Component.h"

namespace engine {

// A component that sets up the objects around it. Of all that is shown together, the others are
// created and enabled before it, so their hooks can't undo what its `OnCreate` does.
class CreatedLast : public Component {};

}  // namespace engine

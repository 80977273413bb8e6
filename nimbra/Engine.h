// The engine's core, by its short names: what nearly every file of the system works with.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Completion.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace nimbra {
using namespace engine;
}

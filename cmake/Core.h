// What most sources of the engine and the system include. They still include what they use.
#pragma once

#include "cmake/Libraries.h"
#include "engine/core/Assets.h"
#include "engine/core/Completion.h"
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"

#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// What a child sees of a module on that area, as rectangles in the area's space. Scenery that fills
// the area doesn't count, nor do its small things. `beyond` adds what waits or comes at the sides:
// its middle lies at most so far outside. What is `except` or lies below it is left out.
std::vector<Rect> ThingsInView(SceneObject& module, const SceneObject& area, float beyond = 0,
                               const SceneObject* except = nullptr);

}  // namespace nimbra

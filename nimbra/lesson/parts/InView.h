#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// What a child sees of a module on that area, as rectangles in the area's space. Scenery that fills
// the area doesn't count, nor do its small things.
std::vector<Rect> ThingsInView(SceneObject& module, const SceneObject& area);

}  // namespace nimbra

#pragma once

#include "engine/core/Math.h"

namespace engine {

class Graphic;

// The topmost graphic of any canvas that takes a press at a screen point (pixels from the bottom
// left), or null. It heeds the draw order, `Graphic::raycast` and `Covers`, masks and groups.
Graphic* GraphicAt(Vec2 screen);

}  // namespace engine

#pragma once

#include "engine/core/Math.h"
#include "engine/draw/Scenery.h"

namespace engine {

// The topmost graphic of any canvas that takes a press at a screen point (pixels from the bottom
// left), or null. It heeds the draw order, `Graphic::raycast` and `Covers`, masks and groups.
// Whoever asks for many points at one moment gathers the scenery once.
Graphic* GraphicAt(Vec2 screen, const Scenery& scenery = {});

}  // namespace engine

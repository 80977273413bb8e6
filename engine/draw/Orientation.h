#pragma once

#include "engine/draw/Pixels.h"

namespace engine {

// How a camera lay when it took a picture: what was its picture's first column or row. A phone
// stores pictures as the camera lay, and notes how it was held.
struct Orientation {
  bool fromRight = false;  // its first column is the last one
  bool fromBelow = false;  // its first row is the last one
  bool sideways = false;   // then its rows are columns

  bool IsUpright() const { return !fromRight && !fromBelow && !sideways; }
  // From the stored picture's size to the upright one's, and back.
  glm::ivec2 Turned(glm::ivec2 size) const { return sideways ? glm::ivec2(size.y, size.x) : size; }
};

// Takes the stored picture's strips, and puts each pixel into its place in `upright`.
TakeStrip CopyUpright(Orientation stored, Pixels& upright);

}  // namespace engine

#pragma once

#include <GLES3/gl3.h>

#include "engine/core/Math.h"

namespace engine {

// Whole pixels of a target, counted from its first row.
struct PixelBox {
  glm::ivec2 min{0};
  glm::ivec2 max{0};

  glm::ivec2 Size() const { return max - min; }
  bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
  PixelBox Within(const PixelBox& other) const {
    return {glm::max(min, other.min), glm::min(max, other.max)};
  }
  PixelBox With(const PixelBox& other) const {  // the smallest that holds both
    if (IsEmpty() || other.IsEmpty()) return IsEmpty() ? other : *this;
    return {glm::min(min, other.min), glm::max(max, other.max)};
  }
  bool operator==(const PixelBox&) const = default;
};

// Where drawing goes.
struct Surface {
  GLuint framebuffer = 0;
  PixelBox viewport;
  bool topFirst = true;  // as in a texture; a window's first row is its lowest

  void Use() const;
  void Clear(Color color) const;  // the viewport, and its depth if it has any
};

void Scissor(const PixelBox& box);

}  // namespace engine

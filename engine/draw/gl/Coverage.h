#pragma once

#include "engine/draw/gl/Surface.h"

namespace engine {

// What shaped masks leave open of a target: a byte for each pixel. See `Gpu::For`.
struct Coverage {
  glm::ivec2 size{0};
};

// It holds how much is hidden, since blending can work that out from a shape's alpha alone.
class GpuCoverage {
 public:
  explicit GpuCoverage(const Coverage& coverage);
  GpuCoverage(const GpuCoverage&) = delete;
  ~GpuCoverage();

  void Close(const PixelBox& box) const;  // before a brush that `opens` draws the shape
  GLuint Framebuffer() const { return framebuffer_; }
  void Bind() const;

 private:
  GLuint name_ = 0;
  GLuint framebuffer_ = 0;
};

}  // namespace engine

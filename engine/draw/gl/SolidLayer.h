#pragma once

#include <memory>

#include "engine/draw/gl/Surface.h"

namespace engine {

class Gpu;
class Texture;

// A target with depth, as large as one camera's viewport: the rest of the screen needs neither
// depth nor several samples a pixel, and is much cheaper without them.
class SolidLayer {
 public:
  SolidLayer(glm::ivec2 size, bool antialias);
  SolidLayer(const SolidLayer&) = delete;
  ~SolidLayer();

  bool Is(glm::ivec2 size, bool antialias) const;
  const Surface& GetSurface() const { return surface_; }
  const std::shared_ptr<Texture>& Resolve(Gpu& gpu);  // what was drawn

 private:
  bool antialias_;
  Surface surface_;
  GLuint color_ = 0;
  GLuint depth_ = 0;
  std::shared_ptr<Texture> resolved_;
};

}  // namespace engine

#pragma once

#include <memory>

#include "engine/draw/gl/Surface.h"

namespace engine {

class Gpu;
class Texture;

// A target with depth for one camera's viewport: the rest of the screen is much cheaper without.
// Edges are smoothed by drawing at twice the size, which software does much faster than it draws
// and resolves several samples a pixel.
class SolidLayer {
 public:
  SolidLayer(Gpu& gpu, glm::ivec2 size, bool antialias);
  SolidLayer(const SolidLayer&) = delete;
  ~SolidLayer();

  bool Is(glm::ivec2 size, bool antialias) const;
  Surface GetSurface() const;
  const std::shared_ptr<Texture>& Drawn() const { return drawn_; }

 private:
  Gpu& gpu_;
  std::shared_ptr<Texture> drawn_;
  GLuint depth_ = 0;
};

}  // namespace engine

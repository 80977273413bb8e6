#pragma once

#include <memory>

#include "engine/draw/gl/Surface.h"

namespace engine {

class Camera;
class Gpu;
class Texture;

// A target with depth for one camera's viewport: the rest of the screen is much cheaper without.
// Edges are smoothed by drawing at a larger size, which software does much faster than it draws
// and resolves several samples a pixel.
class SolidLayer {
 public:
  SolidLayer(Gpu& gpu, glm::ivec2 size, const Camera& camera);
  SolidLayer(const SolidLayer&) = delete;
  ~SolidLayer();

  bool Suits(glm::ivec2 size, const Camera& camera) const;
  Surface GetSurface() const;
  const std::shared_ptr<Texture>& Drawn() const { return drawn_; }
  bool IsTwiceAsLarge() const { return twice_; }

 private:
  Gpu& gpu_;
  std::shared_ptr<Texture> drawn_;
  bool twice_;
  GLenum depthFormat_;
  GLuint depth_ = 0;
};

}  // namespace engine

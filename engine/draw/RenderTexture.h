#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// A texture that a camera draws into: see `Camera::target`. Make it with `std::make_shared`.
class RenderTexture final : public Texture, public std::enable_shared_from_this<RenderTexture> {
 public:
  explicit RenderTexture(glm::ivec2 size) : Texture(size) {}

  // What its cameras see now, also in a run that draws nothing else.
  Pixels Read() const override;
};

}  // namespace engine

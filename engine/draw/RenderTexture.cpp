/*
 * Reads a camera's target by having the renderer draw it on demand; `shared_from_this` needs an
 * owning `shared_ptr`.
 */
#include "engine/draw/RenderTexture.h"

#include "engine/core/Stage.h"
#include "engine/draw/gl/GlContext.h"
#include "engine/draw/gl/Renderer.h"

namespace engine {

Pixels RenderTexture::Read() const {
  const auto self = std::const_pointer_cast<RenderTexture>(shared_from_this());
  return Service<GlContext>().GetRenderer().DrawAndRead(self);
}

}  // namespace engine

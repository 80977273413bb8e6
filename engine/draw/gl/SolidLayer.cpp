#include "engine/draw/gl/SolidLayer.h"

#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/GpuTexture.h"

namespace engine {
namespace {

// Larger viewports would outgrow what phones offer as a texture, and have fine pixels anyway.
glm::ivec2 DrawnSize(glm::ivec2 size, bool antialias) {
  constexpr int kLongestDoubledSide = 2048;
  return antialias && std::max(size.x, size.y) <= kLongestDoubledSide ? 2 * size : size;
}

}  // namespace

SolidLayer::SolidLayer(Gpu& gpu, glm::ivec2 size, bool antialias)
    : gpu_(gpu), drawn_(std::make_shared<Texture>(DrawnSize(size, antialias))) {
  drawn_->smooth = drawn_->Size() != size;
  glGenRenderbuffers(1, &depth_);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, drawn_->Width(), drawn_->Height());
}

SolidLayer::~SolidLayer() { glDeleteRenderbuffers(1, &depth_); }

bool SolidLayer::Is(glm::ivec2 size, bool antialias) const {
  const glm::ivec2 drawnSize = DrawnSize(size, antialias);
  return drawnSize == drawn_->Size() && drawn_->smooth == (drawnSize != size);
}

Surface SolidLayer::GetSurface() const {
  const GLuint framebuffer = gpu_.For<GpuTexture>(drawn_).Framebuffer();
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
  return {framebuffer, {{0, 0}, drawn_->Size()}};
}

}  // namespace engine

#include "engine/draw/gl/SolidLayer.h"

#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/GpuTexture.h"

namespace engine {

SolidLayer::SolidLayer(glm::ivec2 size, bool antialias)
    : antialias_(antialias),
      surface_{.viewport = {{0, 0}, size}},
      resolved_(std::make_shared<Texture>(size)) {
  constexpr int kSamples = 4;  // what every OpenGL ES 3 offers
  const auto attach = [&](GLuint& buffer, GLenum format, GLenum place) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, antialias ? kSamples : 0, format, size.x,
                                     size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  };
  glGenFramebuffers(1, &surface_.framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, surface_.framebuffer);
  attach(color_, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  attach(depth_, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
  resolved_->smooth = false;
}

SolidLayer::~SolidLayer() {
  glDeleteFramebuffers(1, &surface_.framebuffer);
  glDeleteRenderbuffers(1, &color_);
  glDeleteRenderbuffers(1, &depth_);
}

bool SolidLayer::Is(glm::ivec2 size, bool antialias) const {
  return size == resolved_->Size() && antialias == antialias_;
}

const std::shared_ptr<Texture>& SolidLayer::Resolve(Gpu& gpu) {
  const glm::ivec2 size = resolved_->Size();
  GpuTexture& resolved = gpu.For<GpuTexture>(resolved_);
  resolved.KeepRedFirst();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, resolved.Framebuffer());
  glBindFramebuffer(GL_READ_FRAMEBUFFER, surface_.framebuffer);
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  return resolved_;
}

}  // namespace engine

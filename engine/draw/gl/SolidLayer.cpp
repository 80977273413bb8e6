#include "engine/draw/gl/SolidLayer.h"

#include "engine/draw/Camera.h"
#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/GpuTexture.h"

namespace engine {
namespace {

// As much larger than the viewport as the device's textures allow. Beyond 4096 pixels, the memory
// would cost more than the smoother edges are worth.
glm::ivec2 DrawnSize(glm::ivec2 size, const Camera& camera) {
  GLint longestSide = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestSide);
  const float room = static_cast<float>(std::min(longestSide, 4096)) / std::max(size.x, size.y);
  return glm::round(Vec2(size) * std::clamp(std::min(camera.oversampling, room), 1.0f, 2.0f));
}

// In a shallow view, 16 bits tell apart what lies a 5000th of its distance behind something else.
GLenum DepthFormat(const Camera& camera) {
  constexpr float kShallow = 12;
  return camera.farPlane <= kShallow * camera.nearPlane ? GL_DEPTH_COMPONENT16
                                                        : GL_DEPTH_COMPONENT24;
}

}  // namespace

SolidLayer::SolidLayer(Gpu& gpu, glm::ivec2 size, const Camera& camera)
    : gpu_(gpu),
      drawn_(std::make_shared<Texture>(DrawnSize(size, camera))),
      twice_(drawn_->Width() >= 2 * size.x),
      depthFormat_(DepthFormat(camera)) {
  drawn_->smooth = drawn_->Size() != size;
  glGenRenderbuffers(1, &depth_);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_);
  glRenderbufferStorage(GL_RENDERBUFFER, depthFormat_, drawn_->Width(), drawn_->Height());
}

SolidLayer::~SolidLayer() { glDeleteRenderbuffers(1, &depth_); }

bool SolidLayer::Suits(glm::ivec2 size, const Camera& camera) const {
  const glm::ivec2 drawnSize = DrawnSize(size, camera);
  return drawnSize == drawn_->Size() && drawn_->smooth == (drawnSize != size) &&
         depthFormat_ == DepthFormat(camera);
}

Surface SolidLayer::GetSurface() const {
  const GLuint framebuffer = gpu_.For<GpuTexture>(drawn_).Framebuffer();
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_);
  return {framebuffer, {{0, 0}, drawn_->Size()}};
}

}  // namespace engine

/*
 * Keeps a one-channel texture and the framebuffer through which mask shapes are drawn into it.
 */
#include "engine/draw/gl/Coverage.h"

namespace engine {

GpuCoverage::GpuCoverage(const Coverage& coverage) {
  glGenTextures(1, &name_);
  Bind();
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, coverage.size.x, coverage.size.y);
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_, 0);
}

GpuCoverage::~GpuCoverage() {
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteTextures(1, &name_);
}

// White sets the only channel, red, to 1, which the brush's shader takes as wholly hidden.
void GpuCoverage::Close(const PixelBox& box) const { Surface{framebuffer_, box}.Clear(kWhite); }

void GpuCoverage::Bind() const { glBindTexture(GL_TEXTURE_2D, name_); }

}  // namespace engine

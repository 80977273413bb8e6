#include "engine/draw/gl/GpuTexture.h"

#include <GLES2/gl2ext.h>

#include <string_view>

namespace engine {
namespace {

// Mesa's software rasteriser draws upright rectangles three times as fast when both texture and
// target have blue first.
GLenum FastestByteOrder() {
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return renderer.starts_with("llvmpipe") ? GL_BGRA_EXT : GL_RGBA;
}

// Returns whether all of them are opaque.
bool MultiplyByAlpha(std::vector<Rgba>& pixels) {
  bool opaque = true;
  for (Rgba& pixel : pixels) {
    if (pixel.a == 255) continue;
    opaque = false;
    for (uint8_t* part : {&pixel.r, &pixel.g, &pixel.b}) *part = (*part * pixel.a + 127) / 255;
  }
  return opaque;
}

}  // namespace

struct GpuTexture::Half {
  explicit Half(glm::ivec2 size) : texture(size) {}

  Texture texture;
  GpuTexture copy{texture};
};

GpuTexture::GpuTexture(Texture& texture) : texture_(texture), format_(FastestByteOrder()) {
  glGenTextures(1, &name_);
  texture_.changedRows_ = {0, texture_.Height()};
}

GpuTexture::~GpuTexture() {
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteTextures(1, &name_);
}

void GpuTexture::Bind(bool shrunk, bool repeats) {
  Refresh();
  glBindTexture(GL_TEXTURE_2D, name_);
  shrunk &= texture_.smooth;
  if (shrunk && !std::exchange(hasSmallerVersions_, true)) glGenerateMipmap(GL_TEXTURE_2D);

  const GLint filter = texture_.smooth ? GL_LINEAR : GL_NEAREST;
  const GLint wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrunk ? GL_LINEAR_MIPMAP_NEAREST : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

GpuTexture& GpuTexture::Halved(int times) {
  Refresh();
  if (times <= 0) return *this;
  if (!std::exchange(halfIsFresh_, true)) {
    const glm::ivec2 size = (size_ + 1) / 2;
    if (!half_ || half_->texture.Size() != size) half_ = std::make_unique<Half>(size);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, half_->copy.Framebuffer());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, ReadFramebuffer());
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, size_.x, size_.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  }
  return half_->copy.Halved(times - 1);
}

bool GpuTexture::IsOpaque() {
  Refresh();
  return opaque_;
}

GLuint GpuTexture::Framebuffer() {
  Refresh();
  opaque_ = hasSmallerVersions_ = halfIsFresh_ = false;
  return ReadFramebuffer();
}

GLuint GpuTexture::ReadFramebuffer() {
  if (!framebuffer_) {
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_, 0);
  }
  return framebuffer_;
}

Pixels GpuTexture::ReadBack() {
  Refresh();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, ReadFramebuffer());
  Pixels pixels(size_);
  glReadPixels(0, 0, size_.x, size_.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data.data());
  return DividedByAlpha(std::move(pixels));
}

void GpuTexture::Refresh() {
  const glm::ivec2 rows = std::exchange(texture_.changedRows_, glm::ivec2(0));
  if (rows[0] >= rows[1]) return;
  glBindTexture(GL_TEXTURE_2D, name_);
  hasSmallerVersions_ = halfIsFresh_ = false;
  if (texture_.kept_.size == size_ && !texture_.source_) return UploadRows(texture_.kept_, rows);
  Upload(texture_.Texture::Read());  // a render texture's own would draw
}

void GpuTexture::Upload(Pixels pixels) {
  GLint longestSide = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestSide);
  const glm::ivec2 size = glm::min(pixels.size, longestSide);
  if (size != pixels.size) pixels = Resized(pixels, size);
  if (std::exchange(size_, size) != size) {
    glTexImage2D(GL_TEXTURE_2D, 0, format_, size.x, size.y, 0, format_, GL_UNSIGNED_BYTE, nullptr);
  }
  opaque_ = true;
  Send(pixels.data, 0);
}

void GpuTexture::UploadRows(const Pixels& pixels, glm::ivec2 rows) {
  std::vector<Rgba> changed(pixels.data.begin() + rows[0] * size_.x,
                            pixels.data.begin() + rows[1] * size_.x);
  Send(changed, rows[0]);
}

void GpuTexture::Send(std::vector<Rgba>& pixels, int firstRow) {
  opaque_ &= MultiplyByAlpha(pixels);
  if (format_ == GL_BGRA_EXT) {
    for (Rgba& pixel : pixels) std::swap(pixel.r, pixel.b);
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, firstRow, size_.x, pixels.size() / size_.x, format_,
                  GL_UNSIGNED_BYTE, pixels.data());
}

}  // namespace engine

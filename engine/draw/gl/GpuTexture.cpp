#include "engine/draw/gl/GpuTexture.h"

#include <GLES2/gl2ext.h>

#include <bit>
#include <string_view>

#include "engine/core/Stage.h"
#include "engine/draw/DecodingCrew.h"
#include "engine/draw/TextureCompression.h"
#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/Heap.h"
#include "engine/draw/gl/Intake.h"
#include "engine/draw/gl/Surface.h"

namespace engine {
namespace {

constexpr int kLargePixels = 128 * 128;
constexpr int kIdleFrames = 2 * kFramesPerSecond;  // after them one of a picture's sizes may go

bool IsIdle(int64_t lastUsed) { return Now().frame - lastUsed > kIdleFrames; }

size_t Bytes(glm::ivec2 size) { return sizeof(Rgba) * size.x * size.y; }

// Mesa's software rasteriser draws upright rectangles three times as fast when both texture and
// target have blue first.
GLenum FastestByteOrder() { return Gpu::DrawsInSoftware() ? GL_BGRA_EXT : GL_RGBA; }

// It opens a new work list for each copy that finds the others busy, and a list holds on to its
// textures, deleted or not, until it is used again: after a burst of copies, maybe never.
void AwaitCopy() {
  if (Gpu::DrawsInSoftware()) glFinish();
}

glm::ivec2 Fitting(glm::ivec2 size) {
  GLint longestSide = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestSide);
  return glm::min(size, longestSide);
}

// Draws the texture of the active unit over all of the surface. `glBlitFramebuffer` would do, but
// the software rasteriser compiles that anew in every run, 30 ms for each kind of texture.
class Stretcher {
 public:
  void Draw() const {
    GLint unit = 0;
    glGetIntegerv(GL_ACTIVE_TEXTURE, &unit);
    program_.Use();
    glUniform1i(program_.Uniform("picture"), unit - GL_TEXTURE0);
    glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }

 private:
  GlProgram program_{R"(
out vec2 uv;
void main() {
  uv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(uv * 2.0 - 1.0, 0, 1);
})",
                     R"(
uniform highp sampler2D picture;
in vec2 uv;
out vec4 result;
void main() { result = texture(picture, uv); })"};
};

// These two take a pixel as one number, alpha highest, so that the compiler does four at a time.
static_assert(std::endian::native == std::endian::little);

// Returns whether all of them are opaque.
bool MultiplyByAlpha(std::span<Rgba> pixels) {
  uint32_t common = ~0u;
  for (const Rgba& pixel : pixels) common &= std::bit_cast<uint32_t>(pixel);
  if (common >> 24 == 255) return true;

  for (Rgba& pixel : pixels) {
    const auto bits = std::bit_cast<uint32_t>(pixel);
    const auto times = [alpha = bits >> 24](uint32_t twoBytes) {
      const uint32_t products = twoBytes * alpha + 0x00800080;
      return (products + (products >> 8 & 0x00ff00ff)) >> 8 & 0x00ff00ff;  // each / 255, rounded
    };
    pixel = std::bit_cast<Rgba>(times(bits & 0x00ff00ff) | times(bits >> 8 & 0xff) << 8 |
                                (bits & 0xff000000));
  }
  return false;
}

void SwapRedAndBlue(std::span<Rgba> pixels) {
  for (Rgba& pixel : pixels) {
    const auto bits = std::bit_cast<uint32_t>(pixel);
    pixel = std::bit_cast<Rgba>((bits & 0xff00ff00) | std::rotl(bits & 0x00ff00ff, 16));
  }
}

}  // namespace

struct GpuTexture::Half {
  explicit Half(glm::ivec2 size) : texture(size) {}

  Texture texture;
  GpuTexture copy{texture};
};

GpuTexture::GpuTexture(Texture& texture) : texture_(texture), format_(FastestByteOrder()) {
  glGenTextures(1, &name_);
}

GpuTexture::~GpuTexture() {
  AwaitArrival();
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteTextures(1, &name_);
}

// The software rasteriser knows DXT1 too, but unpacks it for every pixel that it draws.
bool GpuTexture::CompressionPays() {
  const std::string_view extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  const auto has = [&](const char* name) { return extensions.find(name) != extensions.npos; };
  return !Gpu::DrawsInSoftware() &&
         (has("GL_EXT_texture_compression_dxt1") || has("GL_EXT_texture_compression_s3tc"));
}

void GpuTexture::MakePrograms(Gpu& gpu) { gpu.Shared<Stretcher>(); }

bool GpuTexture::Order(int times) {
  DropIdleSize(times > 0);  // not later: what is drawn next may need the other size
  if (times > 0 && DoesWithItsHalf()) return half_->copy.Order(times - 1);
  if (size_.x == 0 && !Service<Intake>().HasRoomFor(Bytes(texture_.StoredSize()))) return false;
  Fetch();
  return true;
}

void GpuTexture::Bind(bool shrunk, bool repeats) {
  Refresh();
  glBindTexture(GL_TEXTURE_2D, name_);
  shrunk &= texture_.smooth && !compressed_;
  if (shrunk && !std::exchange(hasSmallerVersions_, true)) {
    glGenerateMipmap(GL_TEXTURE_2D);
    AwaitCopy();
  }

  const GLint filter = texture_.smooth ? GL_LINEAR : GL_NEAREST;
  const GLint wrap = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrunk ? GL_LINEAR_MIPMAP_NEAREST : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

GpuTexture& GpuTexture::Halved(int times, Gpu& gpu) {
  if (times <= 0) return *this;
  if (DoesWithItsHalf()) return half_->copy.Halved(times - 1, gpu);
  Refresh();
  if (std::exchange(halfIsFresh_, true)) return half_->copy.Halved(times - 1, gpu);
  if (compressed_) {  // its half is to be compressed too
    StreamHalf();
  } else {
    const glm::ivec2 size = (size_ + 1) / 2;
    if (!half_ || half_->texture.Size() != size || half_->texture.compress)
      half_ = std::make_unique<Half>(size);
    Surface{half_->copy.Framebuffer(), {{0, 0}, size}}.Use();
    Bind(false, false);
    gpu.Shared<Stretcher>().Draw();
    AwaitCopy();
    half_->copy.opaque_ = opaque_;
  }
  return half_->copy.Halved(times - 1, gpu);
}

// A picture that grew or shrank would stay here in both sizes.
void GpuTexture::DropIdleSize(bool halfIsUsed) {
  (halfIsUsed ? halfUsed_ : wholeUsed_) = Now().frame;
  if (!half_ || size_.x == 0 || compressed_ || !texture_.decode_) return;
  if (!halfIsUsed && IsIdle(halfUsed_)) {
    half_ = nullptr;
    halfIsFresh_ = false;
  } else if (halfIsUsed && halfIsFresh_ && IsIdle(wholeUsed_) &&
             size_.x * size_.y >= kLargePixels) {
    size_ = {0, 0};
    hasSmallerVersions_ = false;
    glBindTexture(GL_TEXTURE_2D, name_);
    glTexImage2D(GL_TEXTURE_2D, 0, format_, 0, 0, 0, format_, GL_UNSIGNED_BYTE, nullptr);
  }
}

// A large picture is halved on its way here until it changes or is wanted in full.
bool GpuTexture::DoesWithItsHalf() {
  const glm::ivec2 size = texture_.StoredSize();
  if (size_.x > 0 || size.x * size.y < kLargePixels) return false;
  if (!half_) {
    StreamHalf();
    texture_.changedRows_ = {0, 0};
  }
  return texture_.changedRows_[0] >= texture_.changedRows_[1];
}

void GpuTexture::StreamHalf() {
  const glm::ivec2 size = texture_.StoredSize();
  half_ = std::make_unique<Half>((size + 1) / 2);
  const auto pass = [this, size](const TakeStrip& take) {
    texture_.ReadStored({0, size.y}, Halving(size.x, take));
  };
  half_->texture.SetStream({half_->texture.Size(), pass});
  if (texture_.decode_) {
    half_->texture.decode_ = [decode = texture_.decode_, size](const TakeStrip& take) {
      return decode(Halving(size.x, take));
    };
  }
  half_->texture.compress = texture_.compress && Service<TextureCompression>().supported == true;
}

// Most pictures that are not show it in their first row.
bool GpuTexture::IsOpaque() {
  Fetch();
  if (arriving_) Service<DecodingCrew>().TakeUntil([this] { return !arriving_ || !opaque_; });
  return opaque_;
}

size_t GpuTexture::SpareBytes() const {
  return drawnInto_ ? 0 : Bytes(size_) + (half_ ? Bytes(half_->texture.Size()) : 0);
}

GLuint GpuTexture::Framebuffer() {
  if (texture_.StoredSize() != texture_.Size()) texture_.SetSource(texture_.Size(), nullptr);
  AwaitArrival();
  texture_.changedRows_ = {0, 0};
  TakeSpace(Fitting(texture_.Size()));
  drawnInto_ = true;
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

Strips GpuTexture::ReadBack() {
  Refresh();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, ReadFramebuffer());
  const auto readRow = [](std::span<Rgba> row, int y) {
    glReadPixels(0, y, row.size(), 1, GL_RGBA, GL_UNSIGNED_BYTE, row.data());
    DivideByAlpha(row);
  };
  return {size_, [=, size = size_](const TakeStrip& take) {
            PassStrips(size.x, {0, size.y}, readRow, take);
          }};
}

void GpuTexture::Refresh() {
  Fetch();
  AwaitArrival();
}

void GpuTexture::AwaitArrival() {
  if (arriving_) Service<DecodingCrew>().TakeUntil([this] { return !arriving_; });
}

void GpuTexture::Fetch() {
  constexpr int kPixelsWorthAThread = 256 * 256;
  glm::ivec2 rows = std::exchange(texture_.changedRows_, glm::ivec2(0));
  if (rows[0] >= rows[1] && size_.x > 0) return;
  AwaitArrival();
  glBindTexture(GL_TEXTURE_2D, name_);
  hasSmallerVersions_ = halfIsFresh_ = false;
  const glm::ivec2 size = Fitting(texture_.StoredSize());
  if (texture_.compress && size == texture_.StoredSize() &&
      Service<TextureCompression>().supported == true) {
    return SendCompressedIfOpaque();
  }
  if (TakeSpace(size)) rows = {0, size.y};
  if (rows[1] - rows[0] >= size.y) opaque_ = true;
  if (size != texture_.StoredSize()) {
    Pixels shrunk = Resized(texture_.Texture::Read(), size);  // a render texture's own would draw
    Send(shrunk.data, 0);
  } else if (texture_.decode_ && size.x * size.y >= kPixelsWorthAThread) {
    SendFromCrew();
  } else {
    texture_.ReadStored(rows, std::bind_front(&GpuTexture::Send, this));
  }
}

// Returns whether it is new space.
bool GpuTexture::TakeSpace(glm::ivec2 size) {
  if (!std::exchange(compressed_, false) && size_ == size) return false;
  size_ = size;
  Service<Intake>().Add(Bytes(size));
  if (Gpu::DrawsInSoftware()) heap::MakeRoomFor(Bytes(size));
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexImage2D(GL_TEXTURE_2D, 0, format_, size.x, size.y, 0, format_, GL_UNSIGNED_BYTE, nullptr);
  return true;
}

void GpuTexture::SendFromCrew() {
  const TakeStrip send = std::bind_front(&GpuTexture::Send, this);
  Service<DecodingCrew>().Start(texture_.decode_, send, [this, send](bool sound) {
    arriving_ = false;
    if (!sound) texture_.ReadStored({0, size_.y}, send);  // which says so, and clears it
  });
  arriving_ = true;
}

void GpuTexture::SendCompressedIfOpaque() {
  size_ = texture_.StoredSize();
  Pixels whole(size_);
  texture_.ReadStored({0, size_.y}, CopyInto(whole));
  opaque_ = compressed_ =
      std::ranges::all_of(whole.data, [](Rgba pixel) { return pixel.a == 255; });
  if (!compressed_) {
    glTexImage2D(GL_TEXTURE_2D, 0, format_, size_.x, size_.y, 0, format_, GL_UNSIGNED_BYTE,
                 nullptr);
    return Send(whole.data, 0);
  }
  const std::vector<uint8_t> blocks = EncodeDxt1(whole);
  glCompressedTexImage2D(GL_TEXTURE_2D, 0, GL_COMPRESSED_RGB_S3TC_DXT1_EXT, size_.x, size_.y, 0,
                         blocks.size(), blocks.data());
}

void GpuTexture::Send(std::span<Rgba> strip, int firstRow) {
  opaque_ &= MultiplyByAlpha(strip);
  if (format_ == GL_BGRA_EXT) SwapRedAndBlue(strip);
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, firstRow, size_.x, strip.size() / size_.x, format_,
                  GL_UNSIGNED_BYTE, strip.data());
}

}  // namespace engine

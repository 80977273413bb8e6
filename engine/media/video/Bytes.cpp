/*
 * Lets libav read through two functions, one for bytes at a position and one for the size. The
 * context holds a pointer to this object and calls back into it, while `position_` keeps the place
 * between reads.
 */
#include "engine/media/video/Bytes.h"

namespace engine {

Bytes::Bytes(ReadAt read, std::function<int64_t()> size)
    : read_(std::move(read)), size_(std::move(size)) {
  constexpr int kBufferSize = 32 << 10;
  auto* buffer = static_cast<uint8_t*>(Av().av_malloc(kBufferSize));
  context = Av().avio_alloc_context(buffer, kBufferSize, 0, this, Read, nullptr, Seek);
}

Bytes::~Bytes() {
  // Frees the context's present buffer, since libav may have replaced the one it was given.
  Av().av_free(context->buffer);
  Av().avio_context_free(&context);
}

int Bytes::Read(void* opaque, uint8_t* into, int size) {
  Bytes& self = *static_cast<Bytes*>(opaque);
  const int64_t count = self.read_(self.position_, {into, static_cast<size_t>(size)});
  if (count <= 0) return count == 0 ? AVERROR_EOF : AVERROR_EXIT;
  self.position_ += count;
  return static_cast<int>(count);
}

int64_t Bytes::Seek(void* opaque, int64_t offset, int whence) {
  Bytes& self = *static_cast<Bytes*>(opaque);
  // Libav asks for the size in the form of a seek, which must not move the position.
  if (whence == AVSEEK_SIZE) return self.size_();
  return whence == SEEK_SET && offset >= 0 ? self.position_ = offset : AVERROR(EINVAL);
}

}  // namespace engine

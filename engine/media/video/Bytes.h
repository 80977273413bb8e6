#pragma once

#include <functional>
#include <span>

#include "engine/media/video/Libav.h"

namespace engine {

// What is no file of its own, such as one on a web server, in the form in which libav reads it.
class Bytes {
 public:
  // How many bytes were read from that position on: 0 at the end, -1 when no more will come.
  using ReadAt = std::function<int64_t(int64_t position, std::span<uint8_t> into)>;

  Bytes(ReadAt read, std::function<int64_t()> size);
  Bytes(const Bytes&) = delete;
  ~Bytes();

  AVIOContext* context;

 private:
  static int Read(void* opaque, uint8_t* into, int size);
  static int64_t Seek(void* opaque, int64_t offset, int whence);

  ReadAt read_;
  std::function<int64_t()> size_;
  int64_t position_ = 0;
};

}  // namespace engine

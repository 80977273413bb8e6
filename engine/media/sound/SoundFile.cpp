/*
 * Reads a sound's bytes at any position, from memory or from an open file whose beginning is kept
 * in memory.
 */
#include "engine/media/sound/SoundFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>

namespace engine {
namespace {

constexpr int64_t kBeginning = 512;

}  // namespace

SoundFile::SoundFile(const std::filesystem::path& file)
    : descriptor_(open(file.c_str(), O_RDONLY | O_CLOEXEC)),
      size_(std::max<int64_t>(lseek(descriptor_, 0, SEEK_END), 0)) {
  // Filled apart from `bytes_`, which must still be empty here so that `ReadAt` turns to the file.
  std::string beginning(kBeginning, '\0');
  beginning.resize(ReadAt(0, beginning.data(), kBeginning));
  bytes_ = std::move(beginning);
}

SoundFile::~SoundFile() {
  if (descriptor_ >= 0) close(descriptor_);
}

int64_t SoundFile::ReadAt(int64_t position, void* to, int64_t count) const {
  if (position >= size_ || count <= 0) return 0;
  // With 512 bytes kept, 100 from position 400 on are copied, while 100 from 450 on come from the
  // file.
  if (descriptor_ < 0 || position + count <= std::ssize(bytes_)) {
    return bytes_.copy(static_cast<char*>(to), count, position);
  }
  return std::max<int64_t>(pread(descriptor_, to, count, position), 0);
}

}  // namespace engine

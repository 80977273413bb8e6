#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace engine {

// The bytes of a sound: in memory, or left in a file that nobody changes.
class SoundFile {
 public:
  explicit SoundFile(std::string bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) {}
  explicit SoundFile(const std::filesystem::path& file);  // empty if it can't be opened
  SoundFile(const SoundFile&) = delete;
  ~SoundFile();

  int64_t Size() const { return size_; }
  int64_t ReadAt(int64_t position, void* to, int64_t count) const;  // returns how many there were

 private:
  std::string bytes_;  // all, or the beginning of a file: a header is read in many little pieces
  int descriptor_ = -1;
  int64_t size_ = 0;
};

}  // namespace engine

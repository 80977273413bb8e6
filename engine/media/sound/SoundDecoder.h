#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SoundFile;

// Reads the samples of a sound file.
class SoundDecoder {
 public:
  // Null for what is no sound file, or one without a single frame.
  static std::unique_ptr<SoundDecoder> Open(std::shared_ptr<const SoundFile> file);
  virtual ~SoundDecoder() = default;

  // The samples of the next `count` frames, interleaved; fewer at the end.
  virtual std::vector<float> Read(int count) = 0;
  virtual void Seek(int64_t frame) = 0;

  int rate = 0;
  int channels = 0;
  int64_t frames = 0;
  std::string genre;  // if the file names one
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace engine {

// One stream of samples on its way to the sound device. Its owner keeps it fed; it falls silent
// when it runs dry or is destroyed.
class Voice {
 public:
  // How far ahead a voice wants to be fed: a frame may take that long without a gap in the sound.
  static constexpr double kLeadSeconds = 0.6;

  Voice(std::shared_ptr<const void> device, int rate, int channels);
  Voice(const Voice&) = delete;
  ~Voice();

  void Feed(std::span<const float> samples);  // interleaved
  double SecondsQueued();
  bool HasPlayed() const;  // something of what it was fed
  void SetVolume(float volume);
  void SetSpeed(float speed);

 private:
  void DropPlayed();

  std::shared_ptr<const void> device_;  // stays open for as long as a voice uses it
  int rate_;
  int channels_;
  unsigned source_ = 0;
  int64_t queuedFrames_ = 0;
};

}  // namespace engine

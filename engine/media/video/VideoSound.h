#pragma once

#include <filesystem>
#include <memory>
#include <vector>

struct SwrContext;

namespace engine {

class Track;

// The sound of a video file, in stereo at one rate.
class VideoSound {
 public:
  static constexpr int kRate = 48'000;
  static constexpr int kChannels = 2;

  explicit VideoSound(const std::filesystem::path& file);  // silent if the file has none
  explicit VideoSound(std::unique_ptr<Track> track);
  VideoSound(const VideoSound&) = delete;
  ~VideoSound();

  void Seek(double time);
  std::vector<float> Read();             // the next piece, interleaved; empty at the end
  double Time() const { return time_; }  // of what `Read` gives next

 private:
  std::unique_ptr<Track> track_;
  SwrContext* resampler_ = nullptr;
  double time_ = 0;
  bool aligned_ = false;
};

}  // namespace engine

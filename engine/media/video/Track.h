#pragma once

#include <filesystem>
#include <memory>

#include "engine/media/video/Libav.h"

namespace engine {

struct FrameDeleter {
  void operator()(AVFrame* frame) const { Av().av_frame_free(&frame); }
};
using Decoded = std::unique_ptr<AVFrame, FrameDeleter>;

// The pictures or the sound of a video file, decoded in order. Times are seconds from the file's
// first picture.
class Track {
 public:
  // Null when the file is no video or has no such track.
  static std::unique_ptr<Track> Open(const std::filesystem::path& file, AVMediaType kind);
  Track(const Track&) = delete;
  ~Track();

  const AVStream& Stream() const { return *stream_; }
  double Duration() const;
  double TimeOf(const AVFrame& frame) const;
  // Where decoding would start after a `Seek` to that time; 0 when the file does not tell.
  double KeyTimeBefore(double time) const;

  Decoded Next();          // null at the end; what is damaged is passed over
  void Seek(double time);  // to a point at or before it

 private:
  Track() = default;
  int64_t StampOf(double time) const;
  double TimeOf(int64_t stamp) const;
  bool StartDecoder();

  AVFormatContext* format_ = nullptr;
  AVStream* stream_ = nullptr;
  const AVCodec* codec_ = nullptr;
  AVCodecContext* decoder_ = nullptr;
  AVPacket* packet_ = nullptr;
  double origin_ = 0;
};

}  // namespace engine

#pragma once

#include <filesystem>
#include <memory>

#include "engine/media/video/Container.h"

namespace engine {

struct FrameDeleter {
  void operator()(AVFrame* frame) const { Av().av_frame_free(&frame); }
};
using Decoded = std::unique_ptr<AVFrame, FrameDeleter>;

// Where a track's packets come from: a file, or what has arrived of a stream. It never waits.
class PacketSource {
 public:
  virtual ~PacketSource() = default;

  virtual const AVPacket* Next() = 0;  // good until the next call; null when there is none
  virtual bool HasEnded() const = 0;   // after a null: none will come either
  virtual void Seek(double time) = 0;
  virtual std::optional<double> KeyTimeBefore(double time) const = 0;
};

// The pictures or the sound of a video, decoded in order.
class Track {
 public:
  // Null when the file is no video or has no such track.
  static std::unique_ptr<Track> Open(const std::filesystem::path& file, AVMediaType kind);
  // The sound of a file that needs no pictures. Its duration is exact.
  static std::unique_ptr<Track> OpenSound(std::unique_ptr<Bytes> bytes);
  Track(TrackInfo info, std::shared_ptr<PacketSource> packets)
      : info_(std::move(info)), packets_(std::move(packets)) {}
  Track(const Track&) = delete;
  ~Track();

  const TrackInfo& Info() const { return info_; }
  double TimeOf(const AVFrame& frame) const { return info_.TimeOf(frame.best_effort_timestamp); }
  // Where decoding would start after a `Seek` to that time; nothing when the file does not tell.
  std::optional<double> KeyTimeBefore(double time) const { return packets_->KeyTimeBefore(time); }

  // Null at the end, and while a stream has no more; what is damaged is passed over. Of the
  // pictures before the one that is seen at `wanted`, some may be left out.
  Decoded Next(double wanted = 0);
  void Seek(double time);  // to a point at or before it

 private:
  bool StartDecoder();
  void SkipIfOver(const AVPacket& picture, double wanted);

  TrackInfo info_;
  std::shared_ptr<PacketSource> packets_;
  AVCodecContext* decoder_ = nullptr;
  bool started_ = false;
  std::optional<double> latest_;  // of the pictures up to the wanted one
};

}  // namespace engine

#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "engine/draw/Orientation.h"
#include "engine/media/video/Bytes.h"

namespace engine {

struct PacketDeleter {
  void operator()(AVPacket* packet) const { Av().av_packet_free(&packet); }
};
using Packet = std::unique_ptr<AVPacket, PacketDeleter>;

// What a video says about one of its tracks. Times are seconds from its first picture.
struct TrackInfo {
  int index = 0;
  const AVCodec* codec = nullptr;
  std::shared_ptr<const AVCodecParameters> parameters;
  AVRational timeBase{1, 1};
  double origin = 0;
  double duration = 0;

  // Of pictures.
  double rate = 0;
  Orientation orientation;
  double pixelWidth = 1;  // in heights of a pixel
  double soundEnd = 0;

  double TimeOf(int64_t stamp) const { return stamp * av_q2d(timeBase) - origin; }
  int64_t StampOf(double time) const;
};

// A video's bytes, taken apart into the packets of its tracks. For one thread at a time.
class Container {
 public:
  static constexpr int64_t kMostPixels = 4096 * 2304;

  // Null for what has no pictures, or no track of that kind.
  static std::unique_ptr<Container> Open(const std::filesystem::path& file);
  static std::unique_ptr<Container> Open(std::unique_ptr<Bytes> bytes,
                                         AVMediaType kind = AVMEDIA_TYPE_VIDEO);
  Container(const Container&) = delete;
  ~Container();

  // Only the tracks that were chosen are read.
  std::optional<TrackInfo> Choose(AVMediaType kind);

  Packet Read();                                   // null at the end
  void Seek(const TrackInfo& track, double time);  // to a point at or before it, in most forms
  // For files that only guess their length: reads all of it, and goes back to the start.
  double MeasuredDuration(const TrackInfo& track);
  bool GuessesDuration() const;
  // Nothing when it does not tell.
  std::optional<double> KeyTimeBefore(const TrackInfo& track, double time) const;

 private:
  Container() = default;
  bool OpenAddress(const std::string& address, AVMediaType kind);
  double SoundEnd() const;  // 0 when it does not tell
  double DurationByItsEnd(const TrackInfo& pictures);

  std::unique_ptr<Bytes> bytes_;
  AVFormatContext* format_ = nullptr;
  double origin_ = 0;
};

}  // namespace engine

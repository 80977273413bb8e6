#include "engine/media/video/Container.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "engine/io/Files.h"

namespace engine {
namespace {

// A download decides its own form, and a playlist could name any other file or address.
constexpr char kForms[] = "mov,matroska,avi,flv,mpegts,ogg";

// A phone stores its pictures as its camera lay, and notes how it was held.
int QuarterTurnsOf(const AVStream& stream) {
  for (const AVPacketSideData& note : std::span(stream.side_data, stream.nb_side_data)) {
    if (note.type != AV_PKT_DATA_DISPLAYMATRIX || note.size < 9 * sizeof(int32_t)) continue;
    const auto* matrix = reinterpret_cast<const int32_t*>(note.data);
    return (std::lround(std::atan2(matrix[1], matrix[0]) / (std::numbers::pi / 2)) + 4) % 4;
  }
  return 0;
}

double PixelWidthOf(const AVStream& stream) {
  for (const AVRational shape :
       {stream.sample_aspect_ratio, stream.codecpar->sample_aspect_ratio}) {
    if (shape.num > 0 && shape.den > 0) return std::clamp(av_q2d(shape), 0.25, 4.0);
  }
  return 1;
}

}  // namespace

int64_t TrackInfo::StampOf(double time) const {
  return std::llround((time + origin) / av_q2d(timeBase));
}

std::unique_ptr<Container> Container::Open(const std::filesystem::path& file) {
  return FileExists(file) && Av().IsUsable() ? Open("file:" + file.string(), nullptr) : nullptr;
}

std::unique_ptr<Container> Container::Open(AVIOContext& bytes) { return Open("", &bytes); }

std::unique_ptr<Container> Container::Open(const std::string& address, AVIOContext* bytes) {
  const Libav& av = Av();
  std::unique_ptr<Container> container(new Container);
  AVFormatContext*& format = container->format_;
  format = av.avformat_alloc_context();
  format->pb = bytes;
  AVDictionary* options = nullptr;
  av.av_dict_set(&options, "format_whitelist", kForms, 0);
  av.av_dict_set(&options, "protocol_whitelist", bytes ? "none" : "file", 0);
  const int opened = av.avformat_open_input(&format, address.c_str(), nullptr, &options);
  av.av_dict_free(&options);
  if (opened < 0 || av.avformat_find_stream_info(format, nullptr) < 0) return nullptr;

  const int pictures = av.av_find_best_stream(format, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
  if (pictures < 0) return nullptr;
  const AVStream& first = *format->streams[pictures];
  if (int64_t{first.codecpar->width} * first.codecpar->height > kMostPixels) return nullptr;
  if (first.start_time != AV_NOPTS_VALUE) {
    container->origin_ = first.start_time * av_q2d(first.time_base);
  }
  for (unsigned i = 0; i < format->nb_streams; ++i) format->streams[i]->discard = AVDISCARD_ALL;
  return container;
}

Container::~Container() { Av().avformat_close_input(&format_); }

std::optional<TrackInfo> Container::Choose(AVMediaType kind) {
  TrackInfo track{.origin = origin_};
  track.index = Av().av_find_best_stream(format_, kind, -1, -1, &track.codec, 0);
  if (track.index < 0) return {};
  AVStream& stream = *format_->streams[track.index];
  stream.discard = AVDISCARD_DEFAULT;

  AVCodecParameters* copy = Av().avcodec_parameters_alloc();
  Av().avcodec_parameters_copy(copy, stream.codecpar);
  track.parameters.reset(copy, [](AVCodecParameters* it) { Av().avcodec_parameters_free(&it); });
  track.timeBase = stream.time_base;
  track.rate = av_q2d(stream.avg_frame_rate.num ? stream.avg_frame_rate : stream.r_frame_rate);
  track.duration = stream.duration > 0 ? stream.duration * av_q2d(stream.time_base)
                                       : std::max<double>(format_->duration, 0) / AV_TIME_BASE;
  track.quarterTurns = QuarterTurnsOf(stream);
  track.pixelWidth = PixelWidthOf(stream);
  track.soundEnd = SoundEnd();
  return track;
}

double Container::SoundEnd() const {
  const int index = Av().av_find_best_stream(format_, AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0);
  if (index < 0 || format_->streams[index]->duration <= 0) return 0;
  const AVStream& sound = *format_->streams[index];
  const double start = sound.start_time == AV_NOPTS_VALUE ? 0 : sound.start_time;
  return (start + sound.duration) * av_q2d(sound.time_base) - origin_;
}

Packet Container::Read() {
  Packet packet(Av().av_packet_alloc());
  return Av().av_read_frame(format_, packet.get()) < 0 ? nullptr : std::move(packet);
}

void Container::Seek(const TrackInfo& track, double time) {
  Av().av_seek_frame(format_, track.index, track.StampOf(time), AVSEEK_FLAG_BACKWARD);
}

double Container::KeyTimeBefore(const TrackInfo& track, double time) const {
  const AVIndexEntry* key = Av().avformat_index_get_entry_from_timestamp(
      format_->streams[track.index], track.StampOf(time), AVSEEK_FLAG_BACKWARD);
  return key ? track.TimeOf(key->timestamp) : 0;
}

}  // namespace engine

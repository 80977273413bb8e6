#include "engine/media/video/Track.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/io/Files.h"

namespace engine {
namespace {

constexpr int64_t kMostPixels = 4096 * 2304;

// A download decides its own form, and a playlist could name any other file or address.
constexpr char kForms[] = "mov,matroska,avi,flv,mpegts,ogg";

}  // namespace

std::unique_ptr<Track> Track::Open(const std::filesystem::path& file, AVMediaType kind) {
  if (!FileExists(file)) return nullptr;
  const Libav& av = Av();
  if (!av.IsInstalled()) {
    LogError("Videos can't be played: libav is not installed");
    return nullptr;
  }

  std::unique_ptr<Track> track(new Track);
  AVFormatContext*& format = track->format_;
  AVDictionary* options = nullptr;
  av.av_dict_set(&options, "format_whitelist", kForms, 0);
  av.av_dict_set(&options, "protocol_whitelist", "file", 0);
  const int opened =
      av.avformat_open_input(&format, ("file:" + file.string()).c_str(), nullptr, &options);
  av.av_dict_free(&options);
  if (opened < 0 || av.avformat_find_stream_info(format, nullptr) < 0) return nullptr;

  const int pictures = av.av_find_best_stream(format, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
  const int wanted = av.av_find_best_stream(format, kind, -1, -1, &track->codec_, 0);
  if (pictures < 0 || wanted < 0) return nullptr;
  const AVStream& first = *format->streams[pictures];
  if (int64_t{first.codecpar->width} * first.codecpar->height > kMostPixels) return nullptr;
  if (first.start_time != AV_NOPTS_VALUE) {
    track->origin_ = first.start_time * av_q2d(first.time_base);
  }
  track->stream_ = format->streams[wanted];
  for (unsigned i = 0; i < format->nb_streams; ++i) {
    if (format->streams[i] != track->stream_) format->streams[i]->discard = AVDISCARD_ALL;
  }
  return track;
}

Track::~Track() {
  Av().av_packet_free(&packet_);
  Av().avcodec_free_context(&decoder_);
  Av().avformat_close_input(&format_);
}

double Track::Duration() const {
  if (stream_->duration > 0) return stream_->duration * av_q2d(stream_->time_base);
  return format_->duration > 0 ? static_cast<double>(format_->duration) / AV_TIME_BASE : 0;
}

double Track::TimeOf(const AVFrame& frame) const { return TimeOf(frame.best_effort_timestamp); }

double Track::TimeOf(int64_t stamp) const { return stamp * av_q2d(stream_->time_base) - origin_; }

int64_t Track::StampOf(double time) const {
  return std::llround((time + origin_) / av_q2d(stream_->time_base));
}

double Track::KeyTimeBefore(double time) const {
  const AVIndexEntry* key =
      Av().avformat_index_get_entry_from_timestamp(stream_, StampOf(time), AVSEEK_FLAG_BACKWARD);
  return key ? TimeOf(key->timestamp) : 0;
}

// Not before the first frame is wanted: a video that nobody sees starts no threads.
bool Track::StartDecoder() {
  if (packet_) return decoder_;
  packet_ = Av().av_packet_alloc();
  decoder_ = Av().avcodec_alloc_context3(codec_);
  Av().avcodec_parameters_to_context(decoder_, stream_->codecpar);
  decoder_->pkt_timebase = stream_->time_base;
  decoder_->max_pixels = kMostPixels;
  decoder_->thread_count = 3;  // the next pictures are decoded while this one is drawn
  if (Av().avcodec_open2(decoder_, codec_, nullptr) < 0) Av().avcodec_free_context(&decoder_);
  return decoder_;
}

Decoded Track::Next() {
  if (!StartDecoder()) return nullptr;
  const Libav& av = Av();
  Decoded frame(av.av_frame_alloc());
  for (bool drained = false;;) {
    const int result = av.avcodec_receive_frame(decoder_, frame.get());
    if (result == 0) return frame;
    if (result == AVERROR_EOF || drained) return nullptr;

    drained = av.av_read_frame(format_, packet_) < 0;
    if (drained || packet_->stream_index == stream_->index) {
      av.avcodec_send_packet(decoder_, drained ? nullptr : packet_);
    }
    av.av_packet_unref(packet_);
  }
}

void Track::Seek(double time) {
  Av().av_seek_frame(format_, stream_->index, StampOf(time), AVSEEK_FLAG_BACKWARD);
  if (decoder_) Av().avcodec_flush_buffers(decoder_);
}

}  // namespace engine

/*
 * Turns the packets of one track into decoded frames. Next takes what the decoder has ready and
 * feeds it from the packet source only when it has nothing, so one call may use up many packets.
 * The source is either a container read here or whatever the caller hands in, and Seek has to move
 * source and decoder together.
 */
#include "engine/media/video/Track.h"

namespace engine {
namespace {

class FilePackets final : public PacketSource {
 public:
  FilePackets(std::unique_ptr<Container> file, TrackInfo track)
      : file_(std::move(file)), track_(std::move(track)) {}

  const AVPacket* Next() override {
    // Assigning frees the packet before it, so the pointer returned lasts until the next call.
    do {
      packet_ = file_->Read();
    } while (packet_ && packet_->stream_index != track_.index);
    return packet_.get();
  }
  bool HasEnded() const override { return true; }
  void Seek(double time) override { file_->Seek(track_, time); }
  std::optional<double> KeyTimeBefore(double time) const override {
    return file_->KeyTimeBefore(track_, time);
  }

 private:
  std::unique_ptr<Container> file_;
  TrackInfo track_;
  Packet packet_;
};

std::unique_ptr<Track> TrackOf(std::unique_ptr<Container> file, const TrackInfo& info) {
  return std::make_unique<Track>(info, std::make_shared<FilePackets>(std::move(file), info));
}

}  // namespace

std::unique_ptr<Track> Track::Open(const std::filesystem::path& file, AVMediaType kind) {
  std::unique_ptr<Container> container = Container::Open(file);
  const std::optional<TrackInfo> info = container ? container->Choose(kind) : std::nullopt;
  return info ? TrackOf(std::move(container), *info) : nullptr;
}

std::unique_ptr<Track> Track::OpenSound(std::unique_ptr<Bytes> bytes) {
  std::unique_ptr<Container> file = Container::Open(std::move(bytes), AVMEDIA_TYPE_AUDIO);
  std::optional<TrackInfo> info = file ? file->Choose(AVMEDIA_TYPE_AUDIO) : std::nullopt;
  if (!info) return nullptr;
  // Before the container is handed on, as measuring reads through it and goes back to the start.
  if (file->GuessesDuration()) info->duration = file->MeasuredDuration(*info);
  return TrackOf(std::move(file), *info);
}

Track::~Track() { Av().avcodec_free_context(&decoder_); }

// Not before the first frame is wanted: a video that nobody sees starts no threads.
bool Track::StartDecoder() {
  // A failure is final: freeing sets decoder_ to null, and later calls return that without another
  // try.
  if (std::exchange(started_, true)) return decoder_;
  decoder_ = Av().avcodec_alloc_context3(info_.codec);
  Av().avcodec_parameters_to_context(decoder_, info_.parameters.get());
  decoder_->pkt_timebase = info_.timeBase;
  decoder_->max_pixels = Container::kMostPixels;
  decoder_->thread_count = 2;  // the next pictures are decoded while this one is drawn
  if (Av().avcodec_open2(decoder_, info_.codec, nullptr) < 0) Av().avcodec_free_context(&decoder_);
  return decoder_;
}

// Half of most films' pictures are B-frames: no other needs them, and they are stored after one
// that is seen later. If even that one comes before the wanted picture, they are left out.
void Track::SkipIfOver(const AVPacket& picture, double wanted) {
  if (picture.pts == AV_NOPTS_VALUE) return;
  const double time = info_.TimeOf(picture.pts);
  // With 5 wanted, a picture at 4 sets latest_ to 4, and one at 3.9 that no other needs is then
  // left out. An empty latest_ compares as false, so nothing is skipped right after a seek.
  decoder_->skip_frame = time < latest_ ? AVDISCARD_NONREF : AVDISCARD_DEFAULT;
  if (time <= wanted) latest_ = std::max(latest_.value_or(time), time);
}

Decoded Track::Next(double wanted) {
  if (!StartDecoder()) return nullptr;
  const Libav& av = Av();
  Decoded frame(av.av_frame_alloc());
  for (bool drained = false;;) {
    const int result = av.avcodec_receive_frame(decoder_, frame.get());
    if (result == 0) return frame;
    if (result == AVERROR_EOF || drained) return nullptr;

    const AVPacket* packet = packets_->Next();
    drained = !packet;
    // A null packet would tell the decoder that the track is over; a stream that is merely short
    // of data must be able to go on.
    if (drained && !packets_->HasEnded()) return nullptr;
    if (packet) SkipIfOver(*packet, wanted);
    av.avcodec_send_packet(decoder_, packet);
  }
}

void Track::Seek(double time) {
  packets_->Seek(time);
  // Otherwise a jump back would skip pictures as older than the former position.
  latest_.reset();
  if (decoder_) Av().avcodec_flush_buffers(decoder_);
}

}  // namespace engine

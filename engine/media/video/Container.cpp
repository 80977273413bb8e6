/*
 * Opens a film or sound with libav, describes its tracks and hands out their packets. Opening
 * leaves all tracks switched off; `Choose` switches one on and gathers what a decoder needs to
 * know of it, and only then does `Read` have packets to give. Times are seconds from `origin_`,
 * the start of the track found on opening, so that pictures and sound share one zero. Reading,
 * seeking and measuring all move the same place in the file.
 */
#include "engine/media/video/Container.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <string_view>

#include "engine/io/Files.h"

namespace engine {
namespace {

// A download decides its own form, and a playlist could name any other file or address.
constexpr char kForms[] = "mov,matroska,avi,flv,mpegts,ogg,aac";

// Reads the turn from the matrix that a phone stores with its film. For x = (0, 65536) and y =
// (-65536, 0) the stored x axis runs along the shown y axis, so the film is sideways, and only the
// second flag is set.
Orientation OrientationOf(const AVStream& stream) {
  for (const AVPacketSideData& note : std::span(stream.side_data, stream.nb_side_data)) {
    if (note.type != AV_PKT_DATA_DISPLAYMATRIX || note.size < 9 * sizeof(int32_t)) continue;
    // Where the stored x axis goes, and the stored y axis.
    const auto* matrix = reinterpret_cast<const int32_t*>(note.data);
    const int32_t *x = matrix, *y = matrix + 3;
    // In 64 bits, as the lowest 32-bit number has no positive counterpart.
    const bool sideways = std::abs(int64_t{x[1]}) > std::abs(int64_t{x[0]});
    return {x[sideways] < 0, y[!sideways] < 0, sideways};
  }
  return {};
}

// A phone takes fewer pictures in the dark. The mean of its rates would fit none of them. A browser
// only notes when each picture came: its finest rate is that of its clock, a thousand a second.
double RateOf(const AVStream& stream) {
  constexpr double kHighestOfPhones = 60;
  constexpr double kUsualOfBrowsers = 30;
  const double mean = av_q2d(stream.avg_frame_rate), finest = av_q2d(stream.r_frame_rate);
  // Put this way, the test also catches the NaN of a rate of 0/0.
  if (!(mean > 0)) return finest > kHighestOfPhones ? kUsualOfBrowsers : finest;
  const double ratio = finest / mean;
  const bool changes = ratio > 1 && std::abs(ratio - std::round(ratio)) > 0.01;
  // A finest rate of 30 with a mean of 24.5 has the ratio 1.22, so the rate changes and 30 is
  // taken. With 60 and 30 the ratio is a whole 2, and the mean stays.
  return changes && finest <= kHighestOfPhones ? finest : mean;
}

// An MP4 file with a constant rate says in its header what else takes a first look into the film,
// with a decoder of its own.
bool TellsAll(const AVFormatContext& file) {
  const std::span streams(file.streams, file.nb_streams);
  return std::string_view(file.iformat->name).starts_with("mov") && !streams.empty() &&
         std::ranges::all_of(streams, [](const AVStream* stream) {
           const AVCodecParameters& track = *stream->codecpar;
           return track.codec_type != AVMEDIA_TYPE_VIDEO ||
                  (track.width > 0 && stream->avg_frame_rate.num > 0 &&
                   stream->r_frame_rate.num > 0);
         });
}

// How wide a pixel is for its height: the stream's own word comes before the codec's, and 1 stands
// in when neither gives one.
double PixelWidthOf(const AVStream& stream) {
  for (const AVRational shape :
       {stream.sample_aspect_ratio, stream.codecpar->sample_aspect_ratio}) {
    if (shape.num > 0 && shape.den > 0) return std::clamp(av_q2d(shape), 0.25, 4.0);
  }
  return 1;
}

}  // namespace

int64_t TrackInfo::StampOf(double time) const {
  // With an origin of 0.5 and a time base of 1/1000, second 2 has the stamp 2500.
  return std::llround((time + origin) / av_q2d(timeBase));
}

std::unique_ptr<Container> Container::Open(const std::filesystem::path& file) {
  if (!FileExists(file) || !Av().IsUsable()) return nullptr;
  std::unique_ptr<Container> container(new Container);
  // The prefix keeps a file name with a colon in it from being read as a protocol.
  return container->OpenAddress("file:" + file.string(), AVMEDIA_TYPE_VIDEO) ? std::move(container)
                                                                             : nullptr;
}

std::unique_ptr<Container> Container::Open(std::unique_ptr<Bytes> bytes, AVMediaType kind) {
  std::unique_ptr<Container> container(new Container);
  container->bytes_ = std::move(bytes);
  return container->OpenAddress("", kind) ? std::move(container) : nullptr;
}

bool Container::OpenAddress(const std::string& address, AVMediaType kind) {
  const Libav& av = Av();
  format_ = av.avformat_alloc_context();
  // Must be set before opening, or libav would look for a file at the empty address.
  format_->pb = bytes_ ? bytes_->context : nullptr;
  AVDictionary* options = nullptr;
  av.av_dict_set(&options, "format_whitelist", kForms, 0);
  av.av_dict_set(&options, "protocol_whitelist", bytes_ ? "none" : "file", 0);
  const int opened = av.avformat_open_input(&format_, address.c_str(), nullptr, &options);
  av.av_dict_free(&options);
  // A failed opening has already freed the context and set `format_` to null, which the destructor
  // can take.
  if (opened < 0) return false;
  const bool isKnown = kind == AVMEDIA_TYPE_VIDEO && TellsAll(*format_);
  if (!isKnown && av.avformat_find_stream_info(format_, nullptr) < 0) return false;

  const int track = av.av_find_best_stream(format_, kind, -1, -1, nullptr, 0);
  if (track < 0) return false;
  const AVStream& first = *format_->streams[track];
  // Multiplied in 64 bits, so that a huge size claimed by a header can't overflow and slip
  // through.
  if (int64_t{first.codecpar->width} * first.codecpar->height > kMostPixels) return false;
  if (first.start_time != AV_NOPTS_VALUE) origin_ = first.start_time * av_q2d(first.time_base);
  for (unsigned i = 0; i < format_->nb_streams; ++i) format_->streams[i]->discard = AVDISCARD_ALL;
  return true;
}

// Closes the format before the member `bytes_` goes, whose context it reads through.
Container::~Container() { Av().avformat_close_input(&format_); }

std::optional<TrackInfo> Container::Choose(AVMediaType kind) {
  TrackInfo track{.origin = origin_};
  track.index = Av().av_find_best_stream(format_, kind, -1, -1, &track.codec, 0);
  if (track.index < 0) return {};
  AVStream& stream = *format_->streams[track.index];
  stream.discard = AVDISCARD_DEFAULT;

  AVCodecParameters* copy = Av().avcodec_parameters_alloc();
  // A copy with an owner of its own, so that the description can outlive the container.
  Av().avcodec_parameters_copy(copy, stream.codecpar);
  track.parameters.reset(copy, [](AVCodecParameters* it) { Av().avcodec_parameters_free(&it); });
  track.timeBase = stream.time_base;
  track.rate = RateOf(stream);
  // A stream counts its length in its own time base, the whole file in microseconds. An unknown
  // length of the file is negative and becomes 0.
  track.duration = stream.duration > 0 ? stream.duration * av_q2d(stream.time_base)
                                       : std::max<double>(format_->duration, 0) / AV_TIME_BASE;
  track.orientation = OrientationOf(stream);
  track.pixelWidth = PixelWidthOf(stream);
  track.soundEnd = SoundEnd();
  if (kind == AVMEDIA_TYPE_VIDEO && track.duration <= 0) {
    track.duration = DurationByItsEnd(track);
  }
  return track;
}

double Container::SoundEnd() const {
  const int index = Av().av_find_best_stream(format_, AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0);
  if (index < 0 || format_->streams[index]->duration <= 0) return 0;
  const AVStream& sound = *format_->streams[index];
  const double start = sound.start_time == AV_NOPTS_VALUE ? 0 : sound.start_time;
  // A sound of 480000 ticks of 1/48000 that starts at 0 ends at 9.5 if the origin is 0.5.
  return (start + sound.duration) * av_q2d(sound.time_base) - origin_;
}

// For films that don't say how long they are, as browsers record them: their last packets tell.
// These are read as if they followed the head; more of them each time, until one is whole.
double Container::DurationByItsEnd(const TrackInfo& pictures) {
  const Libav& av = Av();
  AVIOContext* const bytes = format_->pb;
  const int64_t place = av.avio_seek(bytes, 0, SEEK_CUR), size = av.avio_size(bytes);
  const AVIndexEntry* first = av.avformat_index_get_entry_from_timestamp(
      format_->streams[pictures.index], pictures.StampOf(0), AVSEEK_FLAG_BACKWARD);
  const int64_t head = first ? first->pos : 0;

  double end = 0;
  // An unknown size is negative, so the loop doesn't run and the duration stays 0.
  int64_t leftOut = size;
  for (int64_t tail = 256 << 10; end <= 0 && leftOut > 0; tail *= 2) {
    // For 10,000,000 bytes with a head of 4,000, the first round leaves out 9,733,856, so position
    // 5,000 of the shortened file is 9,738,856 of the real one. At 0 the whole film has been
    // tried, and the loop ends.
    leftOut = std::max<int64_t>(size - head - tail, 0);
    const auto read = [&](int64_t from, std::span<uint8_t> into) {
      // A read that begins in the head stops at its end, since the next byte lies elsewhere.
      const int64_t most = from < head ? head - from : std::ssize(into);
      av.avio_seek(bytes, from < head ? from : from + leftOut, SEEK_SET);
      return std::max(
          av.avio_read(bytes, into.data(), static_cast<int>(std::min(std::ssize(into), most))), 0);
    };
    const std::unique_ptr<Container> rest =
        Open(std::make_unique<Bytes>(read, [&] { return size - leftOut; }));
    // The tail was too short to make sense of; the next round doubles it.
    if (!rest) continue;
    const std::span streams(rest->format_->streams, rest->format_->nb_streams);
    // Opening switched the tracks off. Here all of them count, so the end is that of the longest.
    for (AVStream* stream : streams) stream->discard = AVDISCARD_DEFAULT;
    while (const Packet packet = rest->Read()) {
      if (packet->pts == AV_NOPTS_VALUE) continue;
      const double perSecond = av_q2d(streams[packet->stream_index]->time_base);
      // Takes this container's origin, as the shortened one may have found another start.
      end = std::max(end, (packet->pts + packet->duration) * perSecond - origin_);
    }
  }
  // The packets that follow are read through the same bytes and must go on from where they were.
  av.avio_seek(bytes, place, SEEK_SET);
  return end;
}

Packet Container::Read() {
  Packet packet(Av().av_packet_alloc());
  // The end and a read error both give null.
  return Av().av_read_frame(format_, packet.get()) < 0 ? nullptr : std::move(packet);
}

void Container::Seek(const TrackInfo& track, double time) {
  // Lands on a key picture at or before the time, so the pictures up to the wanted one must still
  // be decoded.
  Av().av_seek_frame(format_, track.index, track.StampOf(time), AVSEEK_FLAG_BACKWARD);
}

bool Container::GuessesDuration() const {
  return format_->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE;
}

// Reads on to the end from the present place, so it takes as long as the rest of the file is big.
// Packets needn't come in the order of their times, hence the maximum.
double Container::MeasuredDuration(const TrackInfo& track) {
  double end = 0;
  while (const Packet packet = Read()) {
    if (packet->stream_index != track.index || packet->pts == AV_NOPTS_VALUE) continue;
    end = std::max(end, track.TimeOf(packet->pts + packet->duration));
  }
  // Goes back to the start, not to where the reading began.
  Seek(track, 0);
  return end;
}

std::optional<double> Container::KeyTimeBefore(const TrackInfo& track, double time) const {
  constexpr double kLongestGap = 10;  // seconds, between the key pictures of most films
  const auto before = [&](int flags) {
    return Av().avformat_index_get_entry_from_timestamp(
        format_->streams[track.index], track.StampOf(time), AVSEEK_FLAG_BACKWARD | flags);
  };
  // Until one has sought in it, a Matroska file has named no more than was read.
  const AVIndexEntry *last = before(AVSEEK_FLAG_ANY), *key = before(0);
  // For second 100, a last known entry at 85 is more than 10 seconds short, so the index doesn't
  // reach that far and nothing is returned. With the last at 99 and a key picture at 96, the
  // answer is 96.
  if (!key || track.TimeOf(last->timestamp) < time - kLongestGap) return {};
  return track.TimeOf(key->timestamp);
}

}  // namespace engine

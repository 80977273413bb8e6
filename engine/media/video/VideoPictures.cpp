#include "engine/media/video/VideoPictures.h"

#include <chrono>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/draw/Texture.h"
#include "engine/media/video/Track.h"

namespace engine {
namespace {

using Timer = std::chrono::steady_clock;

// Whoever waits for a video believes its length, and a header can claim years.
constexpr double kLongestSeconds = 6 * 3600;
constexpr double kHighestRate = 240;
constexpr Rgba kNoPicture{0, 0, 0, 255};
constexpr double kSoundPadding = 0.1;  // seconds: sound comes in whole blocks
constexpr double kFar = 10;            // seconds: a seek pays, though nobody knows the key pictures
constexpr double kShareOfAFrame = 0.6;
constexpr double kLongestShare = 0.06;  // seconds

// A film in high dynamic range has a purer red, green and blue than a screen, so the same colour is
// stored paler. These are the scaler's coefficients that turn it back but for a little; a film that
// doesn't name its own gets stronger colours.
constexpr int kPurerPrimaries[4] = {145300, 138800, 13700, 62300};
constexpr double kStronger = 1.2;

// A file that does not say has the colours that are usual for its size.
int ColorSpaceOf(const AVFrame& frame) {
  if (frame.colorspace != AVCOL_SPC_UNSPECIFIED) return frame.colorspace;
  const auto [shorter, longer] = std::minmax(frame.width, frame.height);
  return shorter >= 720 || longer >= 1280 ? SWS_CS_ITU709 : SWS_CS_ITU601;
}

// The light of a film in high dynamic range (HLG), as many phones take it, in the values of a usual
// one. White has only three quarters of its signal: the rest is for what shines.
std::array<uint8_t, 256> MakeUsualLight() {
  constexpr double kWhite = 0.75, kShining = 0.75;  // of the signal; of white's light
  const auto light = [](double signal) {
    const double scene = signal <= 0.5
                             ? signal * signal / 3
                             : (std::exp((signal - 0.55991073) / 0.17883277) + 0.28466892) / 12;
    return std::pow(scene, 1.2);
  };
  std::array<uint8_t, 256> usual;
  for (int i = 0; i < 256; ++i) {
    double share = light(i / 255.0) / light(kWhite);
    const double beyond = (share - kShining) / (1 - kShining);
    if (beyond > 0) share = kShining + (1 - kShining) * (1 - std::exp(-beyond));
    usual[i] = RoundToInt(255 * std::pow(share, 1 / 2.4));
  }
  return usual;
}

void GiveUsualLight(std::span<Rgba> pixels) {
  static const std::array<uint8_t, 256> usual = MakeUsualLight();
  for (Rgba& pixel : pixels) {
    pixel = {usual[pixel.r], usual[pixel.g], usual[pixel.b], pixel.a};
  }
}

}  // namespace

struct VideoPictures::Decoder {
  std::unique_ptr<Track> track;
  Decoded shown;
  Decoded next;  // read ahead: only its time tells how long `shown` lasts
  SwsContext* scaler = nullptr;
  std::vector<Rgba> scaled;
  std::optional<double> goal;  // pictures that lie before it may have been left out
  int64_t shownIn = -1;        // that frame of the stage
  int64_t askedIn = -1;
  Timer::time_point busyUntil;

  ~Decoder() { Av().sws_freeContext(scaler); }

  // False if it isn't there by then; whoever asks again for the same moment goes on.
  bool GoTo(double time, Timer::time_point until = Timer::time_point::max()) {
    if (!next) next = track->Next();
    // Once on each way. A file names a key picture by when it is decoded, a little before it is
    // seen, so one that lies beyond would be sought again and again.
    if (goal != time && IsFar(time)) Seek(time);
    goal = time;
    while (next && (!shown || track->TimeOf(*next) <= time)) {
      if (Timer::now() > until) return false;
      shown = std::exchange(next, track->Next(time));
    }
    return true;
  }

  bool IsFar(double time) const {
    const double now = shown ? track->TimeOf(*shown) : 0;
    if (time < now || time < goal.value_or(0)) return true;
    if (next && time < track->TimeOf(*next)) return false;
    const std::optional<double> key = track->KeyTimeBefore(time);
    return key ? *key > now + 0.5 : next && time > track->TimeOf(*next) + kFar;
  }

  // Not every form of file lands where it is asked to: then it is asked for an earlier point.
  void Seek(double time) {
    for (double margin = 0;; margin = 2 * margin + 0.5) {
      track->Seek(time - margin);
      next = track->Next();
      if (next && (track->TimeOf(*next) <= time || margin > time)) break;
      if (margin > time) return;
    }
    shown.reset();
  }

  void PassUpright(glm::ivec2 size, const TakeStrip& take) {
    const Orientation held = track->Info().orientation;
    if (held.IsUpright()) return Convert(size, take);
    Pixels upright(size);
    Convert(held.Turned(size), CopyUpright(held, upright));
    take(upright.data, 0);
  }

  void Convert(glm::ivec2 size, const TakeStrip& take) {
    const Libav& av = Av();
    scaler = av.sws_getCachedContext(scaler, shown->width, shown->height,
                                     static_cast<AVPixelFormat>(shown->format), size.x, size.y,
                                     AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!scaler) return PassPlain(size, kNoPicture, take);
    const bool isHlg = shown->color_trc == AVCOL_TRC_ARIB_STD_B67;
    const bool isPurer = isHlg && shown->colorspace == AVCOL_SPC_BT2020_NCL;
    const int* colors = isPurer ? kPurerPrimaries : av.sws_getCoefficients(ColorSpaceOf(*shown));
    constexpr int kAsStored = 1 << 16;
    av.sws_setColorspaceDetails(scaler, colors, shown->color_range == AVCOL_RANGE_JPEG, colors, 1,
                                0, kAsStored,
                                isHlg && !isPurer ? kAsStored * kStronger : kAsStored);

    // The scaler writes whole blocks of pixels, also past the end of a row.
    const size_t rowLength = FFALIGN(size.x, 32);
    scaled.resize(rowLength * (size.y + 1));
    uint8_t* const planes[4] = {reinterpret_cast<uint8_t*>(scaled.data())};
    const int strides[4] = {static_cast<int>(rowLength * sizeof(Rgba))};
    av.sws_scale(scaler, shown->data, shown->linesize, 0, shown->height, planes, strides);

    const auto copy = [&](std::span<Rgba> row, int y) {
      std::copy_n(&scaled[y * rowLength], row.size(), row.begin());
      if (isHlg) GiveUsualLight(row);
    };
    PassStrips(size.x, {0, size.y}, copy, take);
  }
};

VideoPictures::VideoPictures() = default;
VideoPictures::~VideoPictures() = default;

std::shared_ptr<VideoPictures> VideoPictures::Open(const std::filesystem::path& file) {
  return Open(Track::Open(file, AVMEDIA_TYPE_VIDEO), file.string());
}

std::shared_ptr<VideoPictures> VideoPictures::Open(std::unique_ptr<Track> track, std::string name) {
  if (!track) return nullptr;
  const TrackInfo& info = track->Info();
  if (!(info.rate > 0 && info.rate <= kHighestRate) || info.duration > kLongestSeconds) return {};

  std::shared_ptr<VideoPictures> video(new VideoPictures);
  video->size = info.orientation.Turned(
      {RoundToInt(info.parameters->width * info.pixelWidth), info.parameters->height});
  video->rate = info.rate;
  video->frameCount = video->pictureCount_ = RoundToInt(info.duration * info.rate);
  if (info.soundEnd > info.duration + kSoundPadding && info.soundEnd <= kLongestSeconds) {
    video->frameCount = RoundToInt(info.soundEnd * info.rate);
  }
  video->name_ = std::move(name);
  video->decoder_ = std::make_unique<Decoder>();
  video->decoder_->track = std::move(track);
  return video->pictureCount_ > 0 && video->size.x > 0 && video->size.y > 0 ? video : nullptr;
}

int VideoPictures::FrameAt(double time) const {
  constexpr double kHair = 1e-3;  // of a frame: times are sums and quotients
  return static_cast<int>(std::clamp(time * rate + kHair, 0.0, frameCount - 1.0));
}

double VideoPictures::MiddleOf(int frame) const {
  return (std::min(frame, pictureCount_ - 1) + 0.5) / rate;
}

bool VideoPictures::HasArrived(int frame) {
  // The first picture takes no time, and nobody may want to see it yet.
  if (!Now().paced || frame == 0) return true;
  const double time = MiddleOf(frame);
  // The picture before the jump is still to be drawn: once on its way, the decoder had to go back.
  if (decoder_->shownIn == Now().frame && decoder_->goal != time) return false;
  if (std::exchange(decoder_->askedIn, Now().frame) != Now().frame) {
    // Where every frame is slow, a fixed time in each would keep the film waiting the longer.
    const double share = std::min(kShareOfAFrame * Now().realDelta, kLongestShare);
    decoder_->busyUntil = Timer::now() + std::chrono::microseconds(std::llround(share * 1e6));
  }
  return decoder_->GoTo(time, decoder_->busyUntil);
}

void VideoPictures::Show(int frame, Texture& texture) {
  decoder_->shownIn = Now().frame;
  const glm::ivec2 size = texture.Size();
  texture.SetStream({size, std::bind_front(&VideoPictures::Pass, shared_from_this(), frame, size)});
}

void VideoPictures::Pass(int frame, glm::ivec2 toSize, const TakeStrip& take) {
  const double time = MiddleOf(frame);
  decoder_->GoTo(time);
  const bool endsEarly =
      !decoder_->shown || (!decoder_->next && decoder_->track->TimeOf(*decoder_->shown) < time - 1);
  if (endsEarly && !std::exchange(toldOfDamage_, true)) {
    LogWarning("The video " + name_ + " is damaged");
  }
  decoder_->shown ? decoder_->PassUpright(toSize, take) : PassPlain(toSize, kNoPicture, take);
}

}  // namespace engine

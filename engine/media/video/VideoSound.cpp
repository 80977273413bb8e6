#include "engine/media/video/VideoSound.h"

#include <algorithm>
#include <cmath>

#include "engine/media/video/Track.h"

namespace engine {
namespace {

constexpr double kRunUp = 0.1;  // seconds: a decoder's first samples after a seek are not right
constexpr double kShortestGap = 0.1;  // a file's times are rounded, and may tremble
constexpr double kLongestGap = 30;

// The resampler takes its settings from the first frame. Null when a later one differs.
Decoded Resample(SwrContext*& resampler, AVFrame& from) {
  AVChannelLayout stereo{.order = AV_CHANNEL_ORDER_NATIVE,
                         .nb_channels = VideoSound::kChannels,
                         .u = {.mask = AV_CH_LAYOUT_STEREO}};
  // It fills in what a film doesn't say, and would then find that the next frame differs.
  if (from.ch_layout.order == AV_CHANNEL_ORDER_UNSPEC) {
    Av().av_channel_layout_default(&from.ch_layout, from.ch_layout.nb_channels);
  }
  if (!resampler) resampler = Av().swr_alloc();
  Decoded to(Av().av_frame_alloc());
  to->ch_layout = stereo;
  to->format = AV_SAMPLE_FMT_FLT;
  to->sample_rate = VideoSound::kRate;
  if (Av().swr_convert_frame(resampler, to.get(), &from) >= 0) return to;
  Av().swr_free(&resampler);
  return nullptr;
}

}  // namespace

VideoSound::VideoSound(const std::filesystem::path& file)
    : VideoSound(Track::Open(file, AVMEDIA_TYPE_AUDIO)) {}

VideoSound::VideoSound(std::unique_ptr<Track> track) : track_(std::move(track)) {}

VideoSound::~VideoSound() {
  if (resampler_) Av().swr_free(&resampler_);
}

void VideoSound::Seek(double time) {
  time_ = time;
  aligned_ = false;
  if (!track_) return;
  track_->Seek(std::max(time - kRunUp, 0.0));
  Av().swr_free(&resampler_);
}

std::vector<float> VideoSound::Read() {
  while (const Decoded frame = track_ ? track_->Next() : nullptr) {
    const Decoded piece = Resample(resampler_, *frame);
    if (!piece) continue;
    const auto* first = reinterpret_cast<const float*>(piece->data[0]);
    std::vector<float> samples(first, first + piece->nb_samples * kChannels);

    // The first piece is cut, or filled up with silence, so that it begins at the time asked for;
    // and so is one that doesn't follow the piece before, as where films were joined.
    const double late = std::clamp(track_->TimeOf(*frame) - time_, -kLongestGap, kLongestGap);
    aligned_ &= std::abs(late) < kShortestGap || frame->best_effort_timestamp == AV_NOPTS_VALUE;
    if (!aligned_) {
      const ptrdiff_t shift = std::lround(late * kRate) * kChannels;
      samples.insert(samples.begin(), std::max<ptrdiff_t>(shift, 0), 0.0f);
      samples.erase(samples.begin(),
                    samples.begin() + std::clamp<ptrdiff_t>(-shift, 0, std::ssize(samples)));
    }
    if (samples.empty()) continue;
    aligned_ = true;
    time_ += static_cast<double>(samples.size()) / kChannels / kRate;
    return samples;
  }
  return {};
}

}  // namespace engine

#include "engine/media/AudioSource.h"

#include <complex>
#include <numbers>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/media/Mixer.h"
#include "engine/media/sound/SoundDecoder.h"
#include "engine/media/sound/Voice.h"

namespace engine {
namespace {

// The clock is a sum of frames: thirty of them may fall short of a second by a hair.
constexpr double kHair = 1e-6;

}  // namespace

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::Describe(Fields& fields) {
  fields("clip", clip)("volume", volume)("loop", loop)("playOnEnable", playOnEnable);
  fields.Operation("Play", [this] { Play(); }).Operation("Stop", [this] { Stop(); });
}

float AudioSource::Play() {
  if (!paused_ || clip != sounding_) return Play(clip);
  startedAt_ += Now().realTime - pausedAt_;
  paused_ = false;
  StartVoice();
  return clip->Length();
}

float AudioSource::Play(std::shared_ptr<AudioClip> next) {
  Stop();
  end_ = {};
  clip = std::move(next);
  if (!clip) return 0;
  if (IsLive()) {
    sounding_ = clip;
    startedAt_ = Now().realTime;
    end_ = Completion::Pending();
    StartVoice();
  }
  return clip->Length();
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  paused_ = true;
  pausedAt_ = Now().realTime;
  voice_.reset();
}

void AudioSource::Stop() {
  sounding_.reset();
  paused_ = false;
  voice_.reset();
  decoder_.reset();
  end_.Cancel();
}

double AudioSource::Elapsed() const { return (paused_ ? pausedAt_ : Now().realTime) - startedAt_; }

double AudioSource::Time() const {
  if (!sounding_) return 0;
  const double length = sounding_->ExactLength();
  return loop ? std::fmod(Elapsed(), length) : std::min(Elapsed(), length);
}

void AudioSource::Spectrum(std::span<float> bins) const {
  std::ranges::fill(bins, 0.0f);
  if (!IsPlaying() || Service<Mixer>().Mutes(this)) return;
  const int window = 2 * std::ssize(bins);
  const std::unique_ptr<SoundDecoder> decoder = sounding_->Decoder();
  decoder->Seek(std::llround(Time() * decoder->rate));
  const std::vector<float> samples = decoder->Read(window);
  for (size_t bin = 0; bin < bins.size(); ++bin) {
    const std::complex<double> step = std::polar(1.0, -2 * std::numbers::pi * bin / window);
    std::complex<double> sum = 0, turn = 1;
    for (size_t i = 0; i < samples.size(); i += decoder->channels, turn *= step) {
      sum += turn * double{samples[i]};
    }
    bins[bin] = static_cast<float>(std::abs(sum) * 2 / window * volume);
  }
}

void AudioSource::OnEnable() {
  if (playOnEnable) Play();
}

void AudioSource::OnAnimate() {
  if (!IsPlaying()) return;
  if (loop) startedAt_ = Now().realTime - Time();
  if (loop || Elapsed() < sounding_->ExactLength() - kHair) return FeedVoice();

  // The voice stays: the device is a little behind the clock and still has the last of it to play.
  sounding_.reset();
  decoder_.reset();
  Completion(end_).Complete();
}

void AudioSource::StartVoice() {
  voice_ = Service<Mixer>().NewVoice(sounding_->Rate(), sounding_->Channels());
  if (voice_ && !decoder_) decoder_ = sounding_->Decoder();
}

// The first feed comes after the frame's routines, so a volume set right after `Play` holds from
// the first sample.
void AudioSource::FeedVoice() {
  if (!voice_) return;
  const bool muted = Service<Mixer>().Mutes(this);
  // Nobody wants to hear the second half of a word, but music comes back.
  if (muted && !loop) return voice_.reset();
  voice_->SetVolume(muted ? 0 : volume);
  if (voice_->SecondsQueued() <= 0) {
    // A long frame let it run dry, which the clock counts only in the next one: it joins in there.
    if (voice_->HasPlayed()) return StartVoice();
    const bool fresh = Time() <= Now().realDelta + kHair;
    decoder_->Seek(fresh ? 0 : std::llround(Time() * decoder_->rate));
  }
  const int piece = decoder_->rate / 10 + 1;
  for (int fed = 0; fed < 10 && voice_->SecondsQueued() < Voice::kLeadSeconds; ++fed) {
    const std::vector<float> samples = decoder_->Read(piece);
    if (!samples.empty()) {
      voice_->Feed(samples);
    } else if (loop) {
      decoder_->Seek(0);
    } else {
      break;
    }
  }
}

}  // namespace engine

#pragma once

#include <memory>
#include <span>

#include "engine/core/Completion.h"
#include "engine/core/Component.h"
#include "engine/media/AudioClip.h"

namespace engine {

class Voice;

// Plays one clip at a time. Sound takes real time: it goes on while the lesson is paused, unless it
// is paused itself. Hiding the object stops it.
class AudioSource final : public Component {
 public:
  AudioSource();
  ~AudioSource() override;
  void Describe(Fields& fields) override;

  std::shared_ptr<AudioClip> clip;  // what the next `Play` starts
  float volume = 1;                 // 0..1; may change while it plays
  bool loop = false;
  bool playOnEnable = false;

  // Goes on where the clip was paused, or else starts it. Returns its length, 0 without a clip.
  float Play();
  // Replaces whatever plays.
  float Play(std::shared_ptr<AudioClip> next);
  void Pause();
  void Stop();

  bool IsPlaying() const { return sounding_ && !paused_; }
  bool IsPaused() const { return paused_; }
  double Time() const;  // the position in the clip, in seconds
  // The end of the sound that was last started.
  Completion End() const { return end_; }

  // How strong each of `bins.size()` frequencies up to half the clip's rate is at this moment, on
  // the first channel. A sine at full scale and volume reads 1.
  void Spectrum(std::span<float> bins) const;

 private:
  void OnEnable() override;
  void OnAnimate() override;
  void OnDisable() override { Stop(); }
  double Elapsed() const;
  void StartVoice();
  void FeedVoice();

  std::shared_ptr<AudioClip> sounding_;  // playing or paused
  bool paused_ = false;
  double startedAt_ = 0;  // the real time at which the clip would have begun without any pause
  double pausedAt_ = 0;
  Completion end_;
  std::unique_ptr<SoundDecoder> decoder_;
  std::unique_ptr<Voice> voice_;
};

}  // namespace engine

#pragma once

#include <string>

#include "engine/media/AudioSource.h"
#include "nimbra/Engine.h"

namespace nimbra {

// One play of a sound effect, or a line of the mascot's. Its channel serves other sounds
// afterwards, so once it is over this does nothing; nor does an empty one.
//
// A line with words may have to wait for the teacher, or be cut short by her. Awaiting it waits for
// its real end, and for its length when effects are switched off.
class SoundHandle {
 public:
  static SoundHandle Play(const std::string& name, float volume = 1, bool loop = false);
  static SoundHandle Say(const std::string& name, float volume = 1);  // by the mascot's own voice

  float seconds = 0;  // also when effects are switched off; 0 when it is missing

  bool Playing() const { return channel_ && !end_.Ended(); }
  bool Sounding() const { return Playing() && channel_->IsPlaying(); }  // and isn't held or paused
  bool HasBegun() const { return !Playing() || Sounding(); }            // or was dropped
  bool WasHeard() const { return end_.Completed(); }                    // to its end
  void SetVolume(float volume) const;
  void FadeOut(float fadeSeconds) const;  // and stop
  void Stop() const;
  Wait operator co_await() const;

 private:
  Ref<AudioSource> channel_;
  Completion end_;
};

}  // namespace nimbra

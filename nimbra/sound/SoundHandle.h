#pragma once

#include <string>

#include "engine/media/AudioSource.h"
#include "nimbra/Engine.h"

namespace nimbra {

// One play of a sound effect. Its channel serves other sounds afterwards, so once it is over this
// does nothing; nor does an empty one. Awaiting it waits for its length, in the lesson's time.
class SoundHandle {
 public:
  static SoundHandle Play(const std::string& name, float volume = 1, bool loop = false);

  float seconds = 0;  // also when effects are switched off; 0 when it is missing

  bool Playing() const { return channel_ && !end_.Ended(); }
  void SetVolume(float volume) const;
  void FadeOut(float fadeSeconds) const;  // and stop
  void Stop() const;
  Wait operator co_await() const { return Seconds(seconds); }

 private:
  Ref<AudioSource> channel_;
  Completion end_;
};

}  // namespace nimbra

/*
 * Ties a caller to one play on a shared channel. A handle keeps the channel and, taken right after
 * the start, the completion of that play; what changes the sound later asks `Playing` first, so it
 * can't touch what the channel plays next.
 */
#include "nimbra/sound/SoundHandle.h"

#include "nimbra/sound/AudioManager.h"

namespace nimbra {

SoundHandle SoundHandle::Play(const std::string& name, float volume, bool loop) {
  SoundHandle sound;
  sound.channel_ = AudioManager::S().PlayAudio(name, sound.seconds, volume, loop);
  if (sound.channel_) sound.end_ = sound.channel_->End();
  return sound;
}

SoundHandle SoundHandle::Say(const std::string& name, float volume) {
  SoundHandle line;
  line.seconds = AudioManager::S().PlayZibboAudio(name, volume);
  // With length 0 the handle stays without a channel, so a later `Stop` can't end another line of
  // this voice.
  if (line.seconds <= 0) return line;
  line.channel_ = &AudioManager::S().ZibboVoice();
  line.end_ = line.channel_->End();
  return line;
}

Wait SoundHandle::operator co_await() const {
  if (!channel_) return Seconds(seconds);
  return Until([sound = *this] { return !sound.Playing(); });
}

void SoundHandle::SetVolume(float volume) const {
  if (Playing()) channel_->volume = AudioManager::S()._SFXVolume() * volume;
}

void SoundHandle::FadeOut(float fadeSeconds) const {
  if (!Playing()) return;
  // The fade starts from the present volume: from 0.8, a share of 0.25 allows at most 0.6.
  channel_->StartRoutine(Over(fadeSeconds, [sound = *this, from = channel_->volume](float share) {
    // Another line may be fading it faster.
    if (sound.Playing())
      sound.channel_->volume = std::min(sound.channel_->volume, from * (1 - share));
    if (share == 1) sound.Stop();
  }));
}

void SoundHandle::Stop() const {
  if (Playing()) channel_->Stop();
}

}  // namespace nimbra

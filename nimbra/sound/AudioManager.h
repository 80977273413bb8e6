#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/media/AudioSource.h"
#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// Everything that the app sounds goes through here. Names are paths below "Sound/".
//
// One person speaks at a time. A clip with words, on whatever source, ends the mascot's last line
// and waits until the teacher has finished; when she begins, his line ends and one that waits is
// dropped. What is said in a pause leaves the lesson's own lines alone. The lengths given here
// don't tell of all this, but a `SoundHandle` does.
//
//   co_await Seconds(AudioManager::S().PlayAudioClip("PutDown", 0.2f));
class AudioManager final : public XSingleton<AudioManager> {
 public:
  using Clip = std::shared_ptr<AudioClip>;
  static constexpr int kSfxChannelsNumber = 20;

  // --- Effects: each takes the first free channel, and is left out when there is none ---

  // These give the clip's length, also when it is left out; 0 when it is missing.
  float PlayAudioClip(const std::string& name, float volume = 1, bool loop = false);
  float PlayZibboAudioClip(const std::string& name, float volume = 1, bool loop = false) {
    return PlayAudioClip(name, volume, loop);
  }
  // These give the channel, or null. It serves other sounds once this one has ended.
  AudioSource* PlayAudio(const std::string& name, float& length, float volume = 1,
                         bool loop = false);
  AudioSource* PlaySoundEffect(const std::string& name, float volume = 1, bool loop = false);
  AudioSource* PlayAudioClip(const std::string& name, bool loop, float volume) {
    return PlaySoundEffect(name, volume, loop);
  }
  AudioSource* PlaySoundEffect(Clip clip, bool loop = false, float volume = 1);

  // An effect that lasts no longer than the panel is shown, however that closes.
  void PlayWhileShown(const SceneObject& panel, const std::string& name);

  void StopAllSoundEffect();
  void StopAudibleEffects();  // but none that is paused
  void StopSoundEffect(AudioSource* channel, float delay = 0);
  void StopSoundEffect(const Clip& clip);
  void FadeOutSoundEffect(const Clip& clip);

  // --- Music, below "Sound/BGM/" ---

  // What plays fades out first.
  void PlayBGM(const std::string& name, float volume, float fadeTime = 1, bool loop = true);
  void StopBGM(float fadeTime = 1);
  void PauseBGM() { music_->Pause(); }
  void ContinePlayBGM();
  void SetBgmVolume(float volume);  // the level, and at once the volume of what plays
  void StopLoopBGM();
  void SetNextMusicName(std::string name) { nextMusicName_ = std::move(name); }
  void DisableBGM();  // and with it both voices
  const AudioSource& Music() const { return *music_; }

  void PlayLoadingMusic();
  void StopLoadingBGM() { stopLoading_ = true; }

  // --- Voices: each replaces its last line ---

  float PlayZibboAudio(const std::string& name, float volume = 1);  // gives its length
  void StopZibbo() { zibbo_->Stop(); }
  void PlayTeacherAudio(const std::string& file, float volume);
  void StopTeacher() { teacher_->Stop(); }
  void PlatformPlayAudio(const std::string& file) { PlayTeacherAudio(file, 1); }
  void PlatformStopAudio() { StopTeacher(); }
  AudioSource& ZibboVoice() const { return *zibbo_; }
  const AudioSource& TeacherVoice() const { return *teacher_; }

  Event<float> OnSpectrumDataChange;  // the teacher's loudness, each frame while she speaks

  // --- Everything but the loading music ---

  void Pause();
  void Resume();      // exactly what `Pause` has paused
  void DropPaused();  // and lines that wait, but not the music: it belongs to what is left now
  void StopAllSound();

  // --- Levels ---

  bool EnableBGM = true;
  bool EnableSFX = true;
  // These hold for what starts from now on.
  float BgmVolume = 1;
  float SfxVolume = 1;
  float ZibboVolume = 1;
  float TeacherVolume = 1;

  void SetMasterVolume(float volume);  // 0..1; also of what plays
  void TurnDownMasterVolume();
  void TurnUpMasterVolume();

  // With the master level.
  float _SFXVolume() const { return masterVolume_ * SfxVolume; }
  float _BGMVolume() const { return masterVolume_ * BgmVolume; }
  float _ZibboVolume() const { return masterVolume_ * ZibboVolume; }
  float _TeacherVolume() const { return masterVolume_ * TeacherVolume; }

  // --- The host's audio path, which it sets up anew with the next sound when asked ---

  bool NeedReinit() const { return needReinit_; }
  void SetNeedReinit(bool need);
  void InitAudioDll();

 private:
  struct Channel {
    Ref<AudioSource> source;
    float volume = 1;  // as the caller gave it
  };

  void OnCreate() override;
  void OnUpdate() override;
  std::vector<AudioSource*> Sources() const;
  void TakeTurn(AudioSource& line);
  void EndLines(const AudioSource* except);
  Routine HoldUntilSheIsQuiet(Ref<AudioSource> line);
  void CheckReinit();
  void UpdateLoadingMusic();
  void ReportLoudness();
  void FadeOutMusic(float fadeTime);
  Routine StartMusic(std::string name, float volume, float fadeTime, bool loop);
  Routine StopMusic(float fadeTime);
  Routine FadeOutChannel(Ref<AudioSource> channel, float fadeTime);
  Routine StopWith(Ref<const SceneObject> panel, Ref<AudioSource> channel);
  Routine FadeMaster(float from, float to);

  std::array<Channel, kSfxChannelsNumber> channels_;
  Ref<AudioSource> music_, zibbo_, teacher_, loading_;
  Refs<AudioSource> pauseLoopSoundList_;

  float masterVolume_ = 1;
  float currentBgmVolume_ = 1;
  std::string nextMusicName_;
  RoutineHandle startingMusic_, stoppingMusic_, turningDown_, turningUp_;
  bool isSoundEnable_ = true;
  bool stopLoading_ = false;
  bool needReinit_ = false;
};

}  // namespace nimbra

#include "nimbra/sound/AudioManager.h"

#include <numeric>

#include "engine/core/Assets.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/sound/AudioFocusManager.h"

namespace nimbra {
namespace {

constexpr float kQuickFade = 0.5f;  // seconds: of an effect, of replaced music, of the master level
constexpr float kLineFade = 0.15f;  // of a line that another one ends
constexpr float kBreath = 0.2f;     // between her last word and a line that has waited
constexpr float kDownVolume = 0.5f;
constexpr float kBarelyAudible = 0.001f;

AudioManager::Clip LoadSound(const std::string& name) {
  return BuiltIn().Get<AudioClip>("Sound/" + name);
}

bool IsTaken(const AudioSource& source) { return source.IsPlaying() || source.IsPaused(); }

bool IsLessonPaused() { return Now().scale == 0; }

}  // namespace

void AudioManager::OnCreate() {
  XSingleton::OnCreate();
  for (Ref<AudioSource>* source : {&music_, &zibbo_, &teacher_, &loading_}) {
    *source = object->Add<AudioSource>();
  }
  for (Channel& channel : channels_) channel.source = object->Add<AudioSource>();
  object->GetOrAdd<AudioFocusManager>();
  Stage::Current().backgroundChanged.Add(this, [this](bool away) {
    if (away) SetNeedReinit(true);
  });
}

void AudioManager::OnUpdate() {
  UpdateLoadingMusic();
  if (teacher_->IsPlaying() && OnSpectrumDataChange.HasListeners()) ReportLoudness();
}

// --- Effects ---

float AudioManager::PlayAudioClip(const std::string& name, float volume, bool loop) {
  float length = 0;
  PlayAudio(name, length, volume, loop);
  return length;
}

AudioSource* AudioManager::PlaySoundEffect(const std::string& name, float volume, bool loop) {
  float length = 0;
  return PlayAudio(name, length, volume, loop);
}

AudioSource* AudioManager::PlayAudio(const std::string& name, float& length, float volume,
                                     bool loop) {
  Clip clip = LoadSound(name);
  if (!clip) PrintError("audio clip is null - {0}", name);
  length = clip ? clip->Length() : 0;
  return PlaySoundEffect(std::move(clip), loop, volume);
}

AudioSource* AudioManager::PlaySoundEffect(Clip clip, bool loop, float volume) {
  if (!EnableSFX || !clip) return nullptr;
  for (Channel& channel : channels_) {
    if (IsTaken(*channel.source)) continue;
    channel.volume = volume;
    channel.source->loop = loop;
    channel.source->volume = _SFXVolume() * volume;
    channel.source->Play(std::move(clip));
    TakeTurn(*channel.source);
    CheckReinit();
    return channel.source;
  }
  return nullptr;
}

void AudioManager::PlayWhileShown(const SceneObject& panel, const std::string& name) {
  if (AudioSource* channel = PlaySoundEffect(name)) StartRoutine(StopWith(&panel, channel));
}

Routine AudioManager::StopWith(Ref<const SceneObject> panel, Ref<AudioSource> channel) {
  const Completion sound = channel->End();
  co_await Until([&] { return sound.Ended() || !panel || !panel->IsShown(); });
  if (!sound.Ended()) channel->Stop();
}

void AudioManager::StopAllSoundEffect() {
  for (const Channel& channel : channels_) channel.source->Stop();
}

void AudioManager::StopAudibleEffects() {
  for (const Channel& channel : channels_) {
    if (channel.source->IsPlaying()) channel.source->Stop();
  }
}

void AudioManager::StopSoundEffect(AudioSource* channel, float delay) {
  if (!channel) return;
  if (delay <= 0) return channel->Stop();
  Delay(delay, [source = Ref<AudioSource>(channel), sound = channel->End()] {
    if (!sound.Ended()) source->Stop();  // else the channel may be another sound's by now
  });
}

void AudioManager::StopSoundEffect(const Clip& clip) {
  for (const Channel& channel : channels_) {
    if (channel.source->clip == clip) channel.source->Stop();
  }
}

void AudioManager::FadeOutSoundEffect(const Clip& clip) {
  for (const Channel& channel : channels_) {
    if (channel.source->clip != clip || !IsTaken(*channel.source)) continue;
    StartRoutine(FadeOutChannel(channel.source, kQuickFade));
    return;
  }
}

Routine AudioManager::FadeOutChannel(Ref<AudioSource> channel, float fadeTime) {
  const Completion sound = channel->End();
  while (channel->volume > 0) {
    channel->volume -= Now().delta / fadeTime;
    if (channel->volume < 0.1f) channel->volume = 0;
    co_await NextFrame();
    if (sound.Ended()) co_return;
  }
  channel->Stop();
}

// --- Music ---

void AudioManager::PlayBGM(const std::string& name, float volume, float fadeTime, bool loop) {
  if (!isSoundEnable_) return;
  if (name.empty()) return PrintError("PlayBGM name is null");
  if (!EnableBGM) {
    music_->Play(nullptr);
    nextMusicName_.clear();
    return;
  }
  if (startingMusic_.Running()) PrintWarnning("Change BGM in very short time!");
  startingMusic_.Stop();
  startingMusic_ = StartRoutine(StartMusic(name, volume, fadeTime, loop));
}

Routine AudioManager::StartMusic(std::string name, float volume, float fadeTime, bool loop) {
  nextMusicName_ = name;
  if (!stoppingMusic_.Running()) FadeOutMusic(kQuickFade);
  co_await Until([this] { return !stoppingMusic_.Running(); });
  co_await EndOfFrame();

  currentBgmVolume_ = volume;
  music_->Stop();
  music_->clip = LoadSound("BGM/" + Replace(name, ".mp3", ""));
  if (!music_->clip) PrintError("There is no music {0}", name);
  if (nextMusicName_ == name && EnableBGM) {
    music_->loop = loop;
    music_->Play();
  }
  CheckReinit();

  for (float time = 0; time < fadeTime && !stoppingMusic_.Running(); time += Now().delta) {
    music_->volume = _BGMVolume() * volume * time / fadeTime;
    co_await NextFrame();
  }
  if (!stoppingMusic_.Running()) music_->volume = _BGMVolume() * volume;
}

void AudioManager::StopBGM(float fadeTime) {
  if (EnableBGM) FadeOutMusic(fadeTime);
}

// One at a time: a second fade would outlast the first and stop the music that follows.
void AudioManager::FadeOutMusic(float fadeTime) {
  if (!music_->IsPlaying()) return;
  stoppingMusic_.Stop();
  stoppingMusic_ = StartRoutine(StopMusic(fadeTime));
}

Routine AudioManager::StopMusic(float fadeTime) {
  for (float remaining = fadeTime; remaining > 0; remaining -= Now().delta) {
    const float fading = currentBgmVolume_ * _BGMVolume() * remaining / fadeTime;
    music_->volume = std::min(music_->volume, fading);
    co_await NextFrame();
  }
  music_->Stop();
}

void AudioManager::ContinePlayBGM() {
  if (!music_->IsPlaying()) music_->Play();
}

void AudioManager::SetBgmVolume(float volume) { music_->volume = BgmVolume = volume; }

void AudioManager::StopLoopBGM() {
  Delay(kQuickFade, [this] { nextMusicName_.clear(); });
}

void AudioManager::DisableBGM() {
  isSoundEnable_ = false;
  music_->Stop();
}

void AudioManager::PlayLoadingMusic() {
  stopLoading_ = false;
  loading_->loop = true;
  loading_->volume = kBarelyAudible;
  loading_->Play(LoadSound("Loading/Xmas"));
}

void AudioManager::UpdateLoadingMusic() {
  if (!loading_->IsPlaying()) return;
  if (stopLoading_) {
    loading_->volume -= 0.05f;
    if (loading_->volume <= 0) loading_->Play(nullptr);
  } else if (loading_->volume < _BGMVolume() / 3) {
    loading_->volume += 0.01f;
  }
}

// --- Voices ---

float AudioManager::PlayZibboAudio(const std::string& name, float volume) {
  if (!isSoundEnable_) return 0;
  if (name.empty()) {
    PrintError("zibbo audio name is null");
    return 0;
  }
  Clip clip = LoadSound(name);
  if (!clip) {
    PrintError("zibbo audio clip is null - {0}", name);
    return 0;
  }
  zibbo_->volume = _ZibboVolume() * volume;
  const float length = zibbo_->Play(std::move(clip));
  TakeTurn(*zibbo_);
  CheckReinit();
  return length;
}

void AudioManager::PlayTeacherAudio(const std::string& file, float volume) {
  if (!isSoundEnable_) return;
  if (file.empty()) return PrintError("teacher audio name is null");
  Clip clip = AudioClip::FromFile(file);
  if (!clip) return;
  teacher_->volume = _TeacherVolume() * volume;
  teacher_->Play(std::move(clip));
  EndLines(nullptr);
}

void AudioManager::ReportLoudness() {
  std::array<float, 128> spectrum;
  teacher_->Spectrum(spectrum);
  const float sum = std::accumulate(spectrum.begin() + 1, spectrum.end() - 1, 0.0f);
  OnSpectrumDataChange(sum * 10000 / spectrum.size());
}

// --- One at a time ---

void AudioManager::TakeTurn(AudioSource& line) {
  if (!line.clip->IsSpeech() || line.volume <= 0 || IsLessonPaused()) return;
  EndLines(&line);
  if (IsTaken(*teacher_)) StartRoutine(HoldUntilSheIsQuiet(&line));
}

void AudioManager::EndLines(const AudioSource* except) {
  if (IsLessonPaused()) return;
  for (AudioSource* source : Sources()) {
    if (source == except || source == teacher_ || !IsTaken(*source)) continue;
    const double left = source->clip->ExactLength() - source->Time();
    if (!source->clip->IsSpeech() || left < kLineFade) continue;
    if (source->IsPaused() || source->Time() == 0) {
      source->Stop();  // nobody has heard any of it
    } else {
      StartRoutine(FadeOutChannel(source, kLineFade));
    }
  }
}

Routine AudioManager::HoldUntilSheIsQuiet(Ref<AudioSource> line) {
  const Completion end = line->End();
  line->Pause();
  for (float quiet = 0; quiet < kBreath; quiet = IsTaken(*teacher_) ? 0 : quiet + Now().delta) {
    co_await NextFrame();
    if (end.Ended()) co_return;
  }
  line->Play();
}

// --- Everything together ---

std::vector<AudioSource*> AudioManager::Sources() const {
  std::vector<AudioSource*> sources;
  for (const Channel& channel : channels_) sources.push_back(channel.source);
  sources.insert(sources.end(), {music_, zibbo_, teacher_});
  return sources;
}

void AudioManager::Pause() {
  for (AudioSource* source : Sources()) {
    if (!source->IsPlaying()) continue;
    source->Pause();
    pauseLoopSoundList_.push_back(source);
  }
}

void AudioManager::Resume() {
  for (AudioSource* source : std::exchange(pauseLoopSoundList_, {})) {
    if (source->IsPaused()) source->Play();
  }
  CheckReinit();
}

void AudioManager::DropPaused() {
  for (AudioSource* source : Sources()) {
    if (source != music_ && source->IsPaused()) source->Stop();
  }
}

void AudioManager::StopAllSound() {
  StopAllRoutines();
  for (AudioSource* source : Sources()) source->Stop();
}

void AudioManager::SetMasterVolume(float volume) {
  masterVolume_ = Clamp01(volume);
  for (const Channel& channel : channels_) channel.source->volume = channel.volume * _SFXVolume();
  music_->volume = currentBgmVolume_ * _BGMVolume();
  zibbo_->volume = _ZibboVolume();
  teacher_->volume = _TeacherVolume();
}

void AudioManager::TurnDownMasterVolume() {
  turningUp_.Stop();
  if (!turningDown_.Running()) turningDown_ = StartRoutine(FadeMaster(1, kDownVolume));
}

void AudioManager::TurnUpMasterVolume() {
  turningDown_.Stop();
  if (!turningUp_.Running()) turningUp_ = StartRoutine(FadeMaster(kDownVolume, 1));
}

Routine AudioManager::FadeMaster(float from, float to) {
  co_await Over(kQuickFade, [=, this](float share) { SetMasterVolume(Lerp(from, to, share)); });
}

void AudioManager::SetNeedReinit(bool need) {
  Print("reinit - {0}", need);
  needReinit_ = need;
}

void AudioManager::InitAudioDll() {
  SetNeedReinit(true);
  PlayAudioClip("get_star", kBarelyAudible);
}

void AudioManager::CheckReinit() {
  if (!needReinit_) return;
  SetNeedReinit(false);
  Platform().ReinitSound(1);
}

}  // namespace nimbra

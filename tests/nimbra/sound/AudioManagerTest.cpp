/*
 * Checks the audio service by its sources: what sounds, how loud and for how long. Sounds are made
 * up and registered under the names that the service looks for, then time is played forward and
 * the sources are read. The first tests deal with effects, music and their fades. OneVoiceTest
 * adds spoken lines and checks who may speak when, and the last tests cover the app's background
 * state and the system's audio focus.
 */
#include <gmock/gmock.h>

#include "engine/core/Assets.h"
#include "engine/io/Files.h"
#include "engine/media/AudioFocus.h"
#include "engine/media/Wav.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/sound/SoundHandle.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class AudioManagerTest : public SystemTest {
 protected:
  AudioManagerTest() {
    for (const char* name : {"pop", "BGM/a", "BGM/b"}) {
      // Each sound lasts one second, which the times in the tests rely on.
      BuiltIn().Define(std::string("Sound/") + name + ".wav", Tone(1));
    }
  }
  std::string Music() const { return music.IsPlaying() ? music.clip->Name() : ""; }

  // Must stay declared before music, whose initializer uses it.
  AudioManager& audio = AudioManager::S();
  const AudioSource& music = audio.Music();
};

TEST_F(AudioManagerTest, AnEffectGivesItsLengthAlsoWhenItIsLeftOut) {
  EXPECT_EQ(audio.PlayAudioClip("missing"), 0);
  EXPECT_EQ(Logged("audio clip is null - missing"), 1);

  AudioSource* first = audio.PlaySoundEffect("pop");
  // With the first one this makes twenty effects at once. The next gets no channel, yet
  // PlayAudioClip still returns its length of one second, so callers that wait for a sound keep
  // their timing.
  for (int i = 1; i < 20; ++i) ASSERT_TRUE(audio.PlaySoundEffect("pop", 1, true));
  EXPECT_FALSE(audio.PlaySoundEffect("pop"));
  EXPECT_EQ(audio.PlayAudioClip("pop"), 1);
  Play(1.1);
  audio.EnableSFX = false;
  EXPECT_EQ(audio.PlayAudioClip("pop"), 1);
  audio.EnableSFX = true;
  // The first effect ended after its second, so its channel is free and is handed out again.
  EXPECT_EQ(audio.PlaySoundEffect("pop"), first);
}

// The second Pause must not overwrite what the first remembered, and the second Resume must not
// start the finished effect again.
TEST_F(AudioManagerTest, APauseLosesNothingAndIsResumedOnce) {
  AudioSource* effect = audio.PlaySoundEffect("pop");
  audio.PlayZibboAudio("pop");
  Play(0.5);
  audio.Pause();
  audio.Pause();
  // The paused effect is silent but still owns its channel. Reusing it would lose the rest of that
  // effect.
  EXPECT_NE(audio.PlaySoundEffect("pop"), effect);
  // Stopped during the pause, so Resume must not bring it back.
  audio.StopZibbo();
  Play(3);
  audio.Resume();
  EXPECT_TRUE(effect->IsPlaying());
  EXPECT_NEAR(effect->Time(), 0.5, 0.04);
  EXPECT_FALSE(audio.ZibboVoice().IsPlaying());
  Play(1);
  audio.Resume();
  EXPECT_FALSE(effect->IsPlaying());
}

TEST_F(AudioManagerTest, NewMusicWaitsForTheOldToFadeAndFadesIn) {
  audio.PlayBGM("b", 1);
  audio.PlayBGM("a.mp3", 0.3f);
  EXPECT_EQ(Logged("Change BGM in very short time!"), 1);
  Play(0.5);
  // Half of 0.3 after half a second, so the fade takes one second. The slow frame below leaps from
  // 0.7 to 1.1, past its end, and the volume must still settle at exactly 0.3.
  EXPECT_NEAR(music.volume, 0.15, 0.02);
  Play(0.2);
  stage->Frame(0.4);  // a slow one at the fade's end
  Play(1.4);
  EXPECT_EQ(Music(), "Sound/BGM/a");
  EXPECT_FLOAT_EQ(music.volume, 0.3f);

  // The old music falls from 0.3 to 0.15 in a quarter of a second and is still the one playing.
  // The new one follows when that fade is over, at its full 0.2 because its own fade is 0.
  audio.PlayBGM("b", 0.2f, 0);
  Play(0.25);
  EXPECT_EQ(Music(), "Sound/BGM/a");
  EXPECT_NEAR(music.volume, 0.15, 0.03);
  Play(0.4);
  EXPECT_EQ(Music(), "Sound/BGM/b");
  EXPECT_FLOAT_EQ(music.volume, 0.2f);
}

// Both cuts strike 0.2 seconds into a two-second fade. If the broken fade still counted as
// running, the next music would wait for it in vain or be stopped by it.
TEST_F(AudioManagerTest, NoFadeThatWasCutShortKeepsTheNextMusicAway) {
  const std::function<void()> cuts[] = {[&] { audio.StopAllSound(); },
                                        [&] { audio.StopBGM(0.2f); }};
  for (const auto& cut : cuts) {
    audio.PlayBGM("a", 0.3f);
    Play(2);
    audio.StopBGM(2);
    Play(0.2);
    cut();
    audio.PlayBGM("b", 0.3f);
    Play(4);
    EXPECT_EQ(Music(), "Sound/BGM/b");
  }
}

TEST_F(AudioManagerTest, MusicGoesOnAfterItsOwnPauseButNotOnceItIsCalledOffOrDisabled) {
  audio.PlayBGM("a", 1);
  Play(1.5);
  audio.PauseBGM();
  EXPECT_EQ(Music(), "");
  audio.ContinePlayBGM();
  EXPECT_TRUE(music.IsPlaying());

  audio.StopLoopBGM();
  Play(0.2);
  audio.PlayBGM("b", 1);  // waits for the fade, and is called off meanwhile
  Play(2);
  EXPECT_EQ(Music(), "");
  audio.PlayBGM("b", 1);
  Frames();
  EXPECT_TRUE(music.IsPlaying());

  // Silences the music and the Zibbo voice, whose length is then 0, but leaves the effects alone.
  audio.DisableBGM();
  audio.PlayBGM("a", 1);
  Play(1);
  EXPECT_EQ(Music(), "");
  EXPECT_EQ(audio.PlayZibboAudio("pop"), 0);
  EXPECT_TRUE(audio.PlaySoundEffect("pop"));
}

TEST_F(AudioManagerTest, TheLoadingMusicSwellsAndEndsOnlyByItsOwnFade) {
  audio.PlayLoadingMusic();
  // The loading music has a source of its own, found here as the one that is playing while nothing
  // else is. Pause and StopAllSound must pass it by.
  const std::vector<AudioSource*> sources = audio.object->FindAllBelow<AudioSource>();
  const auto playing = std::ranges::find_if(sources, &AudioSource::IsPlaying);
  ASSERT_NE(playing, sources.end());
  const AudioSource& loading = **playing;
  audio.Pause();
  audio.StopAllSound();
  Play(2);
  // A third of full volume after two seconds.
  EXPECT_NEAR(loading.volume, 1 / 3.0, 0.011);

  audio.StopLoadingBGM();
  Frames(6);
  EXPECT_TRUE(loading.IsPlaying());
  Frames();
  EXPECT_FALSE(loading.IsPlaying());
}

TEST_F(AudioManagerTest, LevelsMultiplyAndTheMasterReachesWhatPlays) {
  audio.SfxVolume = 0.5f;
  // Held to 1: the effect gets 0.5 * 0.8 * 1 = 0.4, where 1.5 would have given 0.6.
  audio.SetMasterVolume(1.5f);
  const AudioSource* effect = audio.PlaySoundEffect("pop", 0.8f, true);
  EXPECT_FLOAT_EQ(effect->volume, 0.4f);
  audio.TurnUpMasterVolume();
  // The later call wins over the one before. After a second the master stands at one half, and the
  // effect that is already playing drops from 0.4 to 0.2.
  audio.TurnDownMasterVolume();
  Play(1);
  EXPECT_FLOAT_EQ(effect->volume, 0.2f);
  audio.FadeOutSoundEffect(effect->clip);
  Play(0.2);
  EXPECT_FALSE(effect->IsPlaying());
}

// The first stop is due at 2 seconds, but the sound it was meant for ends at 1 and the channel is
// taken again at 1.5. It must not cut the new sound at 2; that one ends by its own stop, at 2.5.
TEST_F(AudioManagerTest, ADelayedStopSparesTheChannelsNextSound) {
  AudioSource* channel = audio.PlaySoundEffect("pop");
  audio.StopSoundEffect(channel, 2);
  Play(1.5);
  ASSERT_EQ(audio.PlaySoundEffect("pop", 1, true), channel);
  audio.StopSoundEffect(channel, 1);
  Play(0.9);
  EXPECT_TRUE(channel->IsPlaying());
  Play(0.2);
  EXPECT_FALSE(channel->IsPlaying());
}

TEST_F(AudioManagerTest, TheTeachersLoudnessIsToldWhileSheSpeaks) {
  std::vector<float> loudness;
  audio.OnSpectrumDataChange.Add(this, [&](float level) { loudness.push_back(level); });
  WriteFile(CacheFolder() / "hello", Tone(1, 500));
  audio.PlatformPlayAudio(CacheFolder() / "hello");
  Play(2);
  // Thirty values for a sound of one second, although two were played: nothing is told once she is
  // silent.
  ASSERT_EQ(loudness.size(), 30u);
  EXPECT_NEAR(loudness[5], 0.5 * 10000 / 128, 1);

  audio.DisableBGM();
  audio.PlatformPlayAudio(CacheFolder() / "hello");
  EXPECT_FALSE(audio.TeacherVoice().IsPlaying());
  EXPECT_EQ(audio.PlayZibboAudio("pop"), 0);
}

// --- One speaks at a time ---

class OneVoiceTest : public AudioManagerTest {
 protected:
  OneVoiceTest() {
    const std::vector<float> second(16'000, 0.5f);
    // The genre marks these files as speech. Lines with it take turns, while "pop" has none and
    // sounds at once.
    const std::string line = EncodeWav(second, 16'000, 1, kSpeechGenre);
    for (const char* name : {"help", "cheer"})
      BuiltIn().Define(std::string("Sound/") + name + ".wav", line);
    WriteFile(CacheFolder() / "hello", Tone(1));
  }
  void SheSpeaks() { audio.PlatformPlayAudio(CacheFolder() / "hello"); }
};

// She speaks until 1.0, so his line waits at 0.9 and sounds at 1.4. Playing() is true while a line
// waits, Sounding() only once it is audible. When she starts again his line ends, and WasHeard()
// stays false because it was cut short.
TEST_F(OneVoiceTest, HisLineWaitsForHersAndEndsWhenSheGoesOn) {
  SheSpeaks();
  Play(0.5);
  const SoundHandle help = SoundHandle::Play("help");
  const SoundHandle pop = SoundHandle::Play("pop");
  EXPECT_EQ(help.seconds, 1);
  Play(0.4);
  EXPECT_TRUE(help.Playing() && !help.Sounding() && pop.Sounding());
  Play(0.5);
  EXPECT_TRUE(help.Sounding());

  SheSpeaks();
  Play(0.2);
  EXPECT_FALSE(help.Playing() || help.WasHeard());
  const SoundHandle dropped = SoundHandle::Say("help");
  SheSpeaks();
  EXPECT_FALSE(dropped.Playing());
}

TEST_F(OneVoiceTest, TheMascotsNewLineEndsHisLastOnWhateverSource) {
  const SoundHandle help = SoundHandle::Play("help");
  Play(0.3);
  // A line at volume 0 does not silence the one before it; the audible one further down does,
  // though "help" was started through Play and not Say.
  const SoundHandle mute = SoundHandle::Say("cheer", 0);
  Play(0.2);
  EXPECT_TRUE(help.Sounding() && mute.Sounding());
  const SoundHandle cheer = SoundHandle::Say("cheer");
  Play(0.2);
  EXPECT_TRUE(cheer.Sounding() && !help.Playing());
}

// A line asked for during the pause sounds at once and must not use up or drop what waits. After
// Resume she has 0.7 seconds left, so "help" is sounding one second later.
TEST_F(OneVoiceTest, WhatIsSaidInAPauseLeavesTheLessonsLinesAlone) {
  SheSpeaks();
  Play(0.3);
  const SoundHandle help = SoundHandle::Play("help");
  audio.Pause();
  SetTimeScale(0);
  const SoundHandle asked = SoundHandle::Play("cheer");
  Play(0.5);
  EXPECT_TRUE(asked.Sounding() && help.Playing() && !help.Sounding());
  Play(1);
  audio.Resume();
  SetTimeScale(1);
  EXPECT_TRUE(audio.TeacherVoice().IsPlaying());
  Play(1);
  EXPECT_TRUE(help.Sounding());
}

// Her line lasts one second and two are played, so a line that was merely delayed would have been
// heard by then. The skip must also work while the lesson is paused.
TEST_F(OneVoiceTest, ASkipDropsWhatWaits) {
  for (const bool paused : {false, true}) {
    SheSpeaks();
    const SoundHandle help = SoundHandle::Play("help");
    if (paused) PauseLatch::S().PauseLesson(true);
    PauseLatch::S().CancelCurrentStep();
    Play(2);
    EXPECT_FALSE(help.Playing() || help.WasHeard());
  }
}

// Coming back only sets a flag. The first sound asks for the path and clears the flag, so the
// second does not ask again.
TEST_F(AudioManagerTest, TheNextSoundAfterTheBackgroundAsksForTheAudioPathOnce) {
  stage->backgroundChanged(true);
  stage->backgroundChanged(false);
  EXPECT_TRUE(audio.NeedReinit());
  audio.PlayAudioClip("pop");
  audio.PlayAudioClip("pop");
  EXPECT_EQ(Logged("reinit - False"), 1);
}

TEST_F(AudioManagerTest, TheFocusIsHeldForTheServicesLife) {
  int held = 0;
  // Both handlers must be in place before the next frame, in which the service asks for the focus.
  Service<AudioFocus>().request = [&](int, int) { return ++held; };
  Service<AudioFocus>().abandon = [&] { return held--; };
  Frames();
  EXPECT_EQ(held, 1);
  Service<AudioFocus>().changed(-3);
  EXPECT_EQ(Logged("Audio focus lost temporarily, can duck"), 1);
  // Ending the service gives the focus back within a frame, so the count returns to 0.
  audio.SingletonReset();
  Frames();
  EXPECT_EQ(held, 0);
}

}  // namespace
}  // namespace nimbra

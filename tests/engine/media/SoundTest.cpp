#include <gmock/gmock.h>

#include <thread>

#include "engine/draw/Background.h"
#include "engine/io/Files.h"
#include "engine/media/AudioSource.h"
#include "engine/media/Mixer.h"
#include "engine/media/Wav.h"
#include "engine/media/sound/SoundDecoder.h"
#include "engine/media/sound/Voice.h"
#include "tests/engine/media/Ears.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

class SoundTest : public StageTest {
 protected:
  const std::shared_ptr<AudioClip> second = AudioClip::FromBytes(Tone(1, 500), "second");
  AudioSource* source = SceneObject::Make("Speaker")->Add<AudioSource>();
};

TEST_F(SoundTest, EveryFormHasItsExactLengthWhateverItsName) {
  WriteFile(home.Path() / "in.wav", Tone(1.25, 440, 22050));
  for (const char* how : {"-af 'pan=stereo|c0=c0|c1=c0' -f wav", "-q:a 5 -f mp3", "-f ogg",
                          "-f ipod", "-c:a libopus -f webm", "-c:a libopus -live 1 -f webm"}) {
    SCOPED_TRACE(how);
    const bool isCoarse = std::string(how).ends_with("webm");  // it counts in milliseconds
    const std::string input = "-i " + (home.Path() / "in.wav").string() + " ";
    const auto clip = AudioClip::FromFile(Encode(home.Path() / "cached", input + how));
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->Length(), 1.25, isCoarse ? 0.02 : 0.001);
    const std::vector<float> samples = clip->Samples();
    EXPECT_NEAR(std::ssize(samples), clip->Frames() * clip->Channels(), isCoarse ? 500 : 0);
    EXPECT_NEAR(std::ranges::max(samples), 0.5, 0.06);
  }
}

TEST_F(SoundTest, AFileSaysWhetherSomebodySpeaksInIt) {
  const std::array<float, 101> samples{};
  const std::string speech = EncodeWav(samples, 16'000, 1, kSpeechGenre);
  const auto clip = AudioClip::FromBytes(speech, "speech");
  EXPECT_TRUE(clip->IsSpeech());
  EXPECT_EQ(clip->Frames(), std::ssize(samples));
  EXPECT_FALSE(second->IsSpeech());

  WriteFile(home.Path() / "speech", speech);
  const std::string input = "-i " + (home.Path() / "speech").string() + " ";
  EXPECT_TRUE(AudioClip::FromFile(Encode(home.Path() / "same", input + "-f ogg"))->IsSpeech());
}

TEST_F(SoundTest, AJumpLandsWhereItIsAimedInEveryForm) {
  const std::string rising = "-f lavfi -i 'aevalsrc=t/10*sin(2*PI*440*t):s=44100:d=8' ";
  for (const char* how :
       {"-f wav", "-f ogg", "-b:a 128k -f mp3", "-b:a 32k -f mp3", "-q:a 4 -f mp3",
        "-ar 24000 -b:a 16k -write_xing 0 -f mp3", "-f ipod", "-f adts", "-c:a libopus -f webm"}) {
    SCOPED_TRACE(how);
    const auto clip = AudioClip::FromFile(Encode(home.Path() / "rising", rising + how));
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->Length(), 8, 0.1);
    const std::unique_ptr<SoundDecoder> decoder = clip->Decoder();
    for (const int second : {6, 1, 3, 0}) {
      decoder->Seek(second * clip->Rate());
      EXPECT_NEAR(std::ranges::max(decoder->Read(clip->Rate() / 100)), second / 10.0, 0.05);
    }
  }
}

TEST_F(SoundTest, ABrokenFileGivesNoClipAndOneLine) {
  const std::string wav = Tone(1);
  const std::string broken[] = {"", "<html>Not found</html>", wav.substr(0, 30),
                                wav.substr(0, kWavHeaderSize), "OggS" + wav};
  for (const std::string& bytes : broken) EXPECT_FALSE(AudioClip::FromBytes(bytes, "bad"));
  EXPECT_EQ(Logged("Can't read the sound bad"), std::ssize(broken));
  EXPECT_FALSE(AudioClip::FromFile(home.Path()));

  // Half a download is as long as what came.
  EXPECT_NEAR(AudioClip::FromBytes(wav.substr(0, wav.size() / 2), "half")->Length(), 0.5, 0.01);
}

TEST_F(SoundTest, EndsOnceAfterItsLengthInRealTimeWithoutItsPauses) {
  int ends = 0;
  SetTimeScale(0);
  EXPECT_EQ(source->Play(second), 1);
  source->End().Then(this, [&] { ++ends; });
  Frames(10);
  source->Pause();
  Frames(100);
  EXPECT_FALSE(source->IsPlaying());
  source->Play();
  Frames(19);
  EXPECT_EQ(ends, 0);
  Frames(1);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, WhatIsReplacedStoppedOrHiddenEndsWithoutCompleting) {
  const std::function<void()> ways[] = {[&] { source->Play(second); }, [&] { source->Stop(); },
                                        [&] { source->object->SetActive(false); }};
  source->loop = true;
  for (const auto& interrupt : ways) {
    source->Play(second);
    const Completion end = source->End();
    Frames(75);
    EXPECT_NEAR(source->Time(), 0.5, 1e-4);
    interrupt();
    EXPECT_TRUE(end.Ended() && !end.Completed());
  }
}

TEST_F(SoundTest, AcrossALongFrameItIsHeardOnceAndWhereTheClockIs) {
  StageOptions options = DefaultOptions();
  options.audible = true;
  Restart(options);
  Ears ears;
  // Each sample tells its place.
  std::vector<float> places(5 * Ears::kRate);
  for (size_t i = 0; i < places.size(); ++i) places[i] = (i + 1.0f) / places.size();
  source = SceneObject::Make("Speaker")->Add<AudioSource>();
  source->Play(AudioClip::FromBytes(EncodeWav(places, Ears::kRate), "places"));
  for (const double busy : {0.3, 0.7, 1.5}) {
    ears.Play(0.5);
    ears.Frame(busy);
  }
  ears.Play(2);

  int silent = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    silent += ears.heard[i] == 0;
    if (ears.heard[i] != 0) ASSERT_NEAR(ears.heard[i] * 5, i / double{Ears::kRate}, 0.04);
  }
  EXPECT_NEAR(silent / double{Ears::kRate}, (0.7 - 0.6) + (1.5 - 0.6), 0.1);
}

TEST_F(SoundTest, AMonoDeviceIsGivenBothSidesAndAStereoOneKeepsThemApart) {
  StageOptions options = DefaultOptions();
  options.audible = true;
  for (const int channels : {1, 2}) {
    for (const int side : {0, 1}) {
      Restart(options);
      Ears ears(channels);
      std::vector<float> samples(2 * Ears::kRate);
      for (size_t i = side; i < samples.size(); i += 2) samples[i] = 0.5f;
      source = SceneObject::Make("Speaker")->Add<AudioSource>();
      source->Play(AudioClip::FromBytes(EncodeWav(samples, Ears::kRate, 2), "side"));
      ears.Play(0.5);
      EXPECT_NEAR(ears.heard.back(), channels == 1 || side == 0 ? 0.5 : 0, 0.01);
    }
  }
}

TEST_F(SoundTest, InTheBackgroundTheDeviceRestsAndThenGoesOnWhereItWas) {
  setenv("ALSOFT_DRIVERS", "null", /*replace=*/true);  // a device whose time is the wall clock's
  StageOptions options = DefaultOptions();
  options.audible = true;
  Restart(options);
  const std::unique_ptr<Voice> voice = Service<Mixer>().NewVoice(8000, 1);
  voice->Feed(std::vector<float>(8000 * 60));
  const auto wait = [] { std::this_thread::sleep_for(std::chrono::milliseconds(100)); };

  Service<Background>().Set(true);
  const double left = voice->SecondsQueued();
  wait();
  EXPECT_EQ(voice->SecondsQueued(), left);
  Service<Background>().Set(false);
  for (int i = 0; i < 100 && voice->SecondsQueued() == left; ++i) wait();
  EXPECT_LT(voice->SecondsQueued(), left);
}

TEST_F(SoundTest, TheSpectrumPeaksAtTheTone) {
  std::array<float, 128> bins;
  source->Play(second);
  Frames(5);
  source->Spectrum(bins);
  EXPECT_EQ(std::ranges::max_element(bins) - bins.begin(), 16);  // 500 of 4000 Hz
  EXPECT_NEAR(bins[16], 0.5, 0.01);
}

TEST_F(SoundTest, ASoloIsHeardAloneAsLongAsItPlays) {
  const auto isHeard = [](const AudioSource& sound) {
    std::array<float, 128> bins;
    sound.Spectrum(bins);
    return std::ranges::max(bins) > 0.1f;
  };
  source->loop = true;
  source->Play(second);
  AudioSource* solo = SceneObject::Make("Solo")->Add<AudioSource>();
  Service<Mixer>().solo = solo;
  Frames(5);
  EXPECT_TRUE(isHeard(*source));
  solo->Play(second);
  Frames(5);
  EXPECT_TRUE(isHeard(*solo) && !isHeard(*source) && source->IsPlaying());
  Frames(30);
  EXPECT_TRUE(isHeard(*source));
}

TEST_F(SoundTest, TheMixersBufferIsAPowerOfTwoWithinItsLimits) {
  for (const auto [asked, got] : {std::pair{-1, 128}, {700, 512}, {800, 1024}, {99'999, 4096}}) {
    EXPECT_TRUE(Service<Mixer>().RequestBufferSize(asked));
    EXPECT_EQ(Service<Mixer>().Current().bufferSize, got);
  }
}

}  // namespace
}  // namespace engine

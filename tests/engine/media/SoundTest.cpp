#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/media/AudioSource.h"
#include "engine/media/Mixer.h"
#include "engine/media/Wav.h"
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
  for (const auto& [form, how] :
       {std::pair{"wav", "-af 'pan=stereo|c0=c0|c1=c0'"}, {"mp3", "-q:a 5"}, {"ogg", ""}}) {
    SCOPED_TRACE(form);
    const std::string input = "-i " + (home.Path() / "in.wav").string();
    const auto clip =
        AudioClip::FromFile(Encode(home.Path() / "cached", input + " " + how + " -f " + form));
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->Length(), 1.25, 0.001);
    const std::vector<float> samples = clip->Samples();
    EXPECT_EQ(std::ssize(samples), clip->Frames() * clip->Channels());
    EXPECT_NEAR(std::ranges::max(samples), 0.5, 0.06);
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

TEST_F(SoundTest, TheSpectrumPeaksAtTheTone) {
  std::array<float, 128> bins;
  source->Play(second);
  Frames(5);
  source->Spectrum(bins);
  EXPECT_EQ(std::ranges::max_element(bins) - bins.begin(), 16);  // 500 of 4000 Hz
  EXPECT_NEAR(bins[16], 0.5, 0.01);
}

TEST_F(SoundTest, TheMixersBufferIsAPowerOfTwoWithinItsLimits) {
  for (const auto [asked, got] : {std::pair{-1, 128}, {700, 512}, {800, 1024}, {99'999, 4096}}) {
    EXPECT_TRUE(Service<Mixer>().RequestBufferSize(asked));
    EXPECT_EQ(Service<Mixer>().Current().bufferSize, got);
  }
}

}  // namespace
}  // namespace engine

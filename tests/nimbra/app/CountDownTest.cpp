/*
 * Checks the countdown to a live class that runs beside a course and ends it with the code -9.
 * StartBeforeClass puts the class a given number of seconds ahead and already plays up to two of
 * them; Shown reads the panel, or says "nothing" if there is none.
 */
#include <gmock/gmock.h>

#include "engine/media/AudioSource.h"
#include "engine/media/Mixer.h"
#include "engine/ui/Text.h"
#include "nimbra/app/CountDownPanel.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/app/AppTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

class CountDownTest : public AppTest {
 protected:
  // Starts on a whole second, a few frames before the course start reads the clock.
  std::string StartBeforeClass(int seconds) {
    // Plays up to the next multiple of the frame rate. At 30 frames a second and frame 70, that is
    // 20 frames.
    Frames(kFramesPerSecond - Now().frame % kFramesPerSecond);
    const int64_t begin = UnixMilliseconds() / 1000 + seconds;
    return Start(WriteJson({{"url", idle}, {"courseStartTime", std::to_string(begin)}}));
  }
  static std::string Shown() {
    CountDownPanel* panel = UIManager::TryGetUI<CountDownPanel>();
    return panel ? panel->FindChild<Text>("Seconds")->GetText() : "nothing";
  }
};

TEST_F(CountDownTest, NoCourseStartsDuringALiveClass) {
  // A class counts as live from its start for 1800 seconds: 1799 seconds after it the course is
  // refused, at 1801 it may run. Five minutes ahead is too early for a panel.
  for (const auto& [ahead, code] :
       {std::pair{0, "-9"}, {-1799, "-9"}, {-1801, "none"}, {300, "none"}}) {
    EXPECT_EQ(StartBeforeClass(ahead), code) << ahead;
    EXPECT_EQ(Shown(), "nothing");
  }
}

TEST_F(CountDownTest, TheLastMinuteIsCountedAnnouncedAndEndsTheCourseOnce) {
  StartBeforeClass(63);
  OpenWatchedScene();
  EXPECT_EQ(Shown(), "nothing");
  // Of 63 seconds two went by in the start, so 61 were left and nothing was shown. Now 59.9 are
  // left, and the panel rounds up to 60; after 51 more, 8.9 become "09".
  Play(1.1);
  EXPECT_EQ(Shown(), "60");
  Play(51);
  EXPECT_EQ(Shown(), "09");
  EXPECT_THAT(told, ElementsAre("hold"));
  EXPECT_EQ(PlayToExit(9), "-9");
  // Time goes on past the begin to show that the exit isn't sent twice.
  Play(5);
  EXPECT_THAT(told, ElementsAre("hold", "go on", "unload"));
  EXPECT_EQ(host.Count("NimbraToNative"), 1);
  EXPECT_EQ(Shown(), "nothing");
}

TEST_F(CountDownTest, ItNamesTheRunningCoursesKindOfClassOnceThatIsKnown) {
  const auto message = [] {
    CountDownPanel* panel = UIManager::TryGetUI<CountDownPanel>();
    return panel ? panel->FindChild<Text>("Message")->GetText() : "";
  };
  for (const auto& [line, kind] : {std::pair{"1", "1对1"}, {"4", "语言素养"}, {"1", "1对1"}}) {
    idle = Publish("idle.json", WriteJson({{"business_type", line}})) + ",5";
    const int64_t begin = UnixMilliseconds() / 1000 + 30;
    StartCourse(WriteJson({{"url", idle}, {"courseStartTime", std::to_string(begin)}}));
    Frames();  // the last course's panel closes
    ASSERT_TRUE(PlayUntil([&] { return !message().empty(); }));
    EXPECT_TRUE(Contains(message(), kind)) << message();
  }
}

TEST_F(CountDownTest, TheCallToClassIsHeardWholeAndAlone) {
  idle = Publish("idle.json", R"({"business_type": "1"})") + ",5";
  StartBeforeClass(13);
  const Ref call = Ref(UIManager::TryGetUI<CountDownPanel>())->FindChild<AudioSource>("Call");
  ASSERT_TRUE(PlayUntil([&] { return call->IsPlaying(); }, 5));
  const Completion end = call->End();
  // The call must outlast the order to stop all sound, and a sound that starts during it stays
  // muted until it ends.
  AudioManager::S().StopAllSound();
  const AudioSource* line = AudioManager::S().PlaySoundEffect("course/ask_exit");
  EXPECT_TRUE(Service<Mixer>().Mutes(line));
  EXPECT_TRUE(PlayUntil([&] { return end.Completed(); }, 5));
  EXPECT_FALSE(Service<Mixer>().Mutes(line));
}

TEST_F(CountDownTest, ALongFrameDoesNotStepOverTheBegin) {
  StartBeforeClass(30);
  // One frame of 45 seconds jumps over the remaining 28, so the end can't depend on meeting the
  // exact second.
  stage->Frame(45);
  EXPECT_EQ(PlayToExit(1), "-9");
}

TEST_F(CountDownTest, ItEndsWithItsCourse) {
  StartBeforeClass(30);
  // A course without a start time replaces the one that had it, and its minute passes without an
  // exit.
  Start(idle);
  EXPECT_EQ(Shown(), "nothing");
  EXPECT_EQ(PlayToExit(60), "none");

  StartBeforeClass(70);
  host.Send("ExitApp", "0");
  // Runs past the begin of the class. The host must have heard the exit with "0" and no "-9" after
  // it.
  Play(80);
  EXPECT_THAT(host.Heard("NimbraToNative"), ElementsAre(HostCall{"NimbraToNative", {"0"}}));
}

}  // namespace
}  // namespace nimbra

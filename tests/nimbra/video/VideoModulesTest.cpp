/*
 * Runs whole lessons made of video modules and checks when the film plays, pauses, fails or is
 * skipped, and how the lesson then ends. Most tests run once for each of three module types, whose
 * name is both the test parameter and the module that Add puts into the lesson. Two of them are
 * "plain" and say a start sentence first; the interactive one goes straight to its film.
 * Expectations branch on that difference through IsPlain.
 */
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "tests/nimbra/video/VideoTest.h"

namespace nimbra {
namespace {

class VideoModulesTest : public VideoTest, public testing::WithParamInterface<std::string> {
 protected:
  // Without a video the module still has both sentences, so a test can tell from a spoken "bye"
  // that it was passed through.
  void Add(bool withVideo = true) {
    Json module{{"start_sentence", Lines({"look"})}, {"end_sentence", Lines({"bye"})}};
    if (withVideo) module["video"] = kVideo;
    AddModule(GetParam(), module);
  }

  bool IsPlain() const { return GetParam() != "VideoClassModule"; }
  VideoPlayer& Player() {
    return *Reach().object->Find(IsPlain() ? "Screen" : "Player")->Get<VideoPlayer>();
  }

  // Leaves the lesson paused, so the caller must resume it. The stage runs 30 frames a second: 4
  // seconds are 120 frames.
  void PauseFor(double seconds) {
    PauseLatch::S().PauseLesson(true);
    Frames(seconds * 30);
  }
};

TEST_P(VideoModulesTest, TheVideoPlaysBetweenTheSentencesAndNeverBehindAPause) {
  Add();
  VideoPlayer& player = Player();
  PauseFor(4);  // while it loads
  EXPECT_LE(player.Frame(), IsPlain() ? 0 : 10);
  PauseLatch::S().ResumeLesson();
  Frames(2);
  // The plain modules are still at their start sentence here, so only the interactive film is
  // running.
  EXPECT_EQ(player.IsPlaying(), !IsPlain());

  ASSERT_TRUE(PlayUntil([&] { return player.Time() >= 2; }));
  EXPECT_EQ(LessonRoom::S().IsReviewModule(), IsPlain());
  Touch(Vec2(480, 400));
  Play(0.5);
  Shot(GetParam());
  const double time = player.Time();
  PauseFor(2);
  if (IsPlain()) {
    PauseLatch::S().ResumeLesson();
    // No frame runs between the resume and this pause, so the film keeps the time that is compared
    // below. Ending the second pause must not restart a film that was paused by itself.
    player.Pause();
    PauseFor(1);  // an interruption
    PauseLatch::S().ResumeLesson();
    Frames(30);
    EXPECT_FALSE(player.IsPlaying()) << "the child has paused it, and may have gone";
    LessonManager::S().OnPauseBtnClick();
  }
  EXPECT_EQ(player.Time(), time);
  PauseLatch::S().ResumeLesson();
  // What is left of the ten-second film: stopped at 2.5, it needs about 7.5 seconds more before
  // the end sentence.
  EXPECT_NEAR(AwaitClip("bye"), 10 - time, 0.3);
  EXPECT_FALSE(LessonRoom::S().IsReviewModule());
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Said(), IsPlain() ? (Texts{"look", "bye"}) : Texts{"bye"});
}

TEST_P(VideoModulesTest,
       WithoutAVideoTheLessonGoesOnAndABrokenOneEndsItOnlyInTheInteractiveModule) {
  Add(false);
  Add();
  Publish("films/a.mp4", "no film");
  AddModule("WhatIsThisModule");
  // A plain module passes over the broken film and still says "bye", hence two. The interactive
  // one ends the lesson there, so its only "bye" comes from the module without a video.
  EXPECT_EQ(PlayLesson(), IsPlain() ? "0" : "-3");
  EXPECT_EQ(std::ranges::count(Said(), "bye"), IsPlain() ? 2 : 1);
}

TEST_P(VideoModulesTest, ALessonWhoseOnlyFilmFailsIsNotDone) {
  Add();
  Publish("films/a.mp4", "no film");
  EXPECT_EQ(PlayLesson(), "-3");
  EXPECT_EQ(host.Count("CourseEnd"), 0);
}

TEST_P(VideoModulesTest, ASkippedModuleFallsSilentAtOnce) {
  Add();
  Add();
  VideoPlayer& player = Player();
  ASSERT_TRUE(PlayUntil([&] { return player.Time() >= 2; }));
  const Ref<LessonModule> first = Running();
  LessonManager::S().ForceNextModule_OnDebugBtnDown();
  EXPECT_FALSE(player.IsPlaying());
  // The reference turns empty once the skipped module is destroyed. Only then is it certain that
  // its "bye" will not come, and the second module has not reached its own yet.
  ASSERT_TRUE(PlayUntil([&] { return !first; }));
  EXPECT_EQ(std::ranges::count(Said(), "bye"), 0);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(VideoTest, TheInteractiveModuleNeverGoesBackToItsFirstPicture) {
  AddModule("VideoClassModule", {{"video", kVideo}});
  const auto& player = *Reach().object->Find("Player")->Get<VideoPlayer>();
  const Ref<SceneObject> film = Running()->object->Find("Film");
  double time = 0;
  // The reference is tested first because the film's object may be destroyed along with its
  // module.
  for (; film && film->IsShown(); Frames()) {
    ASSERT_GE(player.Time(), time);
    time = player.Time();
  }
  // Also proves that the loop ran: had the film never been shown, the time would still be 0.
  EXPECT_NEAR(time, 10, 0.5);
}

// The module names serve as test name suffixes, which works because they hold letters only.
INSTANTIATE_TEST_SUITE_P(All, VideoModulesTest,
                         testing::Values("StartVideoModule", "VocabReviewVideos",
                                         "VideoClassModule"),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace nimbra

// Mischief and damage in the video classes, the challenges and the rankings.
#include <gmock/gmock.h>

#include "engine/io/Format.h"
#include "engine/media/VideoPlayer.h"
#include "engine/ui/Input.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/video/course/VideoCourse.h"
#include "nimbra/video/older/VideoClassManager.h"
#include "nimbra/video/player/InteractiveVideo.h"
#include "tests/nimbra/lesson/chaos/PrankTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

// Plays sample courses while pranks strike at them. CheckPauses looks at the screen in the cleanup
// phase of the stage, and each newly recorded event counts as a sign of life. The pranks stay the
// same for films and quizzes; some look for a film first and otherwise turn to the pause panel.
class CourseMischiefTest : public PrankTest {
 protected:
  CourseMischiefTest() {
    Stage::Current().At(Phase::Cleanup).Add(this, [this] {
      CheckPauses();
      // The list of calls can become shorter between two looks. If heard_ is 40 and only 3 calls
      // are left, it drops to 3 and goes on from there, instead of waiting for the list to pass 40
      // again.
      for (heard_ = std::min(heard_, host.calls.size()); heard_ < host.calls.size(); ++heard_) {
        if (host.calls[heard_].method == "RecordNimbraEvent") SignOfLife();
      }
    });
  }

  // The seed picks among the samples of these types, and each meets every child in turn.
  Json SampleOfType(const std::set<std::string>& types) {
    const std::vector<std::string> names = SamplesOfType(types);
    return ReadSample("lessons/" + names[TakeTurns(names.size())] + ".json");
  }

  // With `leaves`, the ways out are mixed in among the pranks, so the run may end early; without
  // it the course is expected to reach an end of its own.
  std::string PlayWithMischief(const Json& course, const std::string& type, bool leaves) {
    Begin(course, false, type);
    return leaves ? PlayFits(pranks_, waysOut_) : PlayFits(pranks_);
  }

  // Each point's first award, by the point's name; a class that is continued keeps them.
  void CountAwards() {
    const std::vector<HostCall> resumed = host.Heard("ResumeCourse");
    // Only a first argument of 1 continues the class. Without a ResumeCourse call, or with another
    // value, the class starts over and the earlier awards no longer count.
    if (resumed.empty() || resumed[0].Int(0) != 1) awards.clear();
    std::string point;
    for (const HostCall& call : host.Heard("RecordNimbraEvent")) {
      const auto code = static_cast<E_DATA_TYPE>(call.Int(0));
      const Json report = ParseJson(call.Text(1)).value_or(Json());
      // Creates the entry with 0 stars even if none follow, so the size of the map is the number
      // of points asked. Star reports carry no name here and go to the point started last.
      if (code == E_DATA_TYPE::ModuleStart) awards[point = TextOf(Member(report, "ModuleName"))];
      // Later awards are ignored once there is one: 2 stars followed by 3 remain 2.
      if (code == E_DATA_TYPE::StarOfPage && awards[point] == 0)
        awards[point] = IntOf(Member(report, "StarNumber"));
    }
  }

  std::map<std::string, int> awards;

 private:
  static InteractiveVideo* Video() { return World::Current().Find<InteractiveVideo>(); }

  // The very frame in which the film has crossed a point's time.
  void AwaitATenderMoment() override {
    // Held as a Ref, since the class may be left while this waits; the watch then ends at once.
    const Ref<InteractiveVideo> video = Video();
    if (!video) return;
    const auto next = std::ranges::find_if(video->ClassInteractions, [&](const auto& point) {
      return point->InteractionTime > video->ClassVideoPlayer->Time();
    });
    if (next == video->ClassInteractions.end()) return;
    // The point's time is copied, so the watch needs neither the iterator nor the list while the
    // film goes on.
    WatchUntil([video, time = (*next)->InteractionTime] {
      return !video || video->ClassVideoPlayer->Time() >= time;
    });
  }

  void CheckPauses() {
    if (const InteractiveVideo* video = Video()) {
      // A film that stands still may have any panel in front of it; the rules below hold only
      // while it plays.
      if (!video->ClassVideoPlayer->IsPlaying()) return;
      EXPECT_FALSE(video->object->Get<VideoCourse>()->ExitPanel->IsActive())
          << "it plays behind the exit question";
      // Only a VideoClassManager must stop for an exercise, hence the cast.
      EXPECT_FALSE(dynamic_cast<const VideoClassManager*>(video) && video->InteractionIsShowing())
          << "it plays behind an exercise";
    } else if (WeeklyQuizBase::Current()) {
      // Holds both ways: an open panel needs stopped time, and stopped time needs an open panel.
      EXPECT_EQ(UIManager::TryGetUI<PausePanel>() != nullptr, Now().scale == 0);
    }
  }

  // Only a replayed class ends twice.
  void CheckReports() const override {
    // Each logged replay allows one more end, so two replays allow three.
    EXPECT_LE(host.Count("CourseEnd"), 1 + Logged("Video Replay!"));
    // A class that was left owes no end; one that exits as done owes at least one.
    if (standIn->exitCode == ExitCode::Done) EXPECT_GE(host.Count("CourseEnd"), 1);
  }

  // The buttons lie on a panel that Escape brings up, so it gets a moment to appear before the
  // touch.
  void Press(const std::string& button) {
    Service<Input>().PressKey(Key::Escape);
    Watch(15);
    Touch(button);
  }

  void StopTheFilm() {
    const Ref<InteractiveVideo> video = Video();
    if (!video) return Touch("bt_pause");
    video->VideoControlPanel->PauseVideo();
    // Plays on by itself after a gap. The class may be gone by then, so the Ref is tested again.
    Later(Gap(), [video] {
      if (video) video->VideoControlPanel->ResumeVideo();
    });
  }

  // Where the film stands, so it only stops, until the other hand plays it on.
  void HoldTheTimeBar() {
    const Ref<InteractiveVideo> video = Video();
    if (!video) return;
    if (!video->VideoControlPanel->IsShown()) video->ShowControlPanel();
    Watch(2);
    // The film may have been left during the two steps of watching, so it is asked for again
    // before its handle is looked up.
    const SceneObject* handle = video ? video->object->Find("Seek/Handle") : nullptr;
    if (handle && ReachablePoint(*handle)) RestOn({handle->Parent(), ScreenCenter(*handle)});
  }

  const std::vector<Prank> pranks_{
      {"pause button", [this] { StopTheFilm(); }},
      {"go on", [] { Touch(Video() ? "Exit/Yes" : "PausePanel/Resume"); }},
      {"a thumb on the time bar", [this] { HoldTheTimeBar(); }},
      backKey,
      background,
      notice,
      otherScreen,
      anotherFinger,
      anotherFinger,
      noEffects,
      {"skip", [this] { Press("PausePanel/Skip"); }},
      {"hear it", [] { Touch("Bt_read"); }},
  };
  // Added to the pranks only when a run may be left.
  const std::vector<Prank> waysOut_{
      {"leave",
       [this] {
         // The first press may have ended a pause.
         for (int press = 0; press < 2; ++press) Press(Video() ? "Exit/No" : "PausePanel/Leave");
       }},
      hostEndsIt,
      liveClass,
  };

  size_t heard_ = 0;  // of the host's calls
};

TEST_P(CourseMischiefTest, AVideoClassIsLeftAnyhowThenAsksEveryPointAndLosesNoStar) {
  const Json course = SampleOfType({"4", "7"});
  const std::string type = UsualType(course);
  // This run may be left or reach its end; the next one has no way out and must end with "0".
  // Awards are counted after each, so the points of a continued class add up over both.
  ASSERT_THAT(PlayWithMischief(course, type, true), testing::AnyOf("-6", "-9", "0"));
  CountAwards();
  ASSERT_EQ(PlayWithMischief(course, type, false), "0");
  CountAwards();

  int stars = 0;
  for (const auto& [point, award] : awards) stars += award;
  // The last total reported must be the sum of the first awards, so repeating a point neither adds
  // stars nor costs any.
  EXPECT_EQ(IntOf(Member(Reports(E_DATA_TYPE::TotalStar).back(), "StarNumber")), stars);
  // Whoever touches the time bar may seek past a point.
  if (Logged("/Seek") == 0)
    EXPECT_EQ(std::ssize(awards), Count(Member(course, "config", "lessons")));
}

TEST_P(CourseMischiefTest, QuizzesAreLeftAnyhowThenPlayedToTheirReport) {
  const Json course = SampleOfType({"3", "8"});
  const std::string type = UsualType(course);
  ASSERT_THAT(PlayWithMischief(course, type, true), testing::AnyOf("-6", "-9", "0"));
  ASSERT_EQ(PlayWithMischief(course, type, false), "0");

  // A module that was started must also have ended, even if it was skipped.
  EXPECT_EQ(Reports(E_DATA_TYPE::ModuleStart).size(), Reports(E_DATA_TYPE::ModuleEnd).size());
  EXPECT_EQ(Reports(E_DATA_TYPE::QuitLesson).size(), 1);
}

TEST_P(CourseMischiefTest, ADamagedCourseIsRefusedOrPlayedToItsEnd) {
  Json course = SampleOfType({"3", "4", "7", "8"});
  // Read before the damage is done, so the course is still started as the kind it was.
  const std::string type = UsualType(course);
  SCOPED_TRACE(TextOf(Member(course, "id")));
  // The damage is done inside this line, not only noted: the course is changed here, and the text
  // that comes back is added to the message of a failure.
  SCOPED_TRACE(Damage(course, 6));
  // A ranking lasts as long as it says.
  if (IntOf(Member(course, "time_limit")) == INT_MAX) course["time_limit"] = 600;
  const std::string code = PlayWithMischief(course, type, false);
  RecordProperty("exit", code);
  EXPECT_THAT(code, testing::AnyOf("0", "-2", "-3", "-4"));
  // Only "-4" goes on to the check that no answers were reported; the other codes need nothing
  // more.
  if (code != "-4") return;
  for (const E_DATA_TYPE answer :
       {E_DATA_TYPE::ReviewReadPickIt, E_DATA_TYPE::ReviewWordSayIt, E_DATA_TYPE::ReviewPickIt,
        E_DATA_TYPE::ReviewMatchIt, E_DATA_TYPE::ReviewReadSayIt})
    EXPECT_THAT(Reports(answer), testing::IsEmpty()) << "a question was asked";
}

// Each test runs once for every seed. The seed becomes part of the test's name, so a failing one
// can be run again by itself.
INSTANTIATE_TEST_SUITE_P(Seeds, CourseMischiefTest, testing::ValuesIn(Seeds(16)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace nimbra

/*
 * Plays lessons while random pranks disturb them, and checks that each still ends with an accepted
 * exit code, without exceptions and without a double award. A run alternates fits of pranks with
 * pauses in which the lesson must show new signs of life, then reads the host's recorded calls.
 * The last fixture plays no pranks: it leaves a course in one module after another and checks
 * where the next start resumes.
 */
#include <gmock/gmock.h>

#include "engine/io/Format.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "tests/nimbra/lesson/chaos/PrankTest.h"

namespace nimbra {
namespace {

class MischiefTest : public PrankTest {
 protected:
  // The panel gets 15 frames to open. Touch() passes over what isn't there, so the prank does
  // nothing if the pause button is missing.
  void InPausePanel(const std::string& button) {
    Touch("Hud/Pause");
    Watch(15);
    Touch("PausePanel/" + button);
  }

  // Sends the bad reading now and the good one after Gap() frames, with three seconds more in half
  // the cases. The delayed call keeps only the pointers, so the texts have to outlive it, as
  // literals do. One time in three it then watches for 3 s - 4 to 3 s + 1 frames, which puts the
  // next prank close to the three-second mark.
  void Signal(const char* on, const char* bad, const char* off, const char* good) {
    host.Send(on, bad);
    Later(Gap() + Pick(2) * 3 * kSecond, [=, this] { host.Send(off, good); });
    // The very frame in which the warning runs out.
    if (Pick(3) == 0) Watch(3 * kSecond - 4 + Pick(6));
  }

  // The return is put off by up to twelve seconds, twice the longest Gap(). The lesson may have
  // ended by then, so it is looked up again before ComeBack().
  void StepOut() {
    if (!Lesson()) return;
    GoAway();
    if (InterruptManager::S().CurrentMode() != InterrupMode::faceLose)
      LessonRoom::S().CancelFaceLost();
    Later(2 * Gap(), [this] {
      if (Lesson()) ComeBack();
    });
  }

  void Darken() {
    if (Lesson()) InterruptManager::S().LightNum = 20;
    Signal("GetBrightness", "5", "GetBrightness", "80");
  }

  void LoseNetwork() {
    host.Send("NetworkStatusChange", "0");
    PlayPranks();
    // The condition never holds, so the exit is tapped again at each check until WatchUntil()
    // itself gives up. A single tap could be lost, since Touch() does nothing while the hand is
    // busy or the panel isn't there.
    WatchUntil([] {
      Touch("OfflinePanel/Exit");
      return false;
    });
  }

  void PlayPranks() {
    for (int left = 1 + Pick(6); left > 0 && !Over(); --left) PlayOneOf(pranks_);
  }

  // Fits of mischief. After each the lesson has to go on with no more help than the child's.
  std::string PlayWithMischief(const Json& course, bool leaves) {
    Begin(course, Pick(4) != 0);
    const int fits = 1 + Pick(leaves ? 8 : 16);
    // Quiet spells are longer in courses of more than four modules, so that the fits spread over
    // more of the lesson.
    const int lull = Count(Member(course, "config", "lessons")) > 4 ? 25 * kSecond : 6 * kSecond;
    for (int fit = 0; fit < fits && !Over(); ++fit) {
      Watch(Pick(2) == 0 ? Gap() : Pick(lull));
      PlayPranks();
      WatchUntil([this] { return NothingIsDue(); });
      // The count is captured after the last delayed prank has run, so only signs of life from
      // then on show that the lesson goes on.
      WatchUntil([this, before = signsOfLife] { return signsOfLife > before; });
    }
    Watch(Gap());
    if (leaves && !Over()) {
      PlayOneOf(waysOut_);
      PlayPranks();
    }
    const std::string code = Finish();
    EXPECT_EQ(Logged("Exception"), 0);
    CheckOneAwardForEachWord();
    return code;
  }

  // Never two; and a spoken answer earns one even if the host loses it.
  void CheckOneAwardForEachWord() {
    // Replays the host's calls in order. A word begins with WordInfo, which resets the count, and
    // a StarOfPage adds one. In a spoken module two WordInfo reports with no star between them
    // fail; in a pointed one they pass, because there only a second star is wrong.
    int awards = 0;
    bool isSpoken = false, isPointed = false, wordShown = false;
    for (const HostCall& call : host.Heard("RecordNimbraEvent")) {
      const auto report = static_cast<E_DATA_TYPE>(call.Int(0));
      if (report == E_DATA_TYPE::ModuleStart) {
        isSpoken = Contains(call.Text(1), "WhatIsThisModule");
        // The closing quote keeps longer names from matching; the one wanted, with _Lv0, is asked
        // for by itself.
        isPointed = Contains(call.Text(1), "PointRightPicModule\"") ||
                    Contains(call.Text(1), "PointRightPicModule_Lv0");
        wordShown = false;
      } else if (report == E_DATA_TYPE::WordInfo) {
        if (std::exchange(wordShown, true) && isSpoken) ASSERT_EQ(awards, 1);
        awards = 0;
      } else if (report == E_DATA_TYPE::StarOfPage && (isSpoken || isPointed)) {
        ASSERT_EQ(++awards, 1);
      }
    }
  }

 private:
  // PlayOneOf() picks evenly by index, so an entry listed twice comes up twice as often. The
  // pranks without braces are copied from PrankTest, whose members are built before these.
  const std::vector<Prank> pranks_{
      {"pause button", [] { Touch("Hud/Pause"); }},
      {"resume button", [] { Touch("PausePanel/Resume"); }},
      backKey,
      background,
      notice,
      otherScreen,
      anotherFinger,
      anotherFinger,
      noEffects,
      {"next", [] { Touch("Progress/Next"); }},
      {"last", [] { Touch("Progress/Last"); }},
      {"skip", [this] { InPausePanel("Skip"); }},
      {"recording mode", [this] { InPausePanel("MRecord"); }},
      {"too close", [this] { Signal("GetFaceDistice", "1,0.9", "GetFaceDistice", "1,0.3"); }},
      {"shaking", [this] { Signal("ShakeDetected", "", "ShakeRecovered", ""); }},
      {"dark", [this] { Darken(); }},
      {"dismiss", [] { Touch("InterruptPanel/Quit"); }},
      {"away", [this] { StepOut(); }},
  };
  const std::vector<Prank> waysOut_{
      {"leave", [this] { InPausePanel("Leave"); }},
      {"offline", [this] { LoseNetwork(); }},
      hostEndsIt,
      {"live class",
       [this] {
         if (LessonScene::Current()) liveClass.play();
       }},
  };
};

TEST_P(MischiefTest, ALessonIsLeftAnyhowThenPlayedToItsEndAndSoIsTheNext) {
  const Json first = Sample(GetParam()), second = Sample(GetParam() + 1);
  const auto atTheEnd = testing::AnyOf("0", "-10");
  // The way out may miss, as when its button isn't there, so the normal ends are accepted here
  // too.
  ASSERT_THAT(PlayWithMischief(first, true), testing::AnyOf("-6", "-9", atTheEnd));
  ASSERT_THAT(PlayWithMischief(first, false), atTheEnd);
  ASSERT_THAT(PlayWithMischief(second, false), atTheEnd);
}

INSTANTIATE_TEST_SUITE_P(Seeds, MischiefTest, testing::ValuesIn(Seeds(kSeedsForAllSamples)),
                         testing::PrintToStringParamName());

using ModuleMischiefTest = MischiefTest;

TEST_P(ModuleMischiefTest, AModuleGetsToItsEndWhateverIsDoneToIt) {
  const Json course = OneModuleTwice(GetParam());
  SCOPED_TRACE(TextOf(Member(course, "id")));
  EXPECT_THAT(PlayWithMischief(course, false), testing::AnyOf("0", "-10"));
}

INSTANTIATE_TEST_SUITE_P(Seeds, ModuleMischiefTest, testing::ValuesIn(Seeds(kSeedsForAllModules)),
                         testing::PrintToStringParamName());

class ContinueTest : public WatchedTest {};

// Each round starts the course, checks the module it resumes in, plays on to the module of that
// round and leaves. The round after the last module checks the start only and then lets the lesson
// finish.
TEST_P(ContinueTest, ALessonLeftInAnyModuleGoesOnFromThere) {
  const Json course = Sample(GetParam());
  const int last = Count(Member(course, "config", "lessons")) - 1;
  int expected = 0;
  for (int module = 0; module <= last + 1 && !HasFailure(); ++module) {
    Seat(ChildKind::Right);  // who neither skips nor starts over
    Begin(course);
    WatchUntil(Running);
    ASSERT_FALSE(Over());
    EXPECT_EQ(Lesson()->CurrentModuleIndex, expected);
    if (module > last) break;

    WatchUntil([&] { return Running() && Running()->lessonIndex >= module; });
    Watch(Pick(4 * kSecond));
    ASSERT_FALSE(Over());
    // Nobody comes back only to say goodbye.
    if (Running()) expected = std::min(Running()->lessonIndex, last - 1);
    // Both a restart of the app and an orderly exit must keep the place. Only the orderly one is
    // asked for its exit code.
    if (Pick(2) == 0) {
      RestartApp();
    } else {
      Lesson()->OnPauseBtnClick();
      Lesson()->RetryLesson(RetryType::Break);
      EXPECT_EQ(Finish(), "-6");
    }
  }
  EXPECT_THAT(Finish(), testing::AnyOf("0", "-10"));
  EXPECT_EQ(Logged("Exception"), 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, ContinueTest, testing::ValuesIn(Seeds(2)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace nimbra

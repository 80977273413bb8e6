#include "engine/io/Format.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/TakeRecorder.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class TakesTest : public LessonTest {
 protected:
  Puppet& Begin() {
    Define<Puppet>();
    AddModule("Puppet");
    return Reach<Puppet>();
  }
};

Routine RecordOne(TakeRecorder& takes, Take take) { co_await takes.Record(take); }

TEST_F(TakesTest, StarsFollowTheScoreAndTheTries) {
  const float pass = Const::S().RIGHT_SCORE, top = Const::S().THRESHOLD3;
  // For each answer its stars, with "!" when they fly, or "m" when it is muted.
  const std::tuple<StarRule, std::vector<float>, std::string> cases[] = {
      {{}, {top, pass}, "3!2!"},
      {{.strict = true}, {pass, pass}, "01!"},
      {{}, {-11, -11, 0.1f, -11}, "m01!0"},
      {{.tries = 3}, {0.1f, 0.1f, 0.1f, 0.1f, 0.1f, top}, "011!013!"},
      {{.tries = 1, .forgivesSilence = false}, {-11}, "1!"},
  };
  for (auto [rule, scores, expected] : cases) {
    std::string got;
    for (const float score : scores) {
      const StarRule::Verdict verdict = rule.Judge(score);
      got += (verdict.muted ? "m" : std::to_string(verdict.stars)) + (verdict.over ? "!" : "");
    }
    EXPECT_EQ(got, expected);
  }

  StarRule rule;
  rule.Judge(-11);
  // The silence just judged was muted and added no failure, so there is nothing to take back and
  // the count must stay at 0 instead of dropping to -1.
  rule.TakeBackFailure();
  EXPECT_EQ(rule.failures, 0);
}

TEST_F(TakesTest, ATakeThatWasRecordedOverIsNeverTheBest) {
  Puppet& puppet = Begin();
  TakeRecorder takes(puppet);
  const auto record = [&](int number, bool right) {
    const RoutineHandle taking = puppet.Tell(RecordOne(
        takes, {.text = "cat", .folder = Format("M/{0}/", number), .file = "f", .number = number}));
    // The answer has to wait until the microphone is listening, and the next take until this
    // routine has ended, or two takes would overlap.
    ASSERT_TRUE(PlayUntil([&] { return standIn->microphone.Waiting(); }));
    right ? standIn->microphone.SayRight() : standIn->microphone.SayWrong();
    ASSERT_TRUE(PlayUntil([&] { return !taking.Running(); }));
  };
  record(0, false);
  record(1, true);
  EXPECT_EQ(takes.Best()->number, 1);
  // Number 1 is now wrong as well. If its earlier right take still counted, it would remain the
  // best. With both wrong, number 0 comes out ahead.
  record(1, false);
  EXPECT_EQ(takes.Best()->number, 0);

  takes.SendBestPage({.id = "id", .text = "cat"});
  const UserDataManager& learner = UserDataManager::S();
  EXPECT_EQ(host.Heard("VideoGenerate").at(0).Text(0), learner.SavePath() + "/M/0/");
  EXPECT_EQ(host.Heard("Eval").at(0).Text(1),
            learner.SavePath() + "/M/0/" + learner.UserID() + "_f.wav");
}

TEST_F(TakesTest, ByHandItWaitsForTheTapHoweverLongAndThenPutsTheMicrophoneAway) {
  Puppet& puppet = Begin();
  LessonRoom::S().SetIsAuto(false);
  TakeRecorder takes(puppet);
  const RoutineHandle taking = puppet.Tell(RecordOne(takes, {.text = "cat", .file = "f"}));
  // Ninety seconds without an evaluation show that no time limit ends the take once automatic mode
  // is off.
  Play(90);
  EXPECT_EQ(host.Count("Eval"), 0);

  Tap("Begin/Button");
  ASSERT_TRUE(PlayUntil([&] { return !taking.Running(); }));
  EXPECT_EQ(host.Count("Eval"), 1);
  EXPECT_EQ(LessonPanel::OfLesson()->recoding->RState(), Recoding::State::NONE);
}

}  // namespace
}  // namespace nimbra

#include <gmock/gmock.h>

#include "nimbra/framework/Const.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/BrainProxy.h"
#include "nimbra/teacher/brain/EmotionInput.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/brain/FaceDetectInput.h"
#include "nimbra/teacher/brain/GameResultInput.h"
#include "tests/nimbra/teacher/TestClassroom.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class BrainTest : public SystemTest {
 protected:
  BrainTest() {
    Teach(R"({"feedback_positive": ["unknown", "good"], "feedback_neutral": ["so-so"],
              "feedback_negative": ["oops"], "feedback_mute": ["nod"]})");
  }
  void Teach(const std::string& module) {
    Lecture::Lesson lesson;
    auto& animojis = *lesson.mutable_config()->mutable_animojis();
    for (const char* id : {"good", "great", "super", "so-so", "oops", "nod"}) {
      // Each animoji's face clip is named after its id, so the recorded text tells which was
      // chosen. "unknown" gets none, and "good" also lists a body clip with an unmapped path;
      // neither may spoil the reaction.
      animojis[id].set_facetracking(id);
    }
    animojis["good"].add_animation_clips()->set_path("not/in/the/mapping");
    BrainExtends::InitAnimojis(*config.mutable_action_config(),
                               JsonTool::Parser<Lecture::LessonModule>(module), lesson);
  }
  void Score(float score) {
    // Doubled braces are literal ones in the format, so 0.4 gives {"all":0.4,"status":0}.
    EvalInput::S().EvalResult = Format(R"({{"all":{0},"status":0}})", score);
  }
  std::vector<std::string> Trigger() {
    BrainProxy::S().Trigger(config);
    return std::exchange(room.said, {});
  }

  TestClassroom room;
  Proto::BrainConfig config = BrainExtends::CreateConfig();
};

TEST_F(BrainTest, TheReactionFitsTheScoreAndTheModule) {
  // This lies above all three scores, and the phoneme row gives "oops" for each of them. The other
  // rows change at 0.4 and, with neutral set, again by 0.6.
  Const::S().P_THRESHOLD2 = 0.65f;
  const std::pair<Classroom::Module, std::array<const char*, 3>> rows[] = {
      //                                            0.39    0.4      0.6
      {{}, {"oops", "good", "good"}},
      {{.neutral = true}, {"", "so-so", "good"}},
      {{.neutral = true, .neutralAndNegative = true}, {"oops", "so-so", "good"}},
      {{.neutral = true, .FeedbackMute = true}, {"nod", "nod", "nod"}},
      {{.FeedbackPhoneme = true}, {"oops", "oops", "oops"}}};
  for (const auto& [module, reactions] : rows) {
    room.module = module;
    for (int i = 0; const float score : {0.39f, 0.4f, 0.6f}) {
      Score(score);
      EXPECT_THAT(Trigger(), ElementsAre(reactions[i++])) << score;
      EXPECT_EQ(room.noticed.back(), Format("score {0}", score));
    }
  }
}

TEST_F(BrainTest, WhatIsPendingIsReactedToOnceEvenWhenDisabled) {
  config.set_enabled(false);
  // The move is reported first, yet the score is answered first.
  GameResultInput::S().WrongMove();
  Score(1);
  EXPECT_THAT(Trigger(), ElementsAre("good", "oops"));
  EXPECT_THAT(Trigger(), IsEmpty());
}

TEST_F(BrainTest, WithNothingToPlayTheTurnEndsAtOnce) {
  const std::function<void()> lacks[] = {[&] { room.teacher = nullptr; }, [&] { Teach("{}"); }};
  for (const auto& lack : lacks) {
    Teacher* teacher = room.teacher;
    // The first case has no teacher and the second has her but no feedback. Both must yield an
    // empty reaction, not silence, so that the turn ends.
    lack();
    GameResultInput::S().RightMove();
    EXPECT_THAT(Trigger(), ElementsAre(""));
    Score(1);
    EXPECT_THAT(Trigger(), ElementsAre(""));
    room.teacher = teacher;
  }
}

TEST_F(BrainTest, PraiseForAScoreAvoidsTheLastTwoButForAMoveItMayRepeat) {
  Teach(R"({"feedback_positive": ["good", "great", "super"]})");
  std::vector<std::string> forScores, forMoves;
  for (int i = 0; i < 30; ++i) {
    Score(1);
    GameResultInput::S().RightMove();
    const std::vector<std::string> said = Trigger();
    forScores.push_back(said.at(0));
    forMoves.push_back(said.at(1));
  }
  for (int i = 2; i < 30; ++i) {
    // The window covers three picks, i - 2 to i, and all must differ.
    EXPECT_EQ(std::set(&forScores[i - 2], &forScores[i] + 1).size(), 3u);
  }
  // Thirty even picks from three would lack a neighbouring repeat only about eight times in a
  // million.
  EXPECT_NE(std::ranges::adjacent_find(forMoves), forMoves.end());

  Teach(R"({"feedback_positive": ["great"]})");  // what she remembers is from a longer list
  Score(1);
  EXPECT_THAT(Trigger(), ElementsAre("great"));
}

TEST_F(BrainTest, AFaceIsLostAndFoundOnlyAfterAWhile) {
  FaceDetectInput& face = FaceDetectInput::S();
  const auto report = [&](bool present, int times) {
    while (times--) face.SetFacePresent(present);
    return std::exchange(room.noticed, {});
  };
  report(false, 100);
  // One sighting starts the count afresh. Without that, the 100 reports before it and the 150
  // after it would add up to 250, well past the 151 in a row that bring the first "lost".
  report(true, 1);
  EXPECT_THAT(report(false, 150), IsEmpty());
  EXPECT_THAT(report(false, 2), ElementsAre("lost", "lost"));  // until the lesson acts
  face.IsPresentStatus = false;
  EXPECT_THAT(report(false, 5), IsEmpty());
  EXPECT_THAT(report(true, 31), ElementsAre("found"));
}

TEST_F(BrainTest, ASmileCountsWhenItIsSureAndLasts) {
  for (int i = 0; i < 9; ++i) EmotionInput::S().SetCurrentEmotion("happy", 0.6f);
  for (int i = 0; i < 9; ++i) EmotionInput::S().SetCurrentEmotion("sad", 0.9f);
  // Nine reports at 0.6 were not sure enough, and the sad ones are not announced. This one at 0.7
  // is sure, and the weak ones after it still count: four in a row stay quiet, and six have
  // brought one notice.
  EmotionInput::S().SetCurrentEmotion("happy", 0.7f);
  for (int i = 0; i < 3; ++i) EmotionInput::S().SetCurrentEmotion("happy", 0.1f);
  EXPECT_THAT(room.noticed, IsEmpty());
  for (int i = 0; i < 2; ++i) EmotionInput::S().SetCurrentEmotion("happy", 0.1f);
  EXPECT_THAT(room.noticed, ElementsAre("happy"));
}

}  // namespace
}  // namespace nimbra

/*
 * Plays the letter tracing module with simulated touches and checks what a stroke accepts, what
 * makes it start again and what each round reports. Add gives the words their roads, AwaitStroke
 * runs the lesson until a stroke can be drawn, and Follow, Lift and Trace lead one finger over its
 * points. That finger is shared state: Follow leaves it down, so until Lift the next Follow
 * continues the same touch. The last test needs no lesson and looks only at the triangles of the
 * drawn track.
 */
#include "engine/draw/Mesh.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"
#include "nimbra/modules/vocabulary/tracing/LetterStar.h"
#include "nimbra/modules/vocabulary/tracing/WriteItModule.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

// Every word is a cross: first from left to right, then downwards.
class WriteItModuleTest : public VocabularyTest {
 protected:
  // The data is filled in before the lesson runs, so a test can still change or spoil single
  // entries between this call and Reach.
  void Add(const Texts& words) {
    SetWords(words);
    for (int word = 0; word < std::ssize(words); ++word) {
      Json& data = WordData(word);
      data["write_sequence_json"] = data["write_sequence_bg"] = data["pic-cartoon-line"];
      data["word_color"] = "#FF8000";
      data["write_points"] = data["trigger_points"] =
          Json::array({Texts{"56,256", "156,256", "256,256", "356,256", "456,256"},
                       Texts{"256,56", "256,156", "256,256", "256,356", "256,456"}});
    }
    AddTalking("WriteItModule");
  }

  // The same index comes up again in the next round. Waiting for an unfinished stroke, and not
  // just for a module that takes drawing, keeps a test from going on with the one it has just
  // completed.
  LetterDraw& AwaitStroke(WriteItModule& module, int stroke) {
    SecondsUntil([&] { return !module.CanotDraw && !module.LetterDrawList[stroke]->IsFinished(); });
    Frames();
    return *module.LetterDrawList[stroke];
  }

  // Puts the finger down, or moves it on, through these road points.
  void Follow(const LetterDraw& stroke, std::initializer_list<int> points) {
    for (const int point : points) {
      const Vec2 place = ScreenCenter(*stroke._colliderList[point]);
      // Only a finger that is up presses; otherwise it moves. The frames after each point let the
      // stroke see every one of them instead of just the last.
      Service<Input>().IsDown() ? Service<Input>().Move(place) : Service<Input>().Press(place);
      Frames();
    }
  }

  // Releasing at the current position adds no movement, so the stroke is left exactly where Follow
  // ended.
  void Lift() {
    Service<Input>().Release(Service<Input>().Position());
    Frames();
  }

  // The stroke has to be finished while the finger is still on the fifth point; the lift comes
  // after the check and plays no part in it.
  void Trace(const LetterDraw& stroke) {
    Follow(stroke, {0, 1, 2, 3, 4});
    EXPECT_TRUE(stroke.IsFinished());
    Lift();
  }

  std::vector<bool> Rounds() const {
    return Reported<bool>(E_DATA_TYPE::FlipItSecond, "IsCorrect");
  }
};

TEST_F(WriteItModuleTest, AStrokeBeginsAgainWhenTheFingerLiftsOrStrays) {
  Add({"t"});
  auto& module = Reach<WriteItModule>();
  Trace(AwaitStroke(module, 0));
  EXPECT_EQ(module.GetLetterColor(), Color::FromBytes(255, 128, 0));
  EXPECT_FALSE(module.LetterDrawList[1]->object->IsActive());

  LetterDraw& second = AwaitStroke(module, 1);
  // A reference to the live points, so each check below sees what the touch before it has added or
  // cleared.
  const std::vector<Vec2>& track = second.DrawGrphic->points.Points;
  Follow(second, {0, 1});
  EXPECT_EQ(track.size(), 2);
  Lift();
  EXPECT_EQ(track.size(), 0);
  Follow(second, {0, 1, 4});  // too far from the third
  EXPECT_EQ(track.size(), 0);
  // The finger has stayed down since the stray, so these are moves: going back to point 0 is
  // enough to begin again. In all it passes 0, 2, 2, 1, 2, 3, 4, and only the last of them may
  // finish the stroke.
  Follow(second, {0, 2, 2});  // near enough, but the second is left out
  Follow(second, {1, 2, 3});
  EXPECT_FALSE(second.IsFinished());
  Follow(second, {4});
  EXPECT_TRUE(second.IsFinished());

  // A finger that has stayed down does not begin the next stroke.
  LetterDraw& first = AwaitStroke(module, 0);
  Follow(first, {0, 1});
  EXPECT_EQ(first.DrawGrphic->points.Points.size(), 0);
}

TEST_F(WriteItModuleTest, AQuickStrokeCountsThoughItHasFewerFramesThanTheRoadHasPoints) {
  Add({"t"});
  Texts road;
  // From 56 to 456 in steps of 20 makes 21 points, 0 to 20. The finger is seen at six of them and
  // lifts at 18, so the last two are not touched at all.
  for (int x = 56; x <= 456; x += 20) road.push_back(Format("{0},256", x));
  WordData(0)["write_points"][0] = road;
  LetterDraw& stroke = AwaitStroke(Reach<WriteItModule>(), 0);
  Follow(stroke, {0, 3, 6, 9, 12, 15});
  EXPECT_FALSE(stroke.IsFinished());
  Service<Input>().Release(ScreenCenter(*stroke._colliderList[18]));  // still moving as it lifts
  Frames();
  EXPECT_TRUE(stroke.IsFinished());
  EXPECT_TRUE(stroke.WasWrittenOnce());
}

TEST_F(WriteItModuleTest, TouchesDuringAPauseNeitherTraceNorSpoilAStroke) {
  Add({"t"});
  LetterDraw& stroke = AwaitStroke(Reach<WriteItModule>(), 0);
  // The pause needs frames to take effect before the first touch. Without it these touches would
  // finish the stroke, and a lift halfway would count as a slip.
  PauseLatch::S().PauseLesson(true);
  Frames();
  Follow(stroke, {0, 1, 2, 3, 4});
  Lift();
  EXPECT_FALSE(stroke.IsFinished());
  EXPECT_TRUE(stroke.WasWrittenOnce());
}

TEST_F(WriteItModuleTest, TheFriendShowsAChildWhoWaitsEveryEightSecondsHowTheStrokeGoes) {
  Add({"t"});
  auto& module = Reach<WriteItModule>();
  const SceneObject& pencil = *module.Friend->object;
  const Vec3 home = pencil.LocalPosition();
  const auto isAway = [&] { return glm::distance(pencil.LocalPosition(), home) > 100; };
  const auto goesHome = [&] { return SecondsUntil([&] { return !isAway(); }); };
  AwaitStroke(module, 0);
  EXPECT_NEAR(SecondsUntil(isAway), 0.9, 0.2);  // the child may begin at once
  Play(0.5);
  EXPECT_LT(pencil.LocalScale().x, 0.8f);  // all of it fits above the letter
  const double shown = goesHome();
  // Half a second has been played since the pencil left, so the rest of the showing plus the wait
  // comes to 7.5 s: the 8 s run from one start to the next.
  EXPECT_NEAR(shown + SecondsUntil(isAway), 8 - 0.5, 0.2);

  // It gives way to a finger, also to one that misses the letter.
  Service<Input>().Press(ScreenCenter(*module.object));
  EXPECT_LT(goesHome(), 0.5);
  Lift();
  // The touch has restarted the wait, so the full 8 s pass again.
  EXPECT_NEAR(SecondsUntil(isAway), 8, 0.6);
  Trace(*module.LetterDrawList[0]);
  Play(0.2);
  const LetterDraw& stroke = *module.LetterDrawList[0];
  EXPECT_EQ(stroke.DrawGrphic->points.Points.back(),
            Vec2(stroke.StarGoList.back()->object->LocalPosition()));

  AwaitStroke(module, 1);
  EXPECT_NEAR(SecondsUntil(isAway), 0.9, 0.2);
  Trace(*module.LetterDrawList[1]);
  // Each stroke of the first round is shown after about 0.9 s. In the second round the child has
  // seen them, so the pencil stays at home until 8 s have passed.
  AwaitStroke(module, 0);  // of the second round
  EXPECT_FALSE(isAway());
  EXPECT_NEAR(SecondsUntil(isAway), 8, 0.3);
}

TEST_F(WriteItModuleTest, EachRoundReportsWhetherItWasWrittenInOneGo) {
  Add({"t"});
  auto& module = Reach<WriteItModule>();
  for (const bool slips : {true, false}) {
    Trace(AwaitStroke(module, 0));
    LetterDraw& second = AwaitStroke(module, 1);
    // One touch on the first point and a lift is enough of a slip. It happens in the first round
    // only, hence false, then true.
    if (slips) {
      Follow(second, {0});
      Lift();
    }
    Trace(second);
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Rounds(), (std::vector{false, true}));
  EXPECT_EQ(Transcript(), "start t-normal great t-normal great end");
  EXPECT_EQ(Stars().size(), 0);
}

TEST_F(WriteItModuleTest, WordsThatCannotBeTracedAreLeftOutAndMissingStarsEndIt) {
  // The first four words each lack something and are passed over. "good" is played twice in spite
  // of its unreadable colour. "short" has trigger points for one stroke of two, which ends the
  // lesson, so "late" is not heard either.
  Add({"skipped", "plain", "empty", "garbled", "good", "short", "late"});
  WordData(0)["choose_pic"] = "N";
  WordData(1).erase("write_sequence_json");
  WordData(2)["write_points"][1] = Json::array();
  WordData(3)["trigger_points"][0][2] = "12;x";
  WordData(4)["word_color"] = "orange";
  WordData(5)["trigger_points"].erase(1);
  Seat(ChildKind::Wrong);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), "start good-normal great good-normal great end");
  EXPECT_EQ(Rounds(), (std::vector{false, false}));
}

TEST_F(WriteItModuleTest, TheTrackCoversWhatLiesWithinHalfItsWidth) {
  auto* line = SceneObject::Make("Line")->Add<DrawImageGraphic>();
  line->InitDate(40, 10, kBlack);
  // A point is inside a triangle when it lies on the same side of all three edges. The signs then
  // add up to 3 or -3, whichever way the corners run; a point on an edge adds a 0 and does not
  // count.
  const auto covers = [&](Vec2 point) {
    Mesh mesh;
    line->BuildMesh(mesh);
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      int turns = 0;
      for (size_t k = 0; k < 3; ++k) {
        const Vec2 a = mesh.vertices[mesh.indices[i + k]].position;
        const Vec2 b = mesh.vertices[mesh.indices[i + (k + 1) % 3]].position;
        turns += glm::sign((b - a).x * (point - a).y - (b - a).y * (point - a).x);
      }
      if (std::abs(turns) == 3) return true;
    }
    return false;
  };

  line->add({0, 0});
  EXPECT_FALSE(covers({1, 2}));
  // The last point is added twice, so the track also has a segment without length, which must not
  // spoil the mesh.
  for (const Vec2 point : {Vec2(100, 0), Vec2(100, 100), Vec2(100, 100)}) line->add(point);
  // Half of the width 40 is 20. (112,-13) is about 17.7 from the corner (100,0) and is covered,
  // while (117,-17) below is about 24 away and is not: corners and ends are round.
  for (const Vec2 point :
       {Vec2(-17, 3), Vec2(50, 18), Vec2(50, -18), Vec2(112, -13), Vec2(103, 117)})
    EXPECT_TRUE(covers(point)) << point.x << "," << point.y;
  for (const Vec2 point : {Vec2(-17, 17), Vec2(50, 22), Vec2(117, -17), Vec2(100, 122)})
    EXPECT_FALSE(covers(point)) << point.x << "," << point.y;
}

}  // namespace
}  // namespace nimbra

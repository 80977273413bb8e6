/*
 * Steps a stage forward and compares what tweens and curves yield with values worked out by hand.
 * Typically a test starts tweens on the fixture's `card`, lets time pass with Play (in seconds) or
 * Frames, and reads the card back; `ends` counts the finishes reported through Then. Easing is
 * linear unless a test restarts the stage, so the expected values are plain proportions of start
 * and goal. Curves need no stage and are evaluated directly.
 */
#include "engine/draw/Canvas.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Curve.h"
#include "engine/motion/Tween.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

class TweenTest : public StageTest {
 protected:
  TweenTest() { SetDefaultEase(Ease::Linear); }

  Tween Slide(float x, float seconds) { return Tween::MoveLocal(card, {x, 0, 0}, seconds); }
  Tween Counted(Tween tween) {
    return tween.Then(this, [this] { ++ends; });
  }
  float X() const { return card->LocalPosition().x; }
  float Angle() const { return card->LocalEuler().z; }

  SceneObject* card = SceneObject::Make("Card");
  int ends = 0;
};

TEST_F(TweenTest, EasingsHaveTheirWellKnownShapes) {
  // Where an easing mirrors itself about its middle, the columns add up to 1: inOutQuad has 2 *
  // 0.25 * 0.25 = 0.125 and 1 - 0.125 = 0.875. The back and elastic rows go below 0 or above 1, so
  // Eased must not clamp its result.
  const struct {
    const char* name;
    float atQuarter, atThreeQuarters;
  } cases[] = {
      {"smooth", 0.156, 0.844},    {"inSine", 0.076, 0.617},     {"outSine", 0.383, 0.924},
      {"inOutSine", 0.146, 0.854}, {"outQuad", 0.438, 0.938},    {"inOutQuad", 0.125, 0.875},
      {"outExpo", 0.823, 0.994},   {"inBack", -0.064, 0.183},    {"outBack", 0.817, 1.064},
      {"inOutBack", -0.1, 1.1},    {"outElastic", 0.912, 1.006}, {"outBounce", 0.473, 0.973},
  };
  for (const auto& [name, atQuarter, atThreeQuarters] : cases) {
    EXPECT_NEAR(Eased(*EaseNamed(name), 0.25f), atQuarter, 1e-3) << name;
    EXPECT_NEAR(Eased(*EaseNamed(name), 0.75f), atThreeQuarters, 1e-3) << name;
  }
  EXPECT_EQ(EaseNamed("hold"), Ease::Hold) << "the table is in the order of the enumeration";
}

TEST_F(TweenTest, EndsOnceExactlyAtItsGoalAndOnTimeAndStandsStillInAPause) {
  Counted(Slide(0.7f, 0.5f));
  Frames(14);
  SetTimeScale(0);
  Play(2);
  // Half a second takes 15 frames of 1/30 s. The 14 before the pause count, the two seconds within
  // it do not.
  EXPECT_NEAR(X(), 0.7 * 14 / 15, 1e-5);
  EXPECT_EQ(ends, 0);
  SetTimeScale(1);
  Frames(1);
  // Compared exactly, since the last step has to land on the goal itself and not on a rounded sum
  // near it.
  EXPECT_EQ(X(), 0.7f);
  Play(1);
  EXPECT_EQ(ends, 1);
}

TEST_F(TweenTest, TheDefaultEasingIsTheOneAtItsMaking) {
  // The restart undoes the fixture's linear easing, hence also the new card. After a quarter of
  // its time the slide is at 82.3, outExpo's 0.823 of 100, while the scale made after the switch
  // is at 1 + 100 * 0.146 = 15.6.
  Restart(DefaultOptions());
  card = SceneObject::Make("Card");
  Slide(100, 2);
  SetDefaultEase(Ease::InOutSine);
  Tween::Scale(card, 101, 2);
  Play(0.5);
  EXPECT_NEAR(X(), 82.3, 0.1);
  EXPECT_NEAR(card->LocalScale().x, 15.6, 0.1);
}

TEST_F(TweenTest, FromJumpsAtOnceButADelayLeavesTheTargetAlone) {
  Tween::Scale(card, 0, 1).After(1).From();
  EXPECT_EQ(card->LocalScale().x, 0);
  // The start is read when the delay is over, not here: the card is put at 50 meanwhile, so
  // halfway through it is at (50 + 100) / 2 = 75.
  Slide(100, 1).After(1);
  Play(0.5);
  card->SetLocalPosition({50, 0, 0});
  Play(1);
  EXPECT_NEAR(X(), 75, 1e-2);
  EXPECT_NEAR(card->LocalScale().x, 0.5, 1e-3);
}

TEST_F(TweenTest, WhatMovesOnACanvasArrivesAlsoWhenTheScreenChangesItsShapeOnTheWay) {
  SceneObject* page = SceneObject::Make("Page");
  page->Add<Canvas>();
  SceneObject* place = SceneObject::Make("Place", page);
  card->SetParent(page);
  for (SceneObject* each : Refs<SceneObject>{card, place})
    each->SetAnchors({0.75f, 0.5f}, {0.75f, 0.5f});
  place->SetAnchoredPosition({100, 50});

  // Changes the screen's shape on each call, halfway through a tween of one second. Both objects
  // are anchored at three quarters of the width, so the goal given beforehand is no longer where
  // `place` ends up.
  const auto arrive = [&] {
    Play(0.5);
    stage->SetScreenSize(stage->ScreenSize().x == 1024 ? glm::ivec2(1680, 720)
                                                       : glm::ivec2(1024, 768));
    Play(1);
    return glm::distance(card->Position(), place->Position());
  };
  Tween::Move(card, place->Position(), 1);
  EXPECT_LT(arrive(), 0.01f);
  Tween::Move(card, Vec3(0), 1).From();
  EXPECT_LT(arrive(), 0.01f);
  Tween::MoveBy(card, {1, 0, 0}, 1);
  // Starts at 0.6 s, after the change of shape at 0.5 s, with a goal taken before it.
  Tween::Move(card, place->Position(), 0.2f).After(0.6f);
  EXPECT_LT(arrive(), 0.01f);
}

TEST_F(TweenTest, ANewTweenReplacesOnlyThatOfItsPropertyAndOnlyWhenItStarts) {
  const Tween first = Counted(Slide(300, 1));
  Tween::Rotate(card, 90, 1);
  Slide(0, 0.1f).After(0.5f);
  Play(0.5);
  EXPECT_TRUE(first.Running());
  Play(1);
  EXPECT_EQ(X(), 0);
  EXPECT_EQ(Angle(), 90);
  EXPECT_FALSE(first.Running());
  EXPECT_EQ(ends, 0);

  Counted(Slide(10, 0.3f));
  // Starts at the very moment the first one finishes, so both ends have to be counted.
  Counted(Slide(20, 0.3f).After(0.3f));
  Play(1);
  EXPECT_EQ(ends, 2) << "one that follows directly does not rob the first of its end";
}

TEST_F(TweenTest, KilledOrOrphanedItReportsNothingButLetsWaitersGoOn) {
  Image* image = card->Add<Image>();
  const Tween move = Counted(Slide(100, 1));
  const Tween fade = Counted(Tween::Fade(image, 0, 1));
  Play(0.5);
  // Stops the fade at half its way, so alpha stays at 0.5 while the slide, another property, runs
  // on.
  Tween::KillAll(card, Tween::Property::Color);
  card->SetActive(false);
  Play(0.2);
  EXPECT_NEAR(image->color.a, 0.5, 1e-3);
  EXPECT_NEAR(X(), 70, 1e-2) << "it goes on while hidden";
  card->Destroy();
  Play(1);
  EXPECT_FALSE(move.Running() || fade.Running());
  EXPECT_EQ(ends, 0);
  EXPECT_FALSE(Tween::Fade(static_cast<CanvasGroup*>(nullptr), 0, 1).From().Running());
}

TEST_F(TweenTest, TimesThatAreNoNumbersCountAsZero) {
  SceneObject* ball = SceneObject::Make("Ball");
  const Tween tween = Tween::MoveLocal(ball, {5, 0, 0}, NAN).After(NAN);
  Frames(1);
  EXPECT_TRUE(tween.Done().Completed());
  EXPECT_EQ(ball->LocalPosition().x, 5);
}

TEST_F(TweenTest, LoopsAndPingPongs) {
  float value = -1;
  // Two passes, there and back, take 2 s: at 1.2 s the value is on its way back at 8, and it
  // finishes at 0. The endless loop has begun anew and is at 2.
  Counted(Tween::Value(this, 0, 10, 1, [&](float v) { value = v; }).PingPong(2));
  const Tween endless = Slide(10, 1).Loops();
  Play(1.2);
  EXPECT_NEAR(value, 8, 1e-3);
  EXPECT_NEAR(X(), 2, 1e-3);
  Play(10);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(endless.Running());
}

TEST_F(TweenTest, TurnsTheShorterWayUnlessAskedToSpinAndShakesLeaveNoTrace) {
  card->SetLocalEuler({0, 0, 350});
  Tween::Rotate(card, 10, 1);
  Play(0.5);
  EXPECT_NEAR(Angle(), 0, 1e-2);
  Play(0.5);
  // From 10 by -720 gives -710: a relative turn keeps its full turns, where Rotate above crossed
  // only 20 degrees.
  Tween::RotateBy(card, -720, 1);
  Play(1);
  EXPECT_EQ(Angle(), -710);

  Tween::Shake(card);
  Frames(2);
  EXPECT_GT(Angle(), -700);
  // Begins while the first shake still has the card turned aside, yet must return to -710 and not
  // to that passing angle.
  Tween::Shake(card);
  Play(1);
  EXPECT_NEAR(Angle(), -710, 1e-3);
}

TEST(CurveTest, FollowsTangentsSmoothsKeysWithoutAndWraps) {
  // A key is time, value, incoming and outgoing tangent. Midway the tangents alone lift the curve:
  // (0.125 * 2 + 0.125 * 2) * 2 = 1. Past the last key its value holds.
  const Curve bulge{{0, 0, 0, 2}, {2, 0, -2, 0}};
  EXPECT_FLOAT_EQ(bulge.Evaluate(1), 1);
  EXPECT_EQ(bulge.Evaluate(5), 0);

  Curve line;
  // Keys are added out of order and must be sorted by time for the values in between to be right.
  for (float time : {3, 1, 2, 5}) line.AddKey(time, time * 10);
  EXPECT_FLOAT_EQ(line.Evaluate(1.25f), 12.5f);
  EXPECT_FLOAT_EQ(line.Evaluate(4.5f), 45);
  EXPECT_EQ(line.Evaluate(0), 10);
  // The loop spans times 1 to 5, so 0 wraps to 4 and 10 wraps to 2.
  line.wrap = Curve::Wrap::Loop;
  EXPECT_FLOAT_EQ(line.Evaluate(0), 40);
  EXPECT_FLOAT_EQ(line.Evaluate(10), 20);
}

}  // namespace
}  // namespace engine

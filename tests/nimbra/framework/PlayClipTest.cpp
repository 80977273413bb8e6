/*
 * Plays a clip through the Play routine and reads the height of the bone to see how far it has
 * come. The clip rises evenly from 0 to 1 in one second, so height equals seconds played.
 */
#include "engine/model/ModelAnimation.h"
#include "nimbra/framework/Extends.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

// A model whose clip "rise" lifts its bone by one unit in one second.
class PlayClipTest : public SystemTest {
 protected:
  PlayClipTest() {
    const ModelClip::Channel lift{
        .node = "Bone", .times = {0, 1}, .values = {Vec4(0), {0, 1, 0, 0}}};
    animation->clip = std::make_shared<ModelClip>("rise", 1, std::vector{lift});
  }

  RoutineHandle Start(const char* clip, bool useTimeScale) {
    // The namespace is spelled out because the fixture has a Play of its own that would hide the
    // routine.
    return animation->StartRoutine(nimbra::Play(animation, clip, useTimeScale));
  }
  float Height() const {
    SettlePoses();
    return bone->LocalPosition().y;
  }

  // Made before the bone, which hangs below its object.
  ModelAnimation* animation = SceneObject::Make("Model")->Add<ModelAnimation>();
  SceneObject* bone = SceneObject::Make("Bone", animation->object);
};

TEST_F(PlayClipTest, InScaledTimeItEndsALittleBeforeTheClip) {
  // A clip that does not exist leaves no routine running.
  EXPECT_FALSE(Start("missing", true).Running());
  const RoutineHandle routine = Start("rise", true);
  ASSERT_TRUE(PlayUntil([&] { return !routine.Running(); }));
  EXPECT_NEAR(Height(), 0.8, 0.04);
}

TEST_F(PlayClipTest, InRealTimeItMovesInAPauseAndALoopGoesOn) {
  SetTimeScale(0);
  Frames(1);
  const RoutineHandle once = Start("rise", false);
  Play(0.5);
  EXPECT_NEAR(Height(), 0.5, 0.04);
  Play(0.6);
  EXPECT_FALSE(once.Running());
  EXPECT_EQ(Height(), 1);

  animation->loops = true;
  const RoutineHandle loop = Start("rise", false);
  // Two whole rounds and half of a third, so the bone is again halfway up.
  Play(2.5);
  EXPECT_TRUE(loop.Running());
  EXPECT_NEAR(Height(), 0.5, 0.1);
}

}  // namespace
}  // namespace nimbra

/*
 * Moves two bubbles in a walled tank and checks where they are after some frames. The fixture
 * builds the tank from XML in pixels scaled by 0.01, so the tests speak in world units, such as -2
 * for a bubble placed at -200. Velocities and sizes are set on the bodies, and the results are
 * read from the scene objects.
 */
#include "engine/motion/Body2D.h"
#include "engine/motion/Physics2D.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

// Two bubbles, each one world unit wide, in a tank of 10 by 6.
class PhysicsTest : public StageTest {
 protected:
  PhysicsTest() { Service<Physics2D>().fixedStep = 0.025f; }

  SceneObject* tank = Screen(R"(
    <Object size="1000,600" scale="0.01">
      <Body2D shape="walls"/>
      <Body2D name="Left" at="-200,0" gravityScale="0" bounciness="1" friction="0"/>
      <Body2D name="Right" at="200,0" gravityScale="0" bounciness="1" friction="0"/>
    </Object>)");
  Body2D* left = tank->Find("Left")->Get<Body2D>();
  // The last test destroys this body and then asks whether it is gone, which a plain pointer could
  // not tell.
  Ref<Body2D> right = tank->Find("Right")->Get<Body2D>();
};

TEST_F(PhysicsTest, MovesEvenlyInEveryFrameAndFollowsCodeThatMovesIt) {
  left->SetVelocity({0, 3});
  for (int frame = 1; frame <= 10; ++frame) {
    Frames(1);
    // A frame is 1/30 s and a physics step 0.025 s, so the steps do not line up with the frames,
    // yet each frame has to show 3 / 30 = 0.1 of movement.
    EXPECT_NEAR(left->object->Position().y, frame * 0.1, 1e-3);
  }
  left->object->SetPosition({0, -2, 0});
  Frames(3);
  SetTimeScale(0);
  Play(1);
  EXPECT_NEAR(left->object->Position().y, -1.7, 0.1);
}

TEST_F(PhysicsTest, BouncesByMassAndTellsOfTheContact) {
  int contacts = 0;
  right->onContact.Add(this, [&](Body2D& other) { contacts += &other == left; });
  right->mass = 3;
  left->SetVelocity({4, 0});
  Play(1);
  EXPECT_EQ(contacts, 1);
  // With masses 1 and 3 an elastic hit turns 4 into 4 * (1 - 3) / 4 = -2 and gives the other 4 * 2
  // / 4 = 2.
  EXPECT_NEAR(left->Velocity().x, -2, 0.01);
  EXPECT_NEAR(right->Velocity().x, 2, 0.01);
}

TEST_F(PhysicsTest, WallsThatMoveTakeAlongWhatIsBetweenThem) {
  right->object->SetPosition({20, 0, 0});
  left->SetVelocity({-1, 0});
  Frames(1);
  tank->SetSize({300, 900});
  Frames(1);
  // The tank is now 3 wide, so its left wall stands at -1.5 and pushes the bubble, with its radius
  // of 0.5, to -1.
  EXPECT_NEAR(left->object->Position().x, -1, 0.1);
  left->object->SetPosition({0, 4, 0});
  Frames(1);
  tank->SetSize({1000, 600});
  Frames(1);
  EXPECT_NEAR(left->object->Position().y, 2.5, 0.1);
  EXPECT_NEAR(right->object->Position().x, 20, 0.1);  // it was outside before
}

TEST_F(PhysicsTest, AGrownBodyRestsHigherOnTheFloorAndMayBeDestroyedByAContact) {
  left->gravityScale = 1;
  left->bounciness = 0;
  Play(2);
  EXPECT_NEAR(left->object->Position().y, -2.5, 0.03);
  left->object->SetLocalScale(2);
  Play(2);
  EXPECT_NEAR(left->object->Position().y, -2, 0.03);

  right->onContact.Add(this, [this](Body2D&) { right->object->Destroy(); });
  right->SetVelocity({30, 0});
  Play(1);
  EXPECT_FALSE(right);
  EXPECT_TRUE(errors.empty());
}

}  // namespace
}  // namespace engine

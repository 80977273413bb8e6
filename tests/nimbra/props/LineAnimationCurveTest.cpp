#include "nimbra/props/LineAnimationCurve.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using LineAnimationCurveTest = SystemTest;

TEST_F(LineAnimationCurveTest, ItsMoverFollowsThePointsFacingAheadAndAClosedPathGoesRound) {
  SceneObject* top = Screen(R"(<Object>
      <LineAnimationCurve WayRoot="Way" CanMove="true" MoveItem="Bee" Speed="100"/>
      <Object name="Bee"/>
      <Object name="Way">
        <Object name="A"/><Object name="B" at="100,0"/>
        <Object name="C" at="100,100"/><Object name="D" at="0,100"/>
      </Object>
    </Object>)");
  LineAnimationCurve& path = *top->Get<LineAnimationCurve>();
  const SceneObject& bee = *top->Find("Bee");
  Play(1.5);
  EXPECT_NEAR(bee.Position().y, 50, 5);
  EXPECT_NEAR((bee.Rotation() * Vec3(0, 0, 1)).y, 1, 0.05);
  Play(3);
  EXPECT_EQ(bee.Position(), Vec3(0, 100, 0));

  path.ResetLoop();
  top->Find("Way")->SetLocalPosition({5, 0, 0});
  EXPECT_EQ(path.RoadLength, 400);
  EXPECT_LT(glm::distance(path.GetPosition(1.25f), Vec3(105, 0, 0)), 0.01);

  top->Find("D")->SetLocalPosition({0, 300, 0});  // built anew, it forgets the old seam
  path.ResetWayState();
  EXPECT_NEAR(path._loopRoadLength, 723.6, 0.1);
  EXPECT_LT(glm::length(path._positionLoopCurve.GetValue(300 / 723.6f)), 0.1);
  EXPECT_EQ(path._positionLoopCurve.GetValue(0), Vec3(100, 100, 0));

  for (const char* point : {"C", "D"}) top->Find(point)->Destroy();
  EXPECT_FALSE(path.ResetWayState());
  EXPECT_EQ(path.GetPosition(0.5f), Vec3(0));
}

}  // namespace
}  // namespace nimbra

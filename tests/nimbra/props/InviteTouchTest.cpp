#include "engine/ui/Input.h"
#include "nimbra/props/Drag_LV.h"
#include "nimbra/props/InviteTouch.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class InviteTouchTest : public SystemTest {
 protected:
  InviteTouchTest() {
    for (SceneObject* thing : Refs<SceneObject>{board, item, goal}) thing->SetSize({100, 100});
    goal->SetLocalPosition({400, 0, 0});
    item->Add<Drag_LV>();
    item->Get<Drag_LV>()->StartRoutine(InviteTouch(board, [this](int) -> Invitation {
      if (!waits) return {};
      return {item, goal};
    }));
  }

  bool Hops() const { return board->ChildCount() == 3; }
  double SecondsUntilItHops(bool hops) {
    double seconds = 0;
    for (; Hops() != hops && seconds < 20; seconds += 0.1) Play(0.1);
    return seconds;
  }

  SceneObject* board = SceneObject::Make("Board");
  SceneObject* item = SceneObject::Make("Item", board);
  SceneObject* goal = SceneObject::Make("Goal", board);
  bool waits = true;
};

TEST_F(InviteTouchTest, ItsLikenessHopsAfterSixSecondsAndEveryEightWhileTheThingStays) {
  EXPECT_NEAR(SecondsUntilItHops(true), 6, 0.5);
  Play(0.8);
  EXPECT_GT(board->Child(2)->LocalPosition().x, 50);
  EXPECT_EQ(item->LocalPosition(), Vec3(0));
  EXPECT_NEAR(SecondsUntilItHops(false) + SecondsUntilItHops(true), 8 - 0.8, 0.5);
}

TEST_F(InviteTouchTest, ATouchEndsItAndStartsTheSixSecondsAgainAndNothingHopsOutOfTurn) {
  SecondsUntilItHops(true);
  Service<Input>().Press({5, 5});
  Frames(2);
  Service<Input>().Release({5, 5});
  Frames();
  EXPECT_FALSE(Hops());
  EXPECT_NEAR(SecondsUntilItHops(true), 6, 0.5);
  SecondsUntilItHops(false);
  waits = false;
  EXPECT_GE(SecondsUntilItHops(true), 20);
}

}  // namespace
}  // namespace nimbra

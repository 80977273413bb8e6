#include <gmock/gmock.h>

#include <set>

#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/lesson/parts/IdleHelp.h"
#include "nimbra/props/GameLead.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::IsEmpty;
using testing::UnorderedElementsAre;

using GamePartsTest = OnCanvas<SystemTest>;

TEST_F(GamePartsTest, IdleHelpComesAtItsTimes) {
  const std::pair<IdleHelp, std::string> cases[] = {
      {{.remind = 8, .answer = 16}, "remind@8 answer@16 "},
      {{.remind = 4, .answer = 12, .once = true}, "remind@4 answer@12 "},
      {{.remind = 4, .showHand = 8, .answer = 13}, "remind@4 remind@8 hand@8 remind@12 answer@13 "},
      {{.remind = 7}, "remind@7 remind@14 "}};
  for (const auto& [help, expected] : cases) {
    IdleClock idle(help);
    std::string given;
    for (int frame = 1; frame <= 20 * 30; ++frame) {
      Frames();
      const IdleClock::Due due = idle.Tick();
      if (due.remind) given += Format("remind@{0} ", frame / 30);
      if (due.showHand) given += Format("hand@{0} ", frame / 30);
      if (due.answer) given += Format("answer@{0} ", frame / 30);
      if (due.answer) break;
    }
    EXPECT_EQ(given, expected);
  }
}

TEST_F(GamePartsTest, DrawsDifferentItemsAndNoMoreThanThereAre) {
  EXPECT_THAT(DrawDistinct<int>({1, 2, 2, 3, 3}, 4, {1}), UnorderedElementsAre(2, 3));
  EXPECT_THAT(DrawDistinct<int>({1, 2}, 0), IsEmpty());

  std::set<std::vector<int>> draws;
  for (int i = 0; i < 200; ++i) draws.insert(DrawDistinct<int>({1, 2, 3, 4}, 2, {4}));
  EXPECT_EQ(draws, (std::set<std::vector<int>>{{1, 2}, {1, 3}, {2, 1}, {2, 3}, {3, 1}, {3, 2}}));
}

// Numbers are alike when they end in one digit.
TEST_F(GamePartsTest, ComparesOnlyUntilItHasEnoughAndGivesTheFirstOfAll) {
  int compared = 0;
  const auto alike = [&](int one, int other) { return ++compared, one % 10 == other % 10; };
  const std::vector<int> items{1, 11, 2, 21, 3, 12, 4};
  const std::vector<int> unlike{1, 2, 3, 4, 11, 21, 12}, besideTwo{1, 3, 4, 11, 21, 2, 12};
  for (size_t count = 0; count <= items.size(); ++count) {
    EXPECT_EQ(UnlikeFirst(items, alike, count), AtMost(count, unlike));
    EXPECT_EQ(WrongFirst(22, items, alike, count), AtMost(count, besideTwo));
  }
  compared = 0;
  WrongFirst(7, Indexes(300), alike, 3);
  EXPECT_LT(compared, 20);
}

TEST_F(GamePartsTest, TheHandsBudgetLastsItsPlaysAndStoresWhatOlderVersionsDid) {
  const std::pair<HandBudget, int> cases[] = {
      {{"Once", 1, 3}, 3}, {{"Six", 6}, 6}, {{"SixFromZero", 6, 0}, 5}};
  for (const auto& [budget, stored] : cases) {
    for (int play = 0; play < 8; ++play) EXPECT_EQ(budget.Spend(), play < budget.plays) << play;
    EXPECT_EQ(Prefs().GetInt(budget.key), stored) << budget.key;
  }
}

TEST_F(GamePartsTest, TheHandShowsTheWayAndComesBackUntilItIsStopped) {
  Show(R"(<Kit.RoundButton name="From" pivot="top" at="-300,165"/>
          <Object scale="2"><Kit.Star name="To" pivot="bottom" at="150,-110"/></Object>)");
  GameLead& lead = *GameLead::Make(canvas);
  const SceneObject& hand = Named("HandParent");
  const auto secondsUntil = [&](bool shown) {
    const double start = Now().time;
    return PlayUntil([&] { return hand.IsShown() == shown; }, 20) ? Now().time - start : -1;
  };

  lead.InitPos(&Named("From"), &Named("To"), false);
  lead.StartTimeing(3);
  EXPECT_NEAR(secondsUntil(true), 3, 0.1);
  EXPECT_TRUE(Near(hand.LocalPosition(), {-300, 100}));
  EXPECT_TRUE(ReachablePoint(Named("From")));
  EXPECT_NEAR(SecondsUntil([&] { return Named("Down").IsShown(); }), 1 / 3.0, 0.07);
  EXPECT_FALSE(Named("Lifted").IsShown());
  EXPECT_NEAR(SecondsUntil([&] { return Named("Lifted").IsShown(); }), 1 / 3.0, 0.07);
  EXPECT_NEAR(secondsUntil(false), 4 / 3.0, 0.1);
  EXPECT_NEAR(secondsUntil(true), 8, 0.1);
  Play(0.5);
  Shot("tapping");

  lead.InitPos(&Named("From"), &Named("To"), true);
  lead.StartLead(1);
  Play(0.75);
  Shot("sliding");
  EXPECT_TRUE(Near(hand.LocalPosition(), {0, 0}, 50));
  EXPECT_NEAR(secondsUntil(false), 0.75, 0.15);
  EXPECT_TRUE(Near(hand.LocalPosition(), {300, -100}));

  lead.StartLead();
  lead.StopLead();
  EXPECT_EQ(secondsUntil(true), -1);

  lead.HasNextUpdate = false;
  lead.StartLead();
  secondsUntil(false);
  EXPECT_EQ(secondsUntil(true), -1);
}

TEST_F(GamePartsTest, ATouchSparklesWhereNothingElseAnswers) {
  Show(
      R"(<TouchSparkle name="Game" at="100,0" size="1200,800"><Kit.RoundButton name="Go"/></TouchSparkle>)");
  Tap("Go");
  EXPECT_EQ(Named("Game").ChildCount(), 1);

  Press(Pixel(400, -200));
  ASSERT_EQ(Named("Game").ChildCount(), 2);
  EXPECT_TRUE(Near(Named("Game").Child(1)->LocalPosition(), {300, -200}, 2));
  Play(0.2);
  Shot("sparkle");
}

}  // namespace
}  // namespace nimbra

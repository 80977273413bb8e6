/*
 * Checks what a child earns in a lesson: stars that fly to the counter, a friend who cheers, word
 * cards dealt on a pile, and the end panel with candy and experience. The tests set off a reward
 * directly and then step the clock with Play or Frames, so the durations between the checks decide
 * which stage of an animation is seen. Changing an animation's length therefore means changing
 * these numbers too.
 */
#include "engine/core/World.h"
#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Slider.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/dialogs/LessonEndPanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/FlashCardOfModuleEnding.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/widgets/decorations/FlashCard.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

// Makes the call that deals the cards public, on a module that otherwise does nothing by itself.
class Dealer : public Puppet {
 public:
  using LessonModule::ShowWordCardOnModulesEnding;
};

class RewardsTest : public LessonTest {
 protected:
  RewardsTest() {
    Define<Dealer>();
    // The card test counts on these four words and on "bird" being the last.
    SetWords({"cat", "dog", "fish", "bird"});
    AddModule("Dealer");
  }
};

TEST_F(RewardsTest, OnALongPhoneAStarPopsUpBetweenTeacherAndChildAndLandsOnTheCounter) {
  stage->SetScreenSize({1560, 720});
  Dealer& module = Reach<Dealer>();
  Play(1);
  LessonStars::S().FlyStar(1);
  Play(0.7);
  Shot("long-phone");
  const SceneObject& star = *World::Current().Find("Star1");
  const SceneObject& area = *module.object->Parent();
  const Vec2 place = area.ToLocal(star.Position());
  EXPECT_GT(place.x, area.LocalRect().max.x);  // off the module's pictures and words
  EXPECT_NEAR(place.y, 0, 60);                 // and off both faces
  // After 0.7 s the star still hangs beside the area; 0.8 s later it must have reached the
  // counter's star.
  Play(0.8);
  EXPECT_NEAR(star.Position().x, World::Current().Find("Stars")->Find("Star")->Position().x, 0.05);
}

TEST_F(RewardsTest, AFriendCelebratesOnlyTheStarsThatComeWhileItIsThere) {
  Dealer& module = Reach<Dealer>();
  // These stars fly before the owl exists. It has to stay idle through the next second, though
  // they may still be on their way.
  LessonStars::S().FlyStar(3);
  const auto& owl = *Screen(
                         "<SkeletonView skeleton='LessonModule/Friends/Owl' animation='idle'>"
                         "<LivelyFriend Joy='cheer'/></SkeletonView>",
                         module.object)
                         ->Get<SkeletonView>();
  Play(1);
  EXPECT_EQ(owl.Animation(), "idle");
  LessonStars::S().FlyStar(3);
  Frames(2);
  EXPECT_EQ(owl.Animation(), "cheer");
}

TEST_F(RewardsTest, ALessonDealsNoCardsButThoseAskedForLandOnOnePile) {
  Dealer& module = Reach<Dealer>();
  auto& fan = *World::Current().Find<FlashCardOfModuleEnding>();
  const auto cards = [&] { return fan.object->FindAllBelow<FlashCard>(); };
  module.ShowWordCardOnModulesEnding(false);
  EXPECT_FALSE(module.CardShowing);
  EXPECT_TRUE(cards().empty());

  fan.CardCount = 9;  // more than there are words, and more words than points
  module.ShowWordCardOnModulesEnding(false);
  ASSERT_EQ(cards().size(), 4u);
  Play(0.8);
  Shot("dealing");
  stage->SetScreenSize({1024, 768});
  Shot("dealing-pad");
  stage->SetScreenSize({1280, 720});
  Play(1);
  // The deal is still on after 0.8 + 1 = 1.8 s of play and over after 2.2 s.
  EXPECT_TRUE(module.CardShowing);
  Play(0.4);
  EXPECT_FALSE(module.CardShowing);
  EXPECT_EQ(cards().back()->Word->GetText(), "bird");
  for (const FlashCard* card : cards()) {
    EXPECT_LT(glm::length(card->object->LocalPosition()), 1);
    // A quaternion and its negative are the same turn, so w may be 1 or -1 for a card that lies
    // straight.
    EXPECT_NEAR(std::abs(card->object->LocalRotation().w), 1, 1e-4);
  }

  // Cleared away in the middle of a deal, they keep nobody waiting.
  module.ShowWordCardOnModulesEnding(true);
  module.HideWordCardOnModulesEnding();
  Play(1.1);
  EXPECT_FALSE(module.CardShowing);
  EXPECT_TRUE(cards().empty());
  // Any object left behind by the broken deal would raise this count.
  EXPECT_EQ(fan.object->ChildCount(), 3);
}

TEST_F(RewardsTest, TheEndPanelShowsWhatWasEarnedAndCloses) {
  Reach();
  const Ref<LessonEndPanel> panel = UIManager::S().OpenUIPanel<LessonEndPanel>();
  const SceneObject* stars = panel->object->Find("Stars");
  // Candy pushes the stars up, and they must come back to this height once the experience has been
  // raised.
  const float height = stars->Position().y;
  const auto candy = BuiltIn().Get<Sprite>("Home/Candy/0");
  panel->SetCandy({candy, candy, candy}, {4, 12});  // the third has no count
  EXPECT_GT(stars->Position().y, height + 1);
  EXPECT_EQ(panel->FindChild<Text>("Candy2/Count")->GetText(), "x 12");
  EXPECT_FALSE(panel->object->Find("Candy3/Count")->IsShown());

  const RoutineHandle raising = panel->RaiseExp(0.7f);
  Frames(9);
  // Nine frames in, the slider is on its way at 0.2; it has to end at exactly 0.7.
  EXPECT_NEAR(panel->FindChild<Slider>("Experience")->Value(), 0.2f, 0.001);
  Play(1);
  EXPECT_FALSE(raising.Running());
  EXPECT_EQ(panel->FindChild<Slider>("Experience")->Value(), 0.7f);
  EXPECT_NEAR(stars->Position().y, height, 1e-3);
  Shot("phone");

  Tap("LessonEndPanel/ButtonEnd");
  Play(0.2);
  stage->SetScreenSize({1024, 768});
  Shot("pad");
  // The panel is still there 0.2 s after the tap, and the Ref is empty 0.4 s later.
  EXPECT_TRUE(panel);
  Play(0.4);
  EXPECT_FALSE(panel);
}

}  // namespace
}  // namespace nimbra

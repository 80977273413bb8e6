/*
 * Plays the bubble game and the fire engine game as whole lessons and checks what is heard, shown,
 * starred and reported. A test sets its words first and adds the game after that, then waits for
 * an open turn and touches what is on offer. The fixture finds bubbles by the word they say, while
 * the fire engine tests take the asked word from the last question. Where a test is done with its
 * own moves, a seated child plays on to the end.
 */
#include <set>

#include "engine/io/Preferences.h"
#include "engine/motion/Physics2D.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Button.h"
#include "nimbra/games/arcade/Bubble.h"
#include "nimbra/games/arcade/BubbleCounter.h"
#include "nimbra/props/GameLead.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/fire/FireEngine.h"
#include "tests/stage/nimbra/WordGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class ArcadeGamesTest : public WordGameTest {
 protected:
  static Texts BubbleWords() {
    Texts words;
    for (const Bubble* bubble : AllShown<Bubble>()) words.push_back(bubble->Word());
    return words;
  }
  // Takes the first bubble on offer with this word, so equal bubbles are interchangeable. A bubble
  // that is no longer on offer is not found, and the test then fails with the word in its message.
  void Pop(const std::string& word) {
    for (const Answers::Move& move : desktop::OnOffer())
      if (move.object->Get<Bubble>()->Word() == word) return Touch(*move.object);
    FAIL() << "No bubble says " << word;
  }
};

TEST_F(ArcadeGamesTest, WithoutEnoughWordsEachSaysWhatItShouldAndEnds) {
  SetWords({"cat", "dog"});
  WordData(0)["choose_pic"] = WordData(1)["choose_pic"] = "n";
  Add("FireFightingGameModule");
  Add("BubbleTouchGameModule");
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "start", "end"));
  EXPECT_THAT(Stars(), IsEmpty());
}

// --- Bubbles ---

TEST_F(ArcadeGamesTest, ThreeRightPopsEndATurnAndAWrongOneIsOnlyCounted) {
  // The range sets the order of the turns: index 2 asks for fish, index 0 for cat, and 9 has no
  // word and gets no turn. Hence the two turns reported at the end.
  Add("BubbleTouchGameModule", {{"available_pages_range", {"2", "9", "0"}}});
  AwaitTurn();
  EXPECT_THAT(BubbleWords(), UnorderedElementsAre("fish", "fish", "fish", "cat", "cat"));
  EXPECT_THAT(AllShown<GameLead>(), IsEmpty());
  EXPECT_FLOAT_EQ(Service<Physics2D>().fixedStep, 0.025f);

  Pop("cat");
  Pop("fish");
  Pop("fish");  // she is still reading it
  Play(1.2);
  Pop("fish");
  // This bubble does not say fish. The third right pop has already ended the turn, so the touch
  // adds no fifth choice.
  Touch(Showing<Bubble>("fish", false));  // too late
  AwaitClip("good");
  // The question and two of the three right pops make three readings, since the second pop fell
  // into a reading that was still running.
  EXPECT_THAT(Heard(), ElementsAre("start", "fish-normal", "fish-normal", "fish-normal", "good"));
  EXPECT_THAT(Choices(E_DATA_TYPE::BubbleTouch),
              ElementsAre("cat>fish", "fish>fish", "fish>fish", "fish>fish"));

  AwaitTurn();
  EXPECT_THAT(BubbleWords(), UnorderedElementsAre("cat", "cat", "cat", "fish", "fish"));
  EXPECT_EQ(AllShown<GameLead>().size(), 1u);  // for the lesson's first word
  EXPECT_EQ(Running()->TotalStar, 3);
  Texts counters;
  for (const BubbleCounter* counter : AllShown<BubbleCounter>())
    counters.push_back(LabelOf(counter));
  // Nothing has been popped in this turn yet, so these are the counts kept from the first one:
  // three right pops and one wrong.
  EXPECT_THAT(counters, ElementsAre("x3", "x1"));

  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(Stars(), (std::vector{3, 3}));
  EXPECT_THAT(Reported(E_DATA_TYPE::PageStart, "Page"), ElementsAre("0", "1"));
}

TEST_F(ArcadeGamesTest, LeftAloneBubblesKeepMovingWithinReachAndSheRepeatsTheWord) {
  Add("BubbleTouchGameModule");
  AwaitTurn();
  // Ten looks of 5.1 seconds make 51 seconds, with one repetition in each, which gives the 1 + 10
  // readings counted below.
  for (int look = 0; look < 10; ++look) {
    const Vec3 before = AllShown<Bubble>().at(0)->object->Position();
    Play(5.1);
    EXPECT_GT(glm::distance(AllShown<Bubble>().at(0)->object->Position(), before), 0.01f);
    for (const Bubble* bubble : AllShown<Bubble>()) EXPECT_TRUE(ReachablePoint(*bubble->object));
  }
  EXPECT_EQ(std::ranges::count(Heard(), "cat-normal"), 1 + 10);
}

TEST_F(ArcadeGamesTest, APhraseWrapsInItsBubble) {
  SetWords({"hot air balloon", "strawberries and cream"});
  Add("BubbleTouchGameModule");
  AwaitTurn();
  for (const Bubble* bubble : AllShown<Bubble>()) {
    const Text& label = *bubble->object->FindBelow<Text>();
    EXPECT_EQ(label.LineCount(), 2) << label.GetText();
    const Vec2 size = label.ShownSize() * Vec2(label.object->WorldScale());
    // The diagonal is measured, not the width: a centred rectangle fits into a circle only if its
    // diagonal is shorter than the diameter. A text of 3 by 4 needs a bubble wider than 5.
    EXPECT_LT(glm::length(size), bubble->object->Size().x * bubble->object->WorldScale().x);
  }
}

// --- The fire engine ---

TEST_F(ArcadeGamesTest, AWrongButtonGoesGreyAndEachRightOneSavesAFloor) {
  Add("FireFightingGameModule");
  // A set drops duplicates, so a size of three at the end proves that no word was asked twice.
  std::set<std::string> asked;
  for (int turn = 0; turn < 3; ++turn) {
    AwaitTurn();
    const std::string word = WordHeard();
    asked.insert(word);
    const auto burns = [](const SkeletonView* view) { return view->Animation() == "fire"; };
    EXPECT_EQ(std::ranges::count_if(AllShown<SkeletonView>(), burns), 3 - turn);
    EXPECT_EQ(desktop::OnOffer().size(), 3u);

    Touch(Showing<Button>(word, false));
    EXPECT_EQ(Heard().back(), "oops");
    // The wrong button is withdrawn from the three on offer, the right one stays.
    EXPECT_EQ(desktop::OnOffer().size(), 2u);
    SceneObject& right = Showing<Button>(word);
    Touch(right);  // while she reacts
    EXPECT_EQ(Heard().back(), "good");
    Play(0.3);
    EXPECT_TRUE(right.FindAbove<FireEngine>());
  }
  EXPECT_EQ(asked.size(), 3u);
  AwaitClip("end");
  EXPECT_TRUE(Running()->object->Find("Rainbow")->IsShown());
  EXPECT_EQ(PlayToExit(), "0");
  // The default of -1 cannot be mistaken for a stored 0, so the check also fails if nothing was
  // written.
  EXPECT_EQ(Prefs().GetInt("FireFighting_Lead", -1), 0);
}

TEST_F(ArcadeGamesTest, NoWrongButtonReadsLikeTheRightOne) {
  // Two words share the text cat. Wrong buttons chosen by index alone could show cat beside cat,
  // and the child could not tell which is right.
  SetWords({"cat", "cat", "dog", "pig"});
  Add("FireFightingGameModule");
  for (int turn = 0; turn < 3; ++turn) {
    AwaitTurn();
    const auto says = [word = WordHeard()](const Button* button) {
      return LabelOf(button) == word;
    };
    EXPECT_EQ(std::ranges::count_if(AllShown<Button>(), says), 1);
    Touch(Showing<Button>(WordHeard()));
  }
}

TEST_F(ArcadeGamesTest, TheOnlyWordThatCanBeHeardSavesAllFloors) {
  for (const int word : {0, 2}) WordData(word).erase("normal_audio");
  Add("FireFightingGameModule");
  FinishWith(ChildKind::Right);
  EXPECT_EQ(TimesHeard("good"), 3);
}

TEST_F(ArcadeGamesTest, AfterSixRepetitionsAndThreeHandsTheGamePressesTheButton) {
  Add("FireFightingGameModule");
  AwaitTurn();
  const std::string word = WordHeard();
  const Ref hand = Showing<Button>(word).FindBelow<PointingHand>();
  std::vector<int> handsAt;  // by the number of the repetition
  // Nobody touches anything here. The limit of 20 clips ends the loop if the game never presses
  // the button itself.
  for (bool shown = false; Heard().back() != "good" && Heard().size() < 20; Frames()) {
    // The exchange stores the new state and returns the old one, so this holds only in the frame
    // in which the hand appears. The start clip and the first question are subtracted: five clips
    // heard mean the third repetition.
    if (!std::exchange(shown, hand->IsShowing()) && shown) handsAt.push_back(Heard().size() - 2);
  }
  EXPECT_THAT(handsAt, ElementsAre(2, 4, 6));
  EXPECT_EQ(std::ranges::count(Heard(), word + "-normal"), 1 + 6);
}

}  // namespace
}  // namespace nimbra

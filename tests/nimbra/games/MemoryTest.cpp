/*
 * Plays the memory card games through whole lessons and checks how words become cards and boards,
 * what a miss or a found pair leaves on the cards, and when the teacher and Zibbo speak. A test
 * sets the word count, adds the module and waits for the deal with Offer or Reach. It then turns
 * chosen cards with TurnUp, or lets a seated child or Pick do the playing. Results are read from
 * the cards themselves, from the reports for first and second flips, and from the clips heard.
 */
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "nimbra/games/kit/memory/MemoryCard.h"
#include "nimbra/games/kit/memory/OverGameManager.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/TurningCard.h"
#include "tests/nimbra/games/CardGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MemoryTest : public CardGameTest {
 protected:
  static bool ShowsSeenBack(MemoryCard* card) { return card->object->Find("Seen")->IsShown(); }
  static bool Pulses(MemoryCard* card) { return card->object->FindBelow<Pulse>()->Running(); }
  // Two cards share every index, and this gives the first one shown; its partner is reached
  // through TheOtherCard. The word must be on the board, since the result of the search is used
  // without a check for the end.
  static MemoryCard* CardOf(int word) {
    const std::vector<MemoryCard*> cards = AllShown<MemoryCard>();
    return *std::ranges::find(cards, word, &MemoryCard::Index);
  }
  // Waits until the card accepts a tap, then until its face is up, and gives the turn a little
  // more time to settle. A card that is already found never becomes clickable, so it must not be
  // passed here.
  void TurnUp(MemoryCard* card) {
    SecondsUntil([&] { return card->CanClick; });
    Touch(*card->object);
    SecondsUntil([&] { return card->Card->ShowsFace(); });
    Play(0.4);
  }
};

// One row of the size table: cards are those on the first board, pairsFound those of the whole
// game. Zero cards stands for a game that is not played.
struct Size {
  const char* module;
  int words, cards, pairsFound;
};
class MemorySizeTest : public MemoryTest, public testing::WithParamInterface<Size> {};

TEST_P(MemorySizeTest, TheWordsDecideTheCardsAndTheBoards) {
  const Size size = GetParam();
  SetWordCount(size.words);
  AddGame(size.module);
  // Without cards there is nothing to wait for, so the look at the board is left out.
  if (size.cards > 0) {
    Offer(true);
    Shot("dealt");
    EXPECT_EQ(std::ssize(AllShown<MemoryCard>()), size.cards);
    for (const MemoryCard* card : AllShown<MemoryCard>())  // a word or a picture, not both
      EXPECT_NE(card->object->Find("FaceWord")->IsActive(),
                card->object->Find("Picture")->IsActive());
  }
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), size.cards > 0 ? "0" : "-4");
  EXPECT_EQ(Reported<bool>(E_DATA_TYPE::FlipItSecond, "IsCorrect"),
            std::vector(size.pairsFound, true));
  // Both sentences are said in every row, even where too few words lead to "-4" and no card is
  // dealt.
  EXPECT_EQ(Said(), (Texts{"start", "end"}));
  EXPECT_THAT(Stars(), IsEmpty());
}

// Ten cards make five pairs, so "FlipCardGameModule" with six words and ten pairs plays two
// boards, while five words fill just one. Module and word count together keep the test names
// unique.
INSTANTIATE_TEST_SUITE_P(
    Games, MemorySizeTest,
    testing::Values(Size{"FlipCardGame_LV", 3, 0, 0}, Size{"FlipCardGame_LV", 4, 8, 4},
                    Size{"FlipCardGame_LV", 7, 10, 5}, Size{"FlipCardGameModule_L1", 9, 16, 8},
                    Size{"FlipCardGameModule", 3, 0, 0}, Size{"FlipCardGameModule", 5, 10, 5},
                    Size{"FlipCardGameModule", 6, 10, 10}, Size{"FlipCardGameModule", 8, 16, 16}),
    [](const auto& info) { return Format("{0}_{1}", info.param.module, info.param.words); });

TEST_F(MemoryTest, AMissTurnsBothBackWithTheirWordsAndASeenPartnerPulses) {
  SetWordCount(4);
  AddGame("FlipCardGame_LV");
  Offer(true);
  MemoryCard *dog = CardOf(1), *fish = CardOf(2);
  TurnUp(dog);
  EXPECT_EQ(Heard().back(), "dog-normal");
  // The partner has not been turned up yet, and giving its place away would spoil the search.
  EXPECT_FALSE(Pulses(dog->TheOtherCard));
  TurnUp(fish);
  EXPECT_EQ(Heard().back(), "oops");
  // Time for both cards to turn back, after which their backs show that they were seen.
  Play(0.7);
  EXPECT_TRUE(ShowsSeenBack(dog) && ShowsSeenBack(fish));
  EXPECT_FALSE(ShowsSeenBack(dog->TheOtherCard));

  // Starts with the unseen card this time. Its partner was seen and pulses; "fish" was seen too
  // but does not match, so it stays still.
  TurnUp(dog->TheOtherCard);
  EXPECT_TRUE(Pulses(dog));
  EXPECT_FALSE(Pulses(fish));
  TurnUp(dog);
  Play(1);
  EXPECT_FALSE(Pulses(dog) || dog->CanClick);
  // The first flips were "dog" and its partner, both index 1. The second flips were "fish" with 2,
  // a miss, and "dog" with 1, a match.
  EXPECT_THAT(Reported<int>(E_DATA_TYPE::FlipItFirst, "IndexNumber"), ElementsAre(1, 1));
  EXPECT_THAT(Reported<int>(E_DATA_TYPE::FlipItSecond, "IndexNumber"), ElementsAre(2, 1));
  EXPECT_THAT(Reported<bool>(E_DATA_TYPE::FlipItSecond, "IsCorrect"), ElementsAre(false, true));
}

TEST_F(MemoryTest, AWordThatWasFoundShowsWhatItMeans) {
  SetWordCount(4);
  AddGame("FlipCardGameModule");
  Offer(true);
  MemoryCard *dog = CardOf(1), *fish = CardOf(2);
  // Both halves count: the meaning has to replace the word, not appear beside it.
  const auto showsMeaning = [](MemoryCard* card) {
    return card->object->Find("Meaning")->IsShown() && !card->object->Find("FaceWord")->IsShown();
  };
  TurnUp(dog);
  EXPECT_FALSE(showsMeaning(dog));
  TurnUp(dog->TheOtherCard);
  EXPECT_TRUE(showsMeaning(dog) && showsMeaning(dog->TheOtherCard));
  TurnUp(fish);
  // Being face up is not enough, because this card's pair has not been found.
  EXPECT_FALSE(showsMeaning(fish));
}

TEST_F(MemoryTest, AClearedBoardIsEmptyAndCanBeDealtAgain) {
  SetWordCount(4);
  AddGame("FlipCardGameModule");
  Offer(true);
  OverGameManager& board = *Running()->object->FindBelow<OverGameManager>();
  MemoryCard* dog = CardOf(1);
  board.SetIconShowOrHid(false, {});
  EXPECT_THAT(AllShown<MemoryCard>(), testing::IsEmpty());
  // Looks through hidden texts as well, so the old word must really be gone and not just out of
  // sight. The card itself outlives the clearing, which keeps the pointer usable.
  for (const Text* text : dog->object->FindAllBelow<Text>()) EXPECT_NE(text->GetText(), "dog");

  // Four word indexes bring back eight cards, two for each word.
  board.SetIconShowOrHid(true, {3, 2, 1, 0});
  EXPECT_EQ(AllShown<MemoryCard>().size(), 8);
  // Asking for more cards than can be drawn throws instead of returning a shorter list.
  EXPECT_THROW(BackAList(board.Cards(), 9), std::length_error);
}

TEST_F(MemoryTest, WhenAllIsFoundTheCardsMakeRoomForTheFinale) {
  SetWordCount(4);
  AddGame("FlipCardGame_LV");
  Offer(true);
  Seat(ChildKind::Right);
  AwaitClip("end");
  EXPECT_FALSE(Running()->object->Find("Mascot")->IsShown());  // he dances in the middle instead
  Play(1);
  EXPECT_THAT(AllShown<MemoryCard>(), IsEmpty());
}

TEST_F(MemoryTest, EachGameCountsItsOwnHandAndZibboAnswersOneTap) {
  SetWordCount(4);
  // Different starting values tell the two counters apart: this module must raise the second from
  // 5 to 6 and take no notice of the first.
  Prefs().SetInt("FlipGame_LV", 6);
  Prefs().SetInt("FlipGame_LV1", 5);
  AddGame("FlipCardGameModule_L1");
  Offer(true);
  Play(0.3);
  EXPECT_TRUE(HandShows());
  EXPECT_EQ(Prefs().GetInt("FlipGame_LV1"), 6);
  TurnUp(CardOf(0));
  EXPECT_FALSE(HandShows());

  SceneObject& zibbo = *Running()->object->Find("Mascot");
  Touch(zibbo);
  EXPECT_THAT(zibbo.FindBelow<SkeletonView>()->Animation(), testing::StartsWith("touch"));
  // Long enough for the answer to the first tap to end, so "idle" afterwards shows that the second
  // tap was ignored.
  Play(3);
  Touch(zibbo);
  EXPECT_EQ(zibbo.FindBelow<SkeletonView>()->Animation(), "idle");
}

TEST_F(MemoryTest, TheTeacherKeepsTalkingAndHelpsSixSecondsAfterTheDeal) {
  SetWordCount(4);
  AddGame("FlipCardGameModule", {},
          {{"idle_sentence", Lines({"idle"})}, {"feedback_help", Lines({"help"})}});
  Reach();
  SecondsUntil([] { return !AllShown<MemoryCard>().empty(); });
  const double dealt = Now().time;
  EXPECT_GT(AwaitClip("idle"), 2);
  EXPECT_TRUE(Running()->object->FindBelow<MemoryBoard>()->Introduced());  // by Zibbo, in peace
  AwaitClip("help");
  // Dealing eight cards takes 2 + 8 * 0.2 = 3.6 seconds, and her help follows six seconds later,
  // 9.6 after the first card appeared.
  EXPECT_NEAR(Now().time - dealt, 2 + 8 * 0.2 + 6, 0.4);
  EXPECT_THAT(Heard(), ElementsAre("start", "idle", "help"));
  Play(3.3);
  EXPECT_EQ(HeardLike("idle").size(), 2);
  EXPECT_EQ(Prefs().GetInt("FlipGame"), 3);
}

TEST_F(MemoryTest, AfterABreakHerHelpWaitsUntilZibboHasExplainedTheGame) {
  SetWordCount(4);
  AddGame("FlipCardGameModule", {}, {{"feedback_help", Lines({"help"})}});
  Reach();
  SecondsUntil([] { return !AllShown<MemoryCard>().empty(); });
  // Stops 0.3 seconds after the deal has ended, while Zibbo is still explaining, so that the break
  // falls into his explanation.
  Play(2 + 8 * 0.2 + 0.3);
  const MemoryBoard& board = *Running()->object->FindBelow<MemoryBoard>();
  EXPECT_FALSE(board.Introduced());
  Service<Input>().PressKey(Key::Escape);
  // Longer than the six seconds she waits before helping. If that wait ran on through the break,
  // her help would come before he has finished.
  Play(7);
  Service<Input>().PressKey(Key::Escape);
  AwaitClip("help");
  EXPECT_TRUE(board.Introduced());
}

TEST_F(MemoryTest, OnceAllIsFoundTheTeacherAsksForNoMore) {
  SetWordCount(4);
  AddGame("FlipCardGameModule", {},
          {{"idle_sentence", Lines({"idle"})}, {"feedback_positive", Lines({"super"}, 0.3f)}});
  // Eight right picks turn all eight cards and so find the four pairs.
  for (int card = 0; card < 8; ++card) Pick(true);
  SecondsUntil([] { return Running()->object->FindBelow<MemoryBoard>()->PairsLeft() == 0; });
  // Idle sentences may have been said while pairs were left, so the test compares counts instead
  // of expecting none.
  const size_t before = HeardLike("idle").size();
  AwaitClip("end");
  EXPECT_EQ(HeardLike("idle").size(), before);
}

TEST_F(MemoryTest, TheSecondBoardHasFreshBacksAndPictureCardsHaveNoSecond) {
  SetWordCount(6);
  AddGame("FlipCardGameModule");
  AddGame("FlipCardGameModule");
  Pick(true);
  // One right and one wrong pick make a miss, which leaves seen backs on the first board. The ten
  // right picks after it clear all ten cards.
  Pick(false);
  for (int card = 0; card < 10; ++card) Pick(true);
  Offer(true);
  Play(2.5);
  for (MemoryCard* card : AllShown<MemoryCard>()) {
    EXPECT_TRUE(card->CanClick && card->Index < 5);
    EXPECT_FALSE(ShowsSeenBack(card));
  }

  Seat(ChildKind::Right);
  SecondsUntil([&] { return StartedModules().size() == 2; });
  // Six words would otherwise give two boards and ten pairs, as in the size table. With pictures
  // the game ends after one board of five.
  Running()->object->FindBelow<OverGameManager>()->IsWord = false;
  // The first module's reports are in the same list, so only the difference belongs to the second.
  const size_t before = Reports(E_DATA_TYPE::FlipItSecond).size();
  PlayLesson();
  EXPECT_EQ(Reports(E_DATA_TYPE::FlipItSecond).size() - before, 5);
}

}  // namespace
}  // namespace nimbra

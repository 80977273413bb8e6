#include "engine/draw/RawImage.h"
#include "nimbra/framework/Const.h"
#include "nimbra/games/cards/FlipCardCA.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/TurningCard.h"
#include "tests/nimbra/games/CardGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

using RevealGameTest = CardGameTest;
using MagicCardTest = CardGameTest;

TEST_F(RevealGameTest, TheSecondDealGoesOnInTheListAndTheLastCardOfEachIsThreeStars) {
  SetWords({"a", "b", "c", "d", "e", "f", "g"});
  // Index 99 has no word and is skipped with a log entry. The first deal takes 6, 5, 4, 3, 2,
  // which is g to c. The second goes on with 1, which is b, and starts the list again with 6, 5,
  // 4, 3.
  AddGame("FlipCardGame", {"6", "5", "99", "4", "3", "2", "1"});
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");

  const Texts heard = Heard();
  ASSERT_EQ(heard.size(), 14);
  // A deal fills five places after the start clip and one more clip follows it, so the second deal
  // begins at 7. The order within a deal is free, because any closed card may be opened.
  EXPECT_THAT(std::span(heard).subspan(1, 5),
              UnorderedElementsAre("g-normal", "f-normal", "e-normal", "d-normal", "c-normal"));
  EXPECT_THAT(std::span(heard).subspan(7, 5),
              UnorderedElementsAre("b-normal", "g-normal", "f-normal", "e-normal", "d-normal"));
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
  // The word reported for a deal is that of the card opened last, at places 5 and 11.
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"),
              ElementsAre(heard[5].substr(0, 1), heard[11].substr(0, 1)));
  EXPECT_EQ(Logged("which is no word"), 1);
  for (const char* state : {"3，GameCount:2", "4，GameCount:2", "3，GameCount:1", "0，GameCount:0"})
    EXPECT_GT(Logged(std::string("--AnimojiFinish:") + state), 0) << state;
}

TEST_F(RevealGameTest, TheHandComesAfterTwoThenEightSecondsAndAnOpenCardSaysItsWordAgain) {
  AddGame("FlipCardGame");
  Offer(true);
  const auto handShows = [] { return !AllShown<PointingHand>().empty(); };
  EXPECT_NEAR(SecondsUntil(handShows), 2, 0.2);
  Pick(true);
  EXPECT_FALSE(handShows());
  SceneObject& open = Offer(false);
  const std::string word = Heard().back();
  EXPECT_NEAR(SecondsUntil(handShows), 8, 0.2);

  Touch(open);
  Play(1);
  EXPECT_THAT(Heard(), ElementsAre("start", word, word));
  // A fresh card goes before the word of an open one.
  Touch(open);
  Pick(true);
  Play(3);
  // Two touches in a row add one clip, not two, and it is the fresh card's.
  ASSERT_EQ(Heard().size(), 4);
  EXPECT_NE(Heard().back(), word);
}

TEST_F(RevealGameTest, TheYoungestSeePhotosInTheSecondDealWhereThereAreAny) {
  SetWords({"cat", "dog"});
  WordData(1).erase("pic-cartoon-live");
  AddGame("FlipCardGame_L0");
  for (const bool photos : {false, true}) {
    for (int word = 0; word < 2; ++word) {
      SceneObject& card = Offer(true);
      Touch(card);
      const FlipCardCA& face = *card.Get<FlipCardCA>();
      // Only the first word still has a live picture. The other one keeps its usual picture in the
      // second deal too, so no card stays empty.
      EXPECT_THAT(face.Picture->Picture->texture->name,
                  HasSubstr(photos && face.Index == 0 ? "live" : "choose"));
    }
    Pick(true);
  }
}

TEST_F(MagicCardTest, EachScoreIsStoredAndStarredAndAWrongReadingIsCorrected) {
  SetWordCount(5);
  Animate(1);
  AddGame("FlipMagicCardModule", {"4", "1", "3"},
          {{"command_sentence", Lines({"read"})},
           {"feedback_command", Lines({"listen"})},
           {"feedback_neutral", Lines({"nearly"})}});
  EXPECT_EQ(Reach().TotalStar, 15);
  // The cards come by rising index, although the range names 4 first.
  for (const int word : {1, 3, 4}) {
    SecondsUntil([&] { return standIn->microphone.Waiting(); });
    EXPECT_FALSE(AllShown<TurningCard>().front()->ShowsFace());
    word == 3 ? standIn->microphone.SayWrong() : standIn->microphone.SayRight();
    SecondsUntil([] { return AllShown<TurningCard>().front()->ShowsFace(); });
    const float score =
        SaveLessonManager::S().UserReadingScore.GetData(LESSON_TYPE::Vocabulary, word);
    // The score has to be stored by the time the face shows. Only the misread word, 3, stays under
    // the threshold.
    EXPECT_EQ(score >= Const::S().THRESHOLD3, word != 3);
    // The card has gone before its picture leaves, so that no empty face stays.
    SecondsUntil([] { return AllShown<TurningCard>().front()->object->LocalScale().x == 0; });
    EXPECT_TRUE(Running()->object->Find("Flying")->IsShown());
  }
  EXPECT_EQ(PlayLesson(), "0");
  // The right readings are answered with good. The wrong one brings the request to listen and then
  // the word itself, and earns one star where the others earn three.
  EXPECT_THAT(Heard(),
              ElementsAre("start", "read", "good", "listen", "bird-normal", "good", "end"));
  EXPECT_THAT(Stars(), ElementsAre(3, 1, 3));
  EXPECT_EQ(Reported<int>(E_DATA_TYPE::StarOfSlowRead, "StarNumber"), Stars());
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"), ElementsAre("dog", "bird", "pig"));
}

TEST_F(MagicCardTest, NoCardIsAskedWhileTheChildIsAway) {
  AddGame("FlipMagicCardModule");
  Reach();
  SecondsUntil([&] { return standIn->microphone.Waiting(); });
  standIn->microphone.SayRight();
  SecondsUntil([] { return AllShown<TurningCard>().front()->ShowsFace(); });
  GoAway();
  // The child leaves after the first score. In these fifteen seconds the game stays paused and no
  // second score is added, and the other cards follow after the welcome.
  Play(15);
  EXPECT_TRUE(Running()->IsInPause);
  EXPECT_THAT(Stars(), ElementsAre(3));
  ComeBack();
  AwaitClip("welcome");
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
}

}  // namespace
}  // namespace nimbra

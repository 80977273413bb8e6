// Pages with the same line or the same picture: nobody could tell them apart.
#include <set>

#include "nimbra/games/gallery/GalleryFrame.h"
#include "nimbra/games/judgement/SentenceJudgementModule.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::Each;
using testing::IsEmpty;

class TwinPagesTest : public BookGameTest {
 protected:
  // How many of the answers on offer are right.
  int RightOnes() {
    // The answers belong to the question at hand, so it must have been asked before they are
    // listed.
    AwaitQuestion();
    Answers answers;
    Reach<GameModule>().ListAnswers(answers);
    return std::ranges::count(answers.moves, true, &Answers::Move::right);
  }
};

class OnlyTwinsTest : public TwinPagesTest, public testing::WithParamInterface<std::string> {};

TEST_P(OnlyTwinsTest, InABookOfOneLineEveryPictureIsRight) {
  SetBook(4);
  // With one line on all pages even a child who picks wrong answers finds none, so three stars and
  // no doubting clip are expected.
  for (int page = 1; page <= 4; ++page) PageData(page)["line"] = "Run, rabbit, run!";
  Add(GetParam());
  FinishWith(ChildKind::Wrong);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
  EXPECT_THAT(HeardLike("courage"), IsEmpty());
  EXPECT_THAT(Stars(), Each(3));
  // Reports hold the text of a line, so the chosen and the asked word agree whichever page was
  // tapped.
  for (const E_DATA_TYPE tap :
       {E_DATA_TYPE::LoadandShip, E_DATA_TYPE::GalleryGame, E_DATA_TYPE::ChooseAndRead})
    EXPECT_EQ(Reported(tap, "Word"), Reported(tap, "TargetWord"));
}

INSTANTIATE_TEST_SUITE_P(Games, OnlyTwinsTest,
                         testing::Values("PaintingGameModule", "PaintingGameLessonModule_L1",
                                         "SelectCorrectPictureModule", "PhotoAlbumGameModule",
                                         "GalleryGameModule", "GallyGameModule_L1"));

class AmongOthersTest : public TwinPagesTest, public testing::WithParamInterface<std::string> {};

TEST_P(AmongOthersTest, WhereThereAreOthersNoTwinLiesBesideTheRightPicture) {
  SetBook(6);
  // Pages 1 and 4 share a line, 2 and 5 a picture, and 3 and 6 are unlike all others. That makes
  // four distinct choices for three rounds, so no round needs a twin.
  PageData(1)["line"] = PageData(4)["line"] = "Run, rabbit, run!";
  PageData(2)["pic"] = PageData(5)["pic"];
  // A single play could miss a bad draw, hence several.
  for (int play = 0; play < 5; ++play) {
    Config()["lessons"] = Json::array();
    Add(GetParam());
    std::set<std::string> asked;
    for (int round = 0; round < 3; ++round) {
      EXPECT_EQ(RightOnes(), 1);
      asked.insert(Heard().back());
      Make(true);
    }
    EXPECT_FALSE(asked.contains("page1") && asked.contains("page4"));
    EXPECT_FALSE(asked.contains("page2") && asked.contains("page5"));
    FinishWith(ChildKind::Right);
    // The next play is answered by Make(), so the child must not act by itself.
    Seat(ChildKind::Silent);
  }
}

INSTANTIATE_TEST_SUITE_P(Games, AmongOthersTest,
                         testing::Values("PaintingGameModule", "PaintingGameLessonModule_L1",
                                         "SelectCorrectPictureModule"));

TEST_F(TwinPagesTest, EachLineIsReadOnceWhicheverOfTwoEqualPicturesWasFoundFirst) {
  SetBook(4);
  PageData(1)["pic"] = PageData(2)["pic"];
  Add("GallyGameModule_L1", Texts{"1", "2", "3", "4"});
  // The names compare as text: page3 and page4 come after page2 and are answered, until page1 or
  // page2 is asked.
  std::string asked;
  while ((asked = AwaitQuestion()) > "page2") Make(true);
  const std::string other = asked == "page1" ? "page2" : "page1";
  for (GalleryFrame* frame : Reach().object->FindAllBelow<GalleryFrame>()) {
    if (Format("page{0}", frame->Index) != other) continue;
    // The tap goes to the frame of the page that was not asked for, and is tried until the hand
    // takes it.
    SecondsUntil([&] { return Service<Hand>().Tap(*frame->object); });
    AwaitHand();
  }
  FinishWith(ChildKind::Right);
  // The twin's picture counts as right for the asked page, yet both lines are still read, one time
  // each.
  EXPECT_EQ(TimesHeard(asked), 1);
  EXPECT_EQ(TimesHeard(other), 1);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
}

TEST_F(TwinPagesTest, TheAlbumAsksForEachPictureOfASpreadOnce) {
  SetBook(9);
  // Pages 2 and 3, 4 and 5, 6 and 7, 8 and 9 share a picture, so each of the four spreads has a
  // single thing to ask for.
  for (const int left : {2, 4, 6, 8}) PageData(left)["pic"] = PageData(left + 1)["pic"];
  for (int play = 0; play < 3; ++play) {
    Config()["lessons"] = Json::array();
    Add("PhotoAlbumGameModule");
    FinishWith(ChildKind::Right);
    Seat(ChildKind::Silent);
  }
  const std::vector<Json> finds = Reports(E_DATA_TYPE::PhotoAlbum);
  ASSERT_EQ(finds.size(), 3 * 4);
  for (size_t play = 0; play < finds.size(); play += 4) {
    std::set<int> spreads;
    // Integer division gives both pages of a spread one number: 2 and 3 become 1, 8 and 9 become
    // 4. Four different numbers thus mean that no spread came twice in a play.
    for (size_t i = play; i < play + 4; ++i) spreads.insert(finds[i]["TargetIndex"].get<int>() / 2);
    EXPECT_EQ(spreads.size(), 4);
  }
}

// In a book about a dog, a picture without one comes first, and each with one is right. A line that
// all pages have tells nothing.
TEST_F(TwinPagesTest, AWordIsRightOnEachPageThatHasIt) {
  SetBook(5);
  for (const int page : {1, 2, 3}) {
    PageData(page)["picture_book_words"]["0"]["word"] = "dog";
    PageData(page)["line"] = Format("My dog is {0}.", page);
  }
  PageData(4)["line"] = PageData(5)["line"] = "What do you see?";
  // Pages 1 to 3 have the word. Alone they make all three answers right; with pages 4 and 5 in the
  // range, other pictures can fill up the choice and one right answer remains.
  for (const auto& [range, right] :
       {std::pair{Texts{"1", "2", "3"}, 3}, {{"1", "2", "4", "5"}, 1}, {{"4", "5"}, 1}}) {
    Config()["lessons"] = Json::array();
    Add("GalleryGameModule_3Selects", range);
    for (size_t round = 0; round < range.size(); ++round) {
      EXPECT_EQ(RightOnes(), right);
      Make(true);
    }
    FinishWith(ChildKind::Right);
    Seat(ChildKind::Silent);
  }
}

TEST_F(TwinPagesTest, ThePictureIsNeverShownWithALineThatFitsItAsWell) {
  SetBook(4);
  PageData(1)["line"] = PageData(2)["line"] = "Run, rabbit, run!";
  PageData(3)["pic"] = PageData(4)["pic"];
  // Pages 1 and 2 both give 0, 3 and 4 both give 1, so a picture fits the lines of its own pair,
  // be it through the equal line or the equal picture.
  const auto isPair = [](int one, int other) { return (one - 1) / 2 == (other - 1) / 2; };
  for (const std::optional<Texts>& range : {std::optional<Texts>(), {Texts{"1", "2", "3", "4"}}}) {
    for (int play = 0; play < 5; ++play) {
      Config()["lessons"] = Json::array();
      Add("SentenceJudgementModule", range);
      for (const auto& question : Reach<SentenceJudgementModule>().Questions())
        EXPECT_EQ(question.Matches(), isPair(question.picture, question.line));
      FinishWith(ChildKind::Right);
    }
  }
}

TEST_F(TwinPagesTest, APageWithoutWordsIsNotAskedForInSilence) {
  SetBook(5);
  for (const char* key : {"line", "read_json", "read_sound"}) PageData(2).erase(key);
  // Dots alone count as no words either, which leaves pages 1, 4 and 5: three questions below.
  PageData(3)["line"] = "...";
  Add("SentenceJudgementModule");
  Add("SelectCorrectPictureModule");
  for (const auto& question : Reach<SentenceJudgementModule>().Questions()) {
    EXPECT_TRUE(question.picture != 2 && question.picture != 3);
    EXPECT_TRUE(question.line != 2 && question.line != 3);
  }
  FinishWith(ChildKind::Right);
  const Texts asked = Reported(E_DATA_TYPE::ChooseAndRead, "TargetWord");
  EXPECT_EQ(asked.size(), 3);
  EXPECT_THAT(asked, Each(testing::StartsWith("This")));
}

}  // namespace
}  // namespace nimbra

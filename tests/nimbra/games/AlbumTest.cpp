/*
 * Plays the photo album lesson with books of different lengths and with children who choose
 * rightly, wrongly or not at all. A test sets the book, adds the module and seats a child or moves
 * the hand itself. It then judges by the reports of the game, the clips heard and the time that
 * passed.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Text.h"
#include "nimbra/games/album/BookPro.h"
#include "nimbra/games/album/PageContent.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

class AlbumTest : public BookGameTest {
 protected:
  void Open() {
    Add("PhotoAlbumGameModule");
    // The first move is made here, so that the questions can follow.
    Make(true);
  }
  const Text& Line() { return *Reach().object->Find("Line/Text")->Get<Text>(); }
};

TEST_F(AlbumTest, ThePagesDecideThePhotosAndTheQuestions) {
  // There are at most four questions, however many photos. One page with a cover, or two without,
  // gives no photos, and the lesson ends with "-4".
  const struct {
    int pages;
    bool cover;
    size_t photos, questions;
  } cases[] = {{9, true, 8, 4}, {7, true, 6, 4}, {5, true, 4, 4},  {3, true, 3, 3},
               {2, true, 2, 2}, {1, true, 0, 0}, {4, false, 4, 3}, {2, false, 0, 0}};
  Seat(ChildKind::Right);
  for (const auto& [pages, cover, photos, questions] : cases) {
    SCOPED_TRACE(Format("{0} pages, {1} photos", pages, photos));
    SetBook(cover ? pages : pages - 1);
    // Page 0 gets the name of a common page and counts as one, so four pages without a cover are
    // SetBook(3) and this one.
    if (!cover) Config()["book_pages"]["0"]["name"] = "page0";
    Config()["lessons"] = Json::array();
    log.clear();
    // Reports pile up over the cases, so only the growth is compared.
    const size_t before = Reports(E_DATA_TYPE::PhotoAlbum).size();
    Add("PhotoAlbumGameModule");
    if (photos > 0) EXPECT_EQ(Reach().object->FindAllBelow<PageContent>().size(), photos);
    EXPECT_EQ(PlayLesson(), photos > 0 ? "0" : "-4");
    EXPECT_EQ(Reports(E_DATA_TYPE::PhotoAlbum).size() - before, questions);
    // Two clips for the lesson and two for each question: ten for four questions.
    EXPECT_EQ(Heard().size(), questions == 0 ? 0 : 2 + 2 * questions);
    EXPECT_EQ(Logged("can't go on"), 0);
  }
}

TEST_F(AlbumTest, AWrongPhotoIsReportedAndTheQuestionStays) {
  SetBook(8);
  Open();
  Seat(ChildKind::Wrong);
  AwaitClip("courage");
  const Json wrong = Reports(E_DATA_TYPE::PhotoAlbum).back();
  EXPECT_EQ(wrong["IsCorrect"], false);
  EXPECT_NE(wrong["SelectIndex"], wrong["TargetIndex"]);
  EXPECT_FALSE(Reach<GameModule>().TakesMoves());

  SecondsUntil([&] { return Reports(E_DATA_TYPE::PhotoAlbum).back()["IsCorrect"] == true; });
  // The right choice that follows has the same target as the wrong one, so no new question was
  // asked in between.
  EXPECT_EQ(Reports(E_DATA_TYPE::PhotoAlbum).back()["SelectIndex"], wrong["TargetIndex"]);
}

TEST_F(AlbumTest, ATapThatSlipsChoosesThePhotoAndAShortFlickTurnsThePage) {
  SetBook(8);
  Open();
  const Ref<BookPro> book = Reach().object->FindBelow<BookPro>();
  // On a screen 720 high, a slip of 0.045 is about 32 pixels and still chooses, while 0.055 is
  // about 40 and turns the page. The second case shows that height counts too: 0.03 sideways
  // chooses, but with 0.04 upright it makes 0.05 and turns. In the third, even a longer slide to
  // the right only chooses.
  const struct {
    glm::ivec2 screen;
    Vec2 slip, flick;  // in shares of its height
  } cases[] = {{{1280, 720}, {-0.045f, 0}, {-0.055f, 0}},
               {{1024, 768}, {-0.03f, 0}, {-0.03f, 0.04f}},
               {{1024, 768}, {0.02f, -0.09f}, {-0.04f, 0.11f}}};
  for (const auto& [screen, slip, flick] : cases) {
    stage->SetScreenSize(screen);
    const auto slide = [&](Vec2 way) {
      AwaitQuestion();
      const Vec2 from =
          ScreenCenter(*book->object->FindBelow<PageContent>(Among::Shown)->Photo->object);
      Service<Hand>().Drag(from, from + way * static_cast<float>(screen.y));
      AwaitHand();
    };
    const size_t before = Reports(E_DATA_TYPE::PhotoAlbum).size();
    slide(slip);
    EXPECT_EQ(Reports(E_DATA_TYPE::PhotoAlbum).size(), before + 1);
    EXPECT_FALSE(book->IsTurning());
    slide(flick);
    // The flick must add no report, so the count stays at the one from the slip.
    EXPECT_EQ(Reports(E_DATA_TYPE::PhotoAlbum).size(), before + 1);
    EXPECT_TRUE(book->IsTurning());
    Play(1);
  }
}

TEST_F(AlbumTest, SheReadsAgainForAChildWhoLooksForLong) {
  SetBook(4);
  Open();
  AwaitQuestion();
  const std::string asked = Heard().back();
  EXPECT_NEAR(SecondsUntil([&] { return TimesHeard(asked) == 2; }, 30), 8, 0.2);
  Seat(ChildKind::Wrong);
  AwaitClip("courage");
  // From here nobody moves, so the wait is not cut short by another choice.
  Seat(ChildKind::Silent);
  // The clip before "courage" is the one she must say again.
  EXPECT_NEAR(AwaitClip(Heard().rbegin()[1]), 9, 0.2);
}

TEST_F(AlbumTest, TheLineAppearsAsSheReadsAndIsSeenAgainInTheNextQuestion) {
  SetBook(2);
  Open();
  const auto revealed = [&] {
    const std::string& text = Line().GetText();
    // The shown part of the line stands in an opaque colour tag of 17 characters. Without that tag
    // in front, nothing has been revealed.
    return text.starts_with("<color=#ffffffff>") ? text.substr(17, text.find("</") - 17) : "";
  };
  for (int question = 0; question < 2; ++question) {
    // Catches the line while only its beginning is shown, before the whole is compared.
    SecondsUntil([&] { return revealed().starts_with("This") && revealed().size() < 10; });
    const std::string page = AwaitQuestion();
    EXPECT_EQ(revealed(), LineOf(page));
    EXPECT_EQ(Line().object->FindAbove<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(Line().FontSize(), 70);
    while (Reach<GameModule>().TakesMoves()) Make(true);
  }
}

TEST_F(AlbumTest, AfterSixPlaysOnlyTheIdleHandIsLeft) {
  SetBook(4);
  for (const int plays : {5, 6}) {
    // The stored count of plays decides: with 5 the hand still shows by itself at the start, with
    // 6 it does not. During a question it comes in both cases, after 6 and 5 seconds.
    Prefs().SetInt("PhototAlbumGame", plays);
    Config()["lessons"] = Json::array();
    Add("PhotoAlbumGameModule");
    Reach();
    EXPECT_EQ(PlayUntil([&] { return HandShows(); }, 20), plays == 5);
    Make(true);
    EXPECT_FALSE(HandShows());
    AwaitQuestion();
    EXPECT_NEAR(SecondsUntil([&] { return HandShows(); }), plays == 5 ? 6 : 5, 0.1);
    Seat(ChildKind::Right);
    PlayLesson();
    // The child who finished the lesson must not play the next one, where idle time is measured.
    Seat(ChildKind::Silent);
  }
}

}  // namespace
}  // namespace nimbra

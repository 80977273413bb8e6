/*
 * Turns the pages of a book with taps, drags and an automatic flipper, and checks which pages are
 * visible and where their corners lie. The fixture builds the book, lets its cover flip and opens
 * it, so that the tests start at pages 1 and 2. Finger positions and page corners are compared in
 * the coordinates of the book, whose spine is at x = 0. After each gesture time has to pass before
 * the result is read, because a page falls over several frames.
 */
#include "nimbra/games/album/AutoFlip.h"
#include "nimbra/games/album/FoldCut.h"
#include "nimbra/games/album/PageFlipper.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

// A book of 1340 x 720 with four sheets, opened at its first spread.
class BookProTest : public OnCanvas<SystemTest> {
 protected:
  BookProTest() {
    Show(R"(<Object name="Holder"><LessonModule.Album.Book name="Book"/></Object>)");
    book = &Named<BookPro>("Book");
    book->CreatItem(7);
    book->StartRoutine(book->FlipCover());
    Play(0.2);
    Drag(Pixel(200, 0), Pixel(-800, 0));
    Play(1);
    // Noted before the tap below opens the book, since a test body could no longer see whether the
    // drag had left it closed.
    closedAfterDrag = book->CurrentPaper() == 0;
    TapAt(0);
  }

  void TapAt(float x, double wait = 1) {
    Service<Hand>().Tap(Pixel(x, 0));
    AwaitHand();
    Play(wait);
  }
  // Joins the numbers of the visible pages, so an open spread reads as 12 and a page in mid-turn
  // adds those beneath it, as in 1234.
  std::string Shown() {
    std::string pages;
    for (int page = 0; page < 8; ++page)
      if (Named("Page" + std::to_string(page)).IsShown()) pages += std::to_string(page);
    return pages;
  }
  Vec2 OnBook(std::string_view page, Vec2 point) {
    return book->object->ToLocal(Named(page).ToWorld(Vec3(point, 0)));
  }

  Ref<BookPro> book;
  bool closedAfterDrag = false;
};

TEST_F(BookProTest, TapsTurnItsPagesBetweenTheCoverAndTheEnd) {
  EXPECT_TRUE(closedAfterDrag);
  EXPECT_EQ(Shown(), "12");
  TapAt(-300);
  EXPECT_EQ(Shown(), "12");
  TapAt(300, 0);
  // Were this tap obeyed too, the book would show 56.
  TapAt(300);  // while the first still falls
  EXPECT_EQ(Shown(), "34");
  // The first two taps lead to 56 and 7. The third finds no further page and changes nothing.
  for (int tap = 0; tap < 3; ++tap) TapAt(300);
  EXPECT_EQ(Shown(), "7");
  TapAt(-300);
  EXPECT_EQ(Shown(), "56");

  book->StartRoutine(book->CloseBook());
  Play(1);
  TapAt(100);
  EXPECT_EQ(Shown(), "06");
  EXPECT_EQ(Named("Page0").SiblingIndex(), 7);
}

TEST_F(BookProTest, TheCornerFollowsTheFingerAsFarAsThePageReaches) {
  Press(Pixel(600, -300));
  Move(Pixel(200, -200));
  Play(1);
  Shot("curl");
  EXPECT_EQ(Shown(), "1234");
  EXPECT_TRUE(Near(OnBook("Page3", {-670, -360}), {200, -200}, 3));
  EXPECT_TRUE(Near(OnBook("Page2", {670, 360}), {670, 360}));

  // The corner that is folded over is missing from the page below the flap.
  const auto drawnCorners = [&](std::string_view page) {
    // A whole page is handed to the cut, and the vertices it leaves tell which corners are still
    // drawn.
    Mesh mesh;
    mesh.AddQuad(Named(page).LocalRect(), kWholeTexture, kWhite);
    Named<FoldCut>(page).Modify(mesh);
    return mesh.vertices;
  };
  const auto reaches = [&](std::string_view page, Vec2 point) {
    return std::ranges::any_of(drawnCorners(page), [&](const Vertex& corner) {
      return glm::distance(Vec2(corner.position), point) < 1;
    });
  };
  EXPECT_TRUE(reaches("Page2", {0, -360}));
  EXPECT_FALSE(reaches("Page2", {670, -360}));
  EXPECT_TRUE(reaches("Page3", {-670, -360}));
  EXPECT_FALSE(reaches("Page3", {0, -360}));

  for (const Vec2 far : {Vec2(-900, 500), Vec2(-900, -530)}) {
    Move(Pixel(far.x, far.y));
    Play(1);
    const Vec2 corner = OnBook("Page3", {-670, -360});
    EXPECT_LT(corner.x, 0);
    // Paper does not stretch: the corner stays within a page width, 670, of the near end of the
    // spine and within the page diagonal, about 983, of the far end. The extra 1 allows for
    // rounding.
    EXPECT_LE(glm::distance(corner, Vec2(0, -360)), 671);
    EXPECT_LE(glm::distance(corner, Vec2(0, 360)), glm::length(Vec2(670, 720)) + 1);
  }
  stage->focusChanged(false);
  Play(0.5);
  EXPECT_EQ(Shown(), "34");

  Press(Pixel(-600, -300));
  Move(Pixel(-550, -270));
  Play(1);
  EXPECT_TRUE(Near(OnBook("Page2", {670, -360}), {-550, -270}, 3));
  // A drag of 50 is enough: on release the page falls to the other side and does not return.
  Release(Pixel(-550, -270));
  Play(0.5);
  EXPECT_EQ(Shown(), "12");
}

TEST_F(BookProTest, FlippingByItselfStopsWhereTheBookRefuses) {
  EXPECT_FALSE(PageFlipper::FlipPage(*book, 1, FlipMode::LeftToRight));
  EXPECT_EQ(Shown(), "12");

  int flips = 0;
  book->OnFlip.Add(this, [&] { ++flips; });
  book->EndFlippingPaper = 3;
  AutoFlip& flipper = *book->object->Add<AutoFlip>();
  flipper.StartFlipping();
  // Two turns of 1 + 5 seconds each, from paper 1 to the end set at 3. Page 7 would still be
  // ahead, so it is the setting that stops the flipper.
  EXPECT_NEAR(SecondsUntil([&] { return !flipper.IsFlipping(); }), 2 * (1 + 5), 0.3);
  EXPECT_EQ(flips, 2);
  EXPECT_EQ(Shown(), "56");
}

}  // namespace
}  // namespace nimbra

/*
 * Checks the fade from what was last seen to what comes next, for one object or the whole screen.
 * A test calls Dissolve first, then changes or destroys the thing, and compares pixels: the old
 * look must still be there at once and give way over the next frames. The fade is an object of its
 * own among the world's roots, so it outlives what it shows. Twelve frames are enough for it to
 * end.
 */
#include "engine/core/World.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/draw/Picking.h"
#include "engine/draw/RawImage.h"
#include "tests/engine/draw/DrawTest.h"

namespace engine {
namespace {

class DissolveTest : public DrawTest {
 protected:
  // A board on the left half, something that moves behind it, and a thing that lies over it.
  DissolveTest() {
    DefinePicture("Walker", "Y");
    SceneObject* shown = Show(
        "<Image name='Walker' anchor='0.75,0.75,1,1' color='#ff0' raycast='false'/>"
        "<Object name='Board' anchor='fill'>"
        "  <Image name='Card' anchor='0,0,0.5,1' color='#f00'/></Object>"
        "<Image name='Hand' anchor='0,0,0.25,0.25' color='#fff' raycast='false'/>");
    walker = shown->Find("Walker");
    board = shown->Find("Board");
    card = shown->Find("Card")->Get<Image>();
    // Drawing here is more than a check: a fade starts from what has been seen, so the board must
    // have been drawn before a test dissolves it.
    EXPECT_EQ(Seen(), "RR.Y/RR../RR../WR..");
  }

  // Takes a new picture on each call and reads the middle of the cell, so cell 0 is read at pixel
  // 10.
  static Rgba At(int column, int row) {
    return TakePicture().At(kCell * column + kCell / 2, kCell * row + kCell / 2);
  }

  Ref<SceneObject> walker, board;
  Ref<Image> card;
};

// The walker shows at its new place straight away, as it is not part of the board. The fade adds
// no sibling and does not get in the way of picking, which still finds the card.
TEST_F(DissolveTest, WhatWasSeenFadesOverWhatComesAndNothingElseIsDoubled) {
  const int siblings = board->Parent()->ChildCount();
  Dissolve(board);
  card->color = Color(0, 0, 1);
  walker->SetAnchors({0.75f, 0.5f}, {1, 0.75f});
  EXPECT_EQ(Seen(), "RR../RR.Y/RR../WR..");
  EXPECT_EQ(board->Parent()->ChildCount(), siblings);
  EXPECT_EQ(GraphicAt({kCell / 2, 3 * kCell}), card.Get());

  int red = 255;
  for (int i = 0; i < 8; ++i) {
    Frames();
    const Rgba now = At(0, 0);
    EXPECT_LE(now.r, red) << i;
    // Red and blue must add up to nearly 255 at each step; a dip would mean that the black behind
    // them shows.
    EXPECT_GT(now.r + now.b, 250) << "what lies behind both shines through, " << i;
    red = now.r;
  }
  EXPECT_LT(red, 100);
  Frames(2);
  EXPECT_EQ(Seen(), "BB../BB.Y/BB../WB..");
}

TEST_F(DissolveTest, APartThatGoesOrChangesOnceMoreFadesToo) {
  Dissolve(board);
  card->color = Color(0, 0, 1);
  Frames(3);
  // The second fade starts from the mixed colour on the screen, so neither it nor the loss of the
  // board may cause a jump.
  Dissolve(board);
  const Rgba before = At(0, 0);
  board->Destroy();
  const Rgba after = At(0, 0);
  EXPECT_NEAR(after.r, before.r, 12);
  EXPECT_NEAR(after.b, before.b, 12);
  // The fade runs on real time, so it ends although scaled time stands still.
  SetTimeScale(0);
  Frames(12);
  EXPECT_EQ(Seen(), "...Y/..../..../W...") << "in a pause, too";
}

TEST_F(DissolveTest, WhatHasComeInThisVeryFrameIsNotInThePicture) {
  // The copy lies over the card but has not been drawn yet, so the fade must show red, not green.
  SceneObject* label = card->object->Clone(board);
  label->Get<Image>()->color = Color(0, 1, 0);
  Dissolve(board);
  label->SetActive(false);
  EXPECT_EQ(Seen(), "RR.Y/RR../RR../WR..");

  label->SetActive(true);
  Frames(12);
  EXPECT_EQ(Seen(), "GG.Y/GG../GG../WG..");
  Dissolve(board);
  label->SetActive(false);
  EXPECT_EQ(Seen(), "GG.Y/GG../GG../WG..") << "now it has been seen";
}

TEST_F(DissolveTest, ItStaysInItsPlaceWhateverItsNeighboursDo) {
  SceneObject* next = board->Clone(board->Parent());
  next->SetSiblingIndex(board->SiblingIndex() + 1);
  Dissolve(board);
  // The fade must not depend on the sibling just above it. If it moved to the top when that one
  // goes, it would cover the white hand.
  next->Destroy();
  EXPECT_EQ(Seen(), "RR.Y/RR../RR../WR..") << "below the hand";
}

TEST_F(DissolveTest, OnAScreenOfOddSizeItReachesTheEdge) {
  stage->SetScreenSize({1281, 721});
  card->object->SetAnchors({0, 0}, {1, 1});
  Frames();
  Dissolve(board);
  card->color = Color(0, 0, 1);
  const Pixels seen = TakePicture();
  // Columns and rows count from 0, so 1280 and 720 are the last ones. A fade one pixel short would
  // let the new blue through there.
  for (const glm::ivec2 at : {glm::ivec2(1280, 300), glm::ivec2(1279, 300), glm::ivec2(700, 720)})
    EXPECT_EQ(LetterOf(seen.At(at.x, at.y)), 'R') << at.x << "," << at.y;
}

TEST_F(DissolveTest, ATurnedScreenAndAnAppThatIsSentAwayEndIt) {
  // The plus turns each lambda into a plain function pointer, which gives both the one type the
  // list needs.
  const auto endings = {+[](Stage& stage) {
                          stage.SetScreenSize({80, 40});
                        },
                        +[](Stage& stage) { stage.backgroundChanged(true); }};
  for (const auto end : endings) {
    const size_t roots = World::Current().Roots().size();
    Dissolve(board);
    EXPECT_EQ(World::Current().Roots().size(), roots + 1);
    end(*stage);
    // No frame has run, so the fade's root must go within the call itself.
    EXPECT_EQ(World::Current().Roots().size(), roots);
  }
}

TEST_F(DissolveTest, ACanvasOfItsOwnFadesOverWhatIsBelow) {
  Ref<SceneObject> panel = Screen(
      "<Object><Canvas name='Panel' match='pixels' sortOrder='3'>"
      "  <Image name='Sheet' anchor='0,0,1,0.5' color='#0f0'/></Canvas></Object>");
  Frames();
  EXPECT_EQ(Seen(), "RR.Y/RR../GGGG/GGGG");
  Dissolve(panel->Find("Panel"));
  // The canvas goes together with its sort order, yet the fade keeps the panel's place above the
  // other canvas.
  panel->Destroy();
  EXPECT_EQ(Seen(), "RR.Y/RR../GGGG/GGGG");
  Frames(12);
  EXPECT_EQ(Seen(), "RR.Y/RR../RR../WR..");
}

TEST_F(DissolveTest, TheWholeScreenFadesWithAllThatLiesOnNoCanvas) {
  Ref<SceneObject> place = Screen("<Camera background='#00f'/>");
  Dissolve(board);
  card->color = Color(0, 1, 0);
  Frames();
  const Rgba before = At(0, 0);
  DissolveScreen();
  const Rgba after = At(0, 0);
  EXPECT_NEAR(after.r, before.r, 2) << "what was fading goes on from there";
  // With camera, board, walker and hand all gone, what is seen comes from the fade alone,
  // background included.
  place->Destroy();
  board->Root()->Destroy();
  EXPECT_EQ(Seen().substr(2), "BY/RRBB/RRBB/WRBB");
  Frames(12);
  EXPECT_EQ(Seen(), "..../..../..../....");
}

TEST_F(DissolveTest, APictureThatIsKeptMeanwhileHasNothingHalfGone) {
  Dissolve(board);
  card->color = Color(0, 0, 1);
  Frames(3);
  // Taken in the middle of a fade, the kept picture must show the finished blue card and no trace
  // of red, as the last expectation proves.
  const auto kept = KeepPicture();
  DissolveScreen();
  board->Root()->Destroy();
  Show("<RawImage name='Kept' anchor='fill'/>")->Find("Kept")->Get<RawImage>()->texture = kept;
  EXPECT_GT(At(0, 0).r, 100) << "the fade goes on above it";
  Frames(12);
  EXPECT_EQ(Seen(), "BB.Y/BB../BB../WB..");
}

// Uses a bare stage without display or picture, so there is nothing to fade from and Part stays
// the sole root.
TEST(DissolveTestUnseen, WhereNothingIsDrawnNothingIsMade) {
  Stage stage;
  SceneObject* part = SceneObject::Make("Part");
  Dissolve(part);
  DissolveScreen();
  EXPECT_EQ(World::Current().Roots().size(), 1u);
}

}  // namespace
}  // namespace engine

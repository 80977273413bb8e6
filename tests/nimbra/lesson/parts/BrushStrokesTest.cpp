/*
 * Measures how much of a red picture the brush strokes cover. One helper sets the share, lets two
 * frames pass, takes a picture and returns the red fraction of a grid, which is compared with the
 * share. The default strokes come first, then a single sweep from the right.
 */
#include "engine/draw/Display.h"
#include "nimbra/lesson/parts/BrushStrokes.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

bool IsRed(Rgba pixel) { return pixel.r > 250 && pixel.g < 5; }

using BrushStrokesTest = OnCanvas<SystemTest>;

TEST_F(BrushStrokesTest, PaintThePictureFromAboveAndNothingBesideIt) {
  Show(R"(
      <Object name="Window" size="900,600">
        <Mask/>
        <RawImage name="Picture" anchor="fill" color="#ff0000"><BrushStrokes/></RawImage>
      </Object>)");
  BrushStrokes& strokes = Named<BrushStrokes>("Picture");

  // Of a grid over the picture, which 1280 x 720 pixels show at two thirds of its size.
  const auto painted = [&](float share, int top, int bottom) {
    strokes.Share = share;
    Frames(2);
    const Pixels picture = TakePicture();
    // At two thirds, 900 units make 600 pixels, centred from 340 to 940. So x = 330 lies just
    // outside the left edge, while the grid starts 10 pixels inside it.
    EXPECT_FALSE(IsRed(picture.At(330, 360))) << "beside it";
    int red = 0;
    for (int y = top; y <= bottom; y += 20)
      for (int x = 350; x <= 930; x += 20) red += IsRed(picture.At(x, y));
    // Columns 350 to 930 make 30. Rows 170 to 550 make 380 / 20 + 1 = 20, so the divisor is 600
    // and the result runs from 0 to 1.
    return red / (30.0f * ((bottom - top) / 20 + 1));
  };
  EXPECT_EQ(painted(0, 170, 550), 0);
  EXPECT_NEAR(painted(0.5f, 170, 550), 0.5f, 0.08f);
  EXPECT_EQ(painted(0.5f, 170, 270), 1);
  EXPECT_EQ(painted(0.5f, 450, 550), 0);
  EXPECT_GT(painted(0.999f, 170, 550), 0.97f);
  EXPECT_EQ(painted(1, 170, 550), 1);

  strokes.Count = 1;
  strokes.FromRight = true;
  EXPECT_NEAR(painted(0.5f, 170, 550), 0.5f, 0.08f) << "a single sweep";
  // With one sweep from the right, the painted half includes the lower right and leaves out the
  // upper left, unlike the rows from above before.
  EXPECT_TRUE(IsRed(TakePicture().At(900, 540)));
  EXPECT_FALSE(IsRed(TakePicture().At(380, 180)));
  EXPECT_EQ(painted(0, 170, 550), 0);
  EXPECT_GT(painted(0.999f, 170, 550), 0.97f);
}

}  // namespace
}  // namespace nimbra

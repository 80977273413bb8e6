/*
 * Checks two layouts by the places and sizes they give their children. The grid test builds a new
 * grid for each row of a table and compares its first and last cells and its preferred height. The
 * strip tests share a fixture with three visible items, where the middle one is large and the
 * others small, and move it by dragging or by index. That fixture stops the game's time, so its
 * glides have to run without it.
 */
#include "nimbra/widgets/GridCenterLayout.h"
#include "nimbra/widgets/UICenterLayout.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using GridCenterLayoutTest = OnCanvas<SystemTest>;

TEST_F(GridCenterLayoutTest, CentresEachRowByItself) {
  const struct {
    std::string settings;
    int cells;
    Vec2 first, last;
    float height;
  } cases[] = {{R"(constraint="columns" constraintCount="3")", 7, {-100, 100}, {0, -100}, 300},
               {R"(spacing="20,10")", 10, {-190, 110}, {50, -110}, 320},
               {R"(padding="30,5,90,7")", 4, {-70, 50}, {30, -50}, 212},
               {R"(constraint="rows" constraintCount="2")", 13, {-300, 50}, {250, -50}, 200},
               {R"(constraint="rows" constraintCount="3")", 4, {-50, 50}, {50, -50}, 200},
               {R"(cellSize="900,100")", 2, {0, 50}, {0, -50}, 200}};
  for (const auto& [settings, cells, first, last, height] : cases) {
    Show(R"(<GridCenterLayout name="Grid" size="500,600" )" + settings + "/>");
    SceneObject& grid = Named("Grid");
    for (int i = 0; i < cells; ++i) SceneObject::Make("Cell", &grid);
    EXPECT_TRUE(Near(grid.Child(0)->LocalPosition(), first)) << settings;
    EXPECT_TRUE(Near(grid.Child(cells - 1)->LocalPosition(), last)) << settings;
    EXPECT_EQ(PreferredSizeOf(grid).y, height) << settings;
  }
}

class UICenterLayoutTest : public OnCanvas<SystemTest> {
 protected:
  UICenterLayoutTest() {
    // The inactive object takes no place and no index: A, B and C are 0, 1 and 2.
    Show(R"(<UICenterLayout name="Strip" CellMin="200" CellMax="300" Padding="10,0,0,0">
              <Image name="A"/> <Object active="false"/> <Image name="B"/> <Image name="C"/>
            </UICenterLayout>)");
    strip = &Named<UICenterLayout>("Strip");
    strip->onEndDrag.Add(this, [this] { ++drags; });
    SetTimeScale(0);
  }

  // Items stand 200 apart, and the padding of 10 shifts them left. Around index 1 that puts A at
  // -210, B at -10 and C at 190.
  void ExpectAround(int center) {
    EXPECT_EQ(strip->CenterIndex(), center);
    for (int i = 0; const char* name : {"A", "B", "C"}) {
      EXPECT_EQ(Named(name).AnchoredPosition(), Vec2(200 * (i - center) - 10, 0)) << name;
      EXPECT_EQ(Named(name).Size(), Vec2(i++ == center ? 300 : 200)) << name;
    }
  }

  Ref<UICenterLayout> strip;
  int drags = 0;
};

TEST_F(UICenterLayoutTest, TheNearestItemSnapsToTheMiddleAlsoInAPause) {
  ExpectAround(0);
  Press(Pixel(0, 0));
  Move(Pixel(0, 0) - Vec2(100, 0));
  // The 100 pixels of the drag are 150 canvas units: B comes from 190 to 40 and grows as it nears
  // the middle.
  EXPECT_FLOAT_EQ(Named("B").AnchoredPosition().x, 40);
  EXPECT_NEAR(Named("B").Size().x, 285.9, 0.1);
  Release(Pixel(0, 0) - Vec2(100, 0));
  Frames(3);
  // Anywhere between 1 and 29: B has left 40 but not arrived at -10, so the strip glides instead
  // of jumping.
  EXPECT_NEAR(Named("B").AnchoredPosition().x, 15, 14);
  Frames(5);
  ExpectAround(1);
  EXPECT_EQ(drags, 1);
}

TEST_F(UICenterLayoutTest, AVetoOrAnIndexOutOfRangeKeepsTheCentre) {
  std::vector<std::pair<int, int>> asked;
  strip->OnCenterIndexChanged = {this, [&](int old, int index) {
                                   asked.emplace_back(old, index);
                                   return index != 2;
                                 }};
  for (int index : {1, 1, 2, 3, -1}) strip->SetIndex(index, true);
  Drag(Pixel(0, 0), Pixel(-300, 0));
  Frames(10);
  ExpectAround(1);
  // Repeating the current index asks nobody, and neither do 3 and -1, which are out of range. The
  // second request for 2 comes from the drag, which is refused as well and glides back to B.
  EXPECT_EQ(asked, (std::vector<std::pair<int, int>>{{0, 1}, {1, 2}, {1, 2}}));
}

TEST_F(UICenterLayoutTest, PlacingAtOnceEndsAGlide) {
  strip->SetIndex(2);
  Frames(2);
  strip->ReCalLayout();
  // Enough frames for a glide that was still running to pull the strip away from A again.
  Frames(10);
  ExpectAround(0);
}

}  // namespace
}  // namespace nimbra

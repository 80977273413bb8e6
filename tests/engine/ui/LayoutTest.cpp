/*
 * Lays out small groups of objects and compares positions and sizes with sums done by hand. The
 * first test runs one set of children through several layouts, the second changes texts inside
 * nested groups, and the third switches a grid off. Positions are centres measured from the middle
 * of the group, with y pointing up.
 */
#include "engine/ui/Text.h"
#include "engine/ui/layout/GridLayout.h"
#include "tests/stage/engine/OnCanvas.h"

namespace engine {
namespace {

using LayoutTest = OnCanvas<>;

TEST_F(LayoutTest, GroupsPlaceTheirActiveChildren) {
  // First row: A, B and C are 100, 50 and 200 wide, with the gaps 370, so they start at -185 and
  // A's centre is at -185 + 50 = -135. The inactive child and the Badge take no room. A grid
  // always has a column, even if the cell is wider than the group or the count is 0.
  const struct {
    std::string layout;
    Vec2 a, b, c;
  } cases[] = {
      {R"(HorizontalLayout spacing="10")", {-135, 0}, {-50, 0}, {85, 0}},
      {R"(HorizontalLayout align="top-left" padding="5,0,0,20")",
       {-145, 130},
       {-70, 155},
       {55, 130}},
      {R"(VerticalLayout spacing="10" align="bottom-right")", {150, 20}, {175, -65}, {100, -150}},
      {R"(GridLayout cellSize="190,50" spacing="20")", {-105, 35}, {105, 35}, {-105, -35}},
      {R"(GridLayout cellSize="500,50")", {0, 50}, {0, 0}, {0, -50}},
      {R"(GridLayout constraint="rows" constraintCount="1")", {-100, 0}, {0, 0}, {100, 0}},
      {R"(GridLayout constraint="columns" constraintCount="0")", {0, 100}, {0, 0}, {0, -100}}};
  for (const auto& [layout, a, b, c] : cases) {
    Show("<" + layout + R"( name="Group" size="400">
           <Object name="A"/> <Object active="false"/> <IgnoreLayout name="Badge"/>
           <Object name="B" size="50"/> <Object name="C" size="200,100"/>
         </)" +
         layout.substr(0, layout.find(' ')) + ">");
    EXPECT_TRUE(Near(Named("A").LocalPosition(), a)) << layout;
    EXPECT_TRUE(Near(Named("B").LocalPosition(), b)) << layout;
    EXPECT_TRUE(Near(Named("C").LocalPosition(), c)) << layout;
  }
}

TEST_F(LayoutTest, AChangedTextResizesTheGroupsAroundItAtOnceAlsoWhenHidden) {
  Show(R"(<VerticalLayout name="Page" active="false" size="300,0" stretch="true" fitChildren="true">
            <SizeFitter width="false"/>
            <Text name="Story" fontSize="40"/>
            <Object name="Foot" size="50">
              <HorizontalLayout name="Row" padding="10">
                <SizeFitter/>
                <Text name="Word" fontSize="40"><SizeFitter/></Text>
              </HorizontalLayout>
            </Object>
          </VerticalLayout>)");
  Named<Text>("Word").SetText("你好你");
  // Three characters of 40 make 120, plus 10 of padding on either side; the height is one line of
  // 50 plus 20. No frame passes before the check.
  EXPECT_TRUE(Near(Named("Row").Size(), {140, 70}));
  Named<Text>("Story").SetText("一二三四五六七八九十");
  // Ten characters need 400 but the page is 300 wide, so they take two lines: 2 * 50 + 50 for Foot
  // = 150.
  EXPECT_TRUE(Near(Named("Page").Size(), {300, 150}));
  EXPECT_EQ(Logged("does not settle"), 0);
}

TEST_F(LayoutTest, AGridThatIsSwitchedOffLeavesItsChildrenWhereTheyWouldBe) {
  Show(R"(<GridLayout name="Grid" size="400"><Object name="A"/></GridLayout>)");
  SceneObject* second = Named("A").Clone(&Named("Grid"));
  Named<GridLayout>("Grid").SetEnabled(false);
  // With A gone, a working grid would centre the clone at 0. Switched off, it leaves it at 50, its
  // place beside A.
  Named("A").Destroy();
  Frames();
  EXPECT_TRUE(Near(second->LocalPosition(), {50, 0}));
}

}  // namespace
}  // namespace engine

/*
 * Runs a module with a place of its own and then one without, and follows what stands behind them
 * in the lesson's left area. The place has to outlast the first module's slide out of view, and
 * the backdrop takes over once the second module is reached.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class IndoorModule : public LessonModule {};
class OutdoorModule : public LessonModule {};

using PlaysInTest = LessonTest;

TEST_F(PlaysInTest, ThePlaceFillsTheAreaUntilItsModuleHasSlidAwayAndThenTheHillsReturn) {
  Define<IndoorModule>();
  Define<OutdoorModule>();
  BuiltIn().Define("LessonModule/IndoorModule.xml", R"(
      <Object anchor="fill"><IndoorModule/><PlaysIn Place="LessonModule/Places/Studio"/></Object>)");
  AddModule("IndoorModule", {{"start_sentence", Lines({"in"})}});
  AddModule("OutdoorModule", {{"start_sentence", Lines({"out"})}});

  const Ref<SceneObject> module = Reach<IndoorModule>().object;
  SceneObject& area = *LessonManager::S().lessonPanel->object->Find("Left");
  const SceneObject& place = *area.Find("Place");
  const CanvasGroup& hills = *area.Find("Backdrop")->Get<CanvasGroup>();

  // The reference is tested first because the module's object may be gone while the lesson plays
  // on. A position beyond the area's width means that it has slid out completely, yet the place
  // must still be there.
  ASSERT_TRUE(PlayUntil([&] { return module && module->LocalPosition().x > area.Size().x; }));
  EXPECT_TRUE(place.IsShown());
  EXPECT_EQ(place.Position(), area.Position());
  EXPECT_EQ(place.Size().x, area.Size().x);
  EXPECT_NEAR(place.Size().y, 1440, 0.5);
  EXPECT_EQ(hills.alpha, 0);

  Reach<OutdoorModule>();
  EXPECT_FALSE(place.IsShown());
  EXPECT_EQ(hills.alpha, 1);
}

}  // namespace
}  // namespace nimbra

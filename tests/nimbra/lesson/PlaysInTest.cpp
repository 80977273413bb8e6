/*
 * Checks the scenery behind a lesson module: where it hangs, how it is sized, and how it leaves
 * when its module does. The tests name the scenery in a module's XML, or slide scenes out by hand,
 * then compare positions in the "Left" area of the lesson panel. Module types, XML and the list of
 * modules are all set up before Reach plays the lesson up to the module wanted.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/GoesOn.h"
#include "engine/screen/Screen.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/show/SlideOut.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class IndoorModule : public LessonModule {};
class OutdoorModule : public LessonModule {};

using PlaysInTest = LessonTest;

TEST_F(PlaysInTest, ThePlaceLeavesWithItsModuleAndTheNextOneStandsBehindItAlready) {
  Define<IndoorModule>();
  Define<OutdoorModule>();
  BuiltIn().Define("LessonModule/IndoorModule.xml", R"(
      <Object anchor="fill"><IndoorModule/><PlaysIn Place="LessonModule/Places/Studio"/></Object>)");
  BuiltIn().Define("LessonModule/OutdoorModule.xml", R"(
      <Object anchor="fill"><OutdoorModule/><PlaysIn Scene="LessonModule/Places/Station"/></Object>)");
  AddModule("IndoorModule", {{"start_sentence", Lines({"in"})}});
  AddModule("OutdoorModule", {{"start_sentence", Lines({"out"})}});
  AddModule("IndoorModule", {{"start_sentence", Lines({"in"})}});

  // A Ref turns empty once its object is gone, so the wait below can test it before it reads the
  // position.
  const Ref<SceneObject> module = Reach<IndoorModule>().object;
  SceneObject& area = *LessonPanel::OfLesson()->object->Find("Left");
  const Ref<SceneObject> studio = area.Find("Place");
  EXPECT_EQ(studio->Size().x, area.Size().x);
  EXPECT_NEAR(studio->Size().y, 1440, 0.5);
  EXPECT_FALSE(area.Find("Hills")->IsShown());

  const float rest = module->Position().x;
  ASSERT_TRUE(PlayUntil([&] { return module && module->Position().x > rest + 20; }));
  // At rest the studio stood at the area's own x, so its offset from the area must equal the way
  // the module has gone: a module 23 to the right of its rest needs a studio 23 to the right of
  // the area.
  EXPECT_NEAR(studio->Position().x - area.Position().x, module->Position().x - rest, 0.01);
  const Ref<SceneObject> station = area.Find("Station");
  ASSERT_TRUE(station);
  // The next place is there while the first is still sliding, and it stands at rest instead of
  // moving in.
  EXPECT_EQ(station->Position(), area.Position());

  Reach<OutdoorModule>();
  EXPECT_FALSE(studio);
  EXPECT_TRUE(station->IsShown());
}

TEST_F(PlaysInTest, APlaceThatGoesOnBeyondTheScreenLeavesAllTheSame) {
  Define<IndoorModule>();
  AddModule("IndoorModule", {{"start_sentence", Lines({"long"}, 9)}});
  Reach<IndoorModule>();
  SceneObject& area = *LessonPanel::OfLesson()->object->Find("Left");
  for (const char* scene : {"Puzzle/BareWall", "Puzzle/Playroom", "Places/Liner"}) {
    const auto place = Instantiate(std::string("LessonModule/") + scene, &area);
    SlideOut(place);
    Play(0.9);
    for (const GoesOn* picture : place->FindAllBelow<GoesOn>()) {
      // A picture may reach past its own rectangle, so its true left end is taken from Reach. Both
      // edges go through world space, as the picture and the area measure in spaces of their own.
      const float left = picture->object->ToWorld(Vec3(picture->Reach().min, 0)).x;
      EXPECT_GT(left, area.ToWorld(Vec3(area.LocalRect().max, 0)).x) << scene;
    }
    place->Destroy();
  }
}

TEST_F(PlaysInTest, APlacesLineLiesAtTheSameShareOfAPhonesHeight) {
  Define<IndoorModule>();
  BuiltIn().Define("LessonModule/IndoorModule.xml", R"(
      <Object anchor="fill">
        <IndoorModule/><PlaysIn Place="LessonModule/Places/Studio" Line="0.25"/>
      </Object>)");
  AddModule("IndoorModule", {{"start_sentence", Lines({"in"})}});
  Reach<IndoorModule>();

  SceneObject& area = *LessonPanel::OfLesson()->object->Find("Left");
  const SceneObject& place = *area.Find("Place");
  ASSERT_EQ(area.Size().y, 1080);
  // A line at 0.25 lies 1440 / 4 = 360 above the place's bottom and must meet the area at 1080 / 4
  // = 270, so the place's bottom hangs 90 below the area's.
  const float bottom = area.ToLocal(place.ToWorld(Vec3(place.LocalRect().min, 0))).y;
  EXPECT_NEAR(bottom + 1440 / 4, area.LocalRect().min.y + 1080 / 4, 0.1);
}

TEST_F(PlaysInTest, ABookMakesRoomOnWideScreensAndIsWholeOnOneHeldUpright) {
  Define<IndoorModule>();
  BuiltIn().Define("LessonModule/IndoorModule.xml", R"(
      <Object anchor="fill"><IndoorModule/><LessonModule.Book.Desk name="Desk"/></Object>)");
  AddModule("IndoorModule", {{"start_sentence", Lines({"in"})}});
  const SceneObject& book = *Reach<IndoorModule>().object->Find("Desk/Book");

  struct Case {
    glm::ivec2 screen;
    float aside;
  };
  // The same module stays on while the screen changes shape, so the book has to move again each
  // time and must return to 0 on the upright screens.
  for (const auto& [screen, aside] :
       {Case{{1280, 720}, 64.8f}, {{1024, 768}, 28.8f}, {{720, 1280}, 0}, {{720, 1600}, 0}}) {
    stage->SetScreenSize(screen);
    Play(0.1);
    EXPECT_NEAR(book.LocalPosition().x, aside, 0.1) << screen.x << 'x' << screen.y;
  }
}

TEST_F(PlaysInTest, SceneryThatLeavesWithItsModuleUncoversTheHillsAtOnce) {
  Define<OutdoorModule>();
  BuiltIn().Define("LessonModule/OutdoorModule.xml", R"(
      <Object anchor="fill">
        <OutdoorModule/><CoversBackdrop Covers="Sky"/><Image name="Sky" size="600"><GoesOn/></Image>
      </Object>)");
  for (int i = 0; i < 2; ++i)  // the last one would stay
    AddModule("OutdoorModule", {{"start_sentence", Lines({"out"})}});
  const Ref<SceneObject> module = Reach<OutdoorModule>().object;
  const CanvasGroup& hills = *module->Root()->Find("Places")->Get<CanvasGroup>();

  ASSERT_TRUE(PlayUntil([&] { return hills.alpha == 0; }));
  const float rest = module->LocalPosition().x;
  ASSERT_TRUE(PlayUntil([&] { return module && module->LocalPosition().x > rest + 20; }));
  // The hills are back in full while the sky has barely moved; a slow fade would leave a gap
  // behind the departing picture.
  EXPECT_EQ(hills.alpha, 1);
}

}  // namespace
}  // namespace nimbra

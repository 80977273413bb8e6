#include "engine/draw/Canvas.h"
#include "engine/draw/Display.h"
#include "engine/draw/Texture.h"
#include "engine/model/MeshRenderer.h"
#include "nimbra/widgets/decorations/BotAnimationControl.h"
#include "nimbra/widgets/decorations/Gradient.h"
#include "nimbra/widgets/decorations/ImageColor.h"
#include "nimbra/widgets/decorations/SpineClipSetter.h"
#include "nimbra/widgets/decorations/UIParticleSystem.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using DecorationsTest = OnCanvas<SystemTest>;

TEST_F(DecorationsTest, WavesSinkAndRiseEachAtItsOwnPace) {
  Show(R"(<WaveAnim WaveTop="Top" WaveMiddle="Middle" TopPercent="0.5" MiddlePercent="0.2"/>
          <Object name="Top" at="7,100" size="200"/> <Object name="Middle"/>
          <FollowSceneObject name="Boat" Target="Top" at="0,130"/>)");
  const struct {
    double seconds;
    const char* layer;
    Vec2 place;
  } moments[] = {{1, "Top", {7, 0}},     {1, "Boat", {0, 30}},  {2, "Middle", {0, -20}},
                 {2.5, "Top", {7, 100}}, {3, "Middle", {0, 0}}, {6, "Top", {7, 0}}};
  for (const auto& [seconds, layer, place] : moments) {
    while (Now().time < seconds) Frames();
    EXPECT_TRUE(Near(Named(layer).LocalPosition(), place, 3)) << layer << " at " << seconds;
  }
}

TEST_F(DecorationsTest, AnAnswerColoursItsImageWithinASecondOfTheLessonsTime) {
  using enum ImageColor::ColorResult;
  for (const auto& [result, hex] :
       {std::pair{SUCCESS, "#85F177"}, {FAILURE, "#FFE284"}, {NONE, "#FFE284"}}) {
    Show(R"(<Image name="Frame" color="#00000000"/>)");
    Image& image = Named<Image>("Frame");
    const Ref<ImageColor> flash = ImageColor::BeginColor(&image, result);
    Frames(2);
    SetTimeScale(0);
    Frames(60);
    EXPECT_NEAR(image.color.a, 0.19, 1e-4);
    SetTimeScale(1);
    Frames(30);
    EXPECT_EQ(image.color, Color::FromHex(hex));
    EXPECT_FALSE(flash);
  }
}

TEST_F(DecorationsTest, TheUsualColourWaitsForTheGreenAndANewAnswerForNothing) {
  using enum ImageColor::ColorResult;
  Show(R"(<Image name="Frame" color="#FFE284"/>)");
  Image& image = Named<Image>("Frame");
  const Color green = *Color::FromHex("#85F177"), yellow = image.color;
  const auto begin = [&](std::initializer_list<ImageColor::ColorResult> results) {
    for (const auto result : results) ImageColor::BeginColor(&image, result);
  };
  begin({NONE, SUCCESS, NONE, NONE});
  Frames(32);
  EXPECT_GT(image.color.r, green.r);  // it has been there, and is on its way back
  EXPECT_LT(image.color.r, (green.r + yellow.r) / 2);
  begin({SUCCESS});
  Frames(32);
  EXPECT_EQ(image.color, green);
  begin({SUCCESS, NONE});
  Frames(64);
  EXPECT_EQ(image.color, yellow);
  EXPECT_FALSE(image.object->Get<ImageColor>());
}

TEST_F(DecorationsTest, AGradientDyesFromSideToSide) {
  const Color own{0.5f, 0.5f, 0.5f, 1}, red{1, 0, 0, 1};
  const struct {
    std::string settings;
    Color lowerLeft, upperRight;
  } cases[] = {{"", kBlack, own},
               {R"(Offset="0.5")", kBlack, {0.25f, 0.25f, 0.25f, 1}},
               {R"(BlendMode="Add")", own, kWhite},
               {R"(BlendMode="Override" colors="0.5: #f00" alphas="0: 0; 2: 1")", red.WithAlpha(0),
                red.WithAlpha(0.5f)},
               {R"(GradientType="Vertical" Offset="-1")", kBlack, kBlack},  // it has no height
               {R"(enabled="false")", own, own}};
  for (const auto& [settings, lowerLeft, upperRight] : cases) {
    Show(R"(<Gradient name="Dye" )" + settings + "/>");
    Mesh mesh;
    mesh.AddQuad({{-20, 5}, {60, 5}}, kWholeTexture, own);
    Named<Gradient>("Dye").Modify(mesh);
    EXPECT_EQ(mesh.vertices[0].color, lowerLeft) << settings;
    EXPECT_EQ(mesh.vertices[2].color, upperRight) << settings;
  }
}

TEST_F(DecorationsTest, UIParticlesAreFewSquaresThatMoveInAPause) {
  Show(R"(<UIParticleSystem name="Alone"/>
          <UIParticleSystem name="Snow" particleSprite="Kit/Art/Star">
            <ParticleEmitter burst="50" spread="0" speed="30" particleSize="10" particleRotation="90"
                             lifetime="5"/>
          </UIParticleSystem>)");
  EXPECT_FALSE(Named<UIParticleSystem>("Alone").Enabled());
  EXPECT_FALSE(ReachablePoint(Named("Snow")));
  SetTimeScale(0);
  Frames(30);
  Mesh mesh;
  for (Graphic* graphic : Named("Snow").FindAllBelow<Graphic>()) graphic->BuildMesh(mesh);
  ASSERT_EQ(mesh.vertices.size(), 20u * 4);
  EXPECT_TRUE(mesh.parts.at(0).texture);
  EXPECT_TRUE(Near(mesh.vertices[0].position, {-5, 35}));
  EXPECT_TRUE(Near(mesh.vertices[2].position, {5, 25}));
}

TEST_F(DecorationsTest, UIParticlesMayStayBehindOrFlyInPixels) {
  Show(R"(<UIParticleSystem name="Trail">
            <ParticleEmitter worldSpace="true" rate="1" loop="true" particleSize="0" lifetime="5"/>
          </UIParticleSystem>
          <UIParticleSystem name="Pixels" shapeScaling="true">
            <ParticleEmitter burst="1" spread="0" radius="60" particleSize="0" lifetime="5"/>
          </UIParticleSystem>)");
  Play(0.5);
  Named("Trail").SetAnchoredPosition({200, 0});
  Play(1);
  Mesh mesh;
  for (const char* name : {"Trail", "Pixels"}) Named<UIParticleSystem>(name).BuildMesh(mesh);
  ASSERT_EQ(mesh.vertices.size(), 3u * 4);
  EXPECT_TRUE(Near(mesh.vertices[0].position, {-200, 0}));
  EXPECT_TRUE(Near(mesh.vertices[4].position, {0, 0}));
  const float scale = Named("Pixels").FindAbove<Canvas>()->ScaleFactor();
  ASSERT_NE(scale, 1);
  EXPECT_TRUE(Near(mesh.vertices[8].position, {0, 60 / scale}));
}

TEST(SheetTest, AParticleRunsThroughItsTiles) {
  using Sheet = UIParticleSystem::Sheet;
  using enum Sheet::Animation;
  const std::pair<Sheet, Vec2> cases[] = {{{WholeSheet, 4, 2}, {0, 0.5f}},
                                          {{WholeSheet, 4, 2, 0, 2}, {0.25f, 0}},
                                          {{SingleRow, 4, 2, 3}, {0.5f, 0.5f}},
                                          {{WholeSheet, 4, 2, 0, 1, {{0, 0.9f}}}, {0.75f, 0.5f}},
                                          {{WholeSheet, 4, 2, 0, 1, {}, 0.7f}, {0.5f, 0}},
                                          {{WholeSheet, 4, 2, 0, 1, {}, 0.1f}, {0, 0}}};
  for (const auto& [sheet, corner] : cases) {
    EXPECT_TRUE(Near(sheet.TileAt(0.6f).min, corner));
    EXPECT_TRUE(Near(sheet.TileAt(0.6f).Size(), {0.25f, 0.5f}));
  }
  EXPECT_EQ((Sheet{WholeSheet, 0, 0}.TileAt(0.6f)), kWholeTexture);
}

TEST_F(DecorationsTest, AClipSetterPlaysOnlyChanges) {
  Show(R"(<SkeletonView name="Pet"><SpineClipSetter AnState="Idle"/></SkeletonView>)");
  Frames(2);
  EXPECT_EQ(Named<SkeletonView>("Pet").Animation(), "");
  using enum SpineClipSetter::State;
  for (const auto& [state, animation] : {std::pair{ShowStar, "cx"}, {Hide, "dj2"}, {Idle, "dj"}}) {
    Named<SpineClipSetter>("Pet").AnState = state;
    Frames();
    EXPECT_EQ(Named<SkeletonView>("Pet").Animation(), animation);
  }
}

TEST_F(DecorationsTest, OfOpenAndCloseOnlyTheLastCounts) {
  BuiltIn().Define("Bot.xml", R"(<Clips start="Shut"><Clip name="Shut"/><Clip name="Wide"/>
      <Trigger name="Open" from="Shut" to="Wide"/><Trigger name="Close" from="Wide" to="Shut"/></Clips>)");
  Show(R"(<Animator name="Bot" clips="Bot"><BotAnimationControl/></Animator>)");
  Frames();
  for (const char* operation : {"Close", "Open"})
    Named<BotAnimationControl>("Bot").Perform(operation);
  Frames(3);
  EXPECT_EQ(Named<Animator>("Bot").State(), "Wide");
}

TEST_F(DecorationsTest, APictureScrollsOverAMesh) {
  Pixels stripes({2, 1}, {255, 0, 0, 255});
  stripes.At(1, 0) = {0, 0, 255, 255};
  const auto picture = std::make_shared<Texture>(stripes);
  picture->repeats = true;
  MeshPart wall{.points = {{{-9, -9, 5}}, {{9, -9, 5}}, {{0, 9, 5}}},
                .paints = {3, {.uv = {0.25f, 0.5f}}},
                .triangles = {0, 1, 2},
                .material = {.texture = picture, .twoSided = true, .unlit = true}};
  SceneObject* scene =
      Screen(R"(<Camera><MeshRenderer name="Wall"><ScrollingUVs/></MeshRenderer></Camera>)");
  scene->FindBelow<MeshRenderer>()->mesh =
      std::make_shared<ModelMesh>(ModelMesh{{std::make_shared<MeshPart>(wall)}});
  for (const bool red : {true, false, true}) {
    EXPECT_EQ(TakePicture().At(640, 360).r > 200, red) << Now().time;
    Play(1);
  }
}

}  // namespace
}  // namespace nimbra

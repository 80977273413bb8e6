/*
 * Sets up cameras, canvases and solids and checks which of them ends up in front, both on the
 * screen and in a texture. The first tests change a camera between calls of Seen and compare the
 * letters drawn. The last two compare numbers instead: they convert points between the screen, a
 * viewport, a canvas and the world, where the expected values follow from the 80-pixel test screen
 * or the size set.
 */
#include "engine/draw/Canvas.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Solid.h"
#include "engine/draw/gl/Gpu.h"
#include "tests/engine/draw/DrawTest.h"

namespace engine {
namespace {

using ViewTest = DrawTest;

// Red, in the upper left quarter of a view that is 10 units high; seen only from the front.
class RedSquare : public Solid {
  struct Program : GlProgram {
    Program()
        : GlProgram(R"(uniform mat4 toClip;
                       void main() {
                         vec2 corner = vec2(gl_VertexID % 2 - 1, gl_VertexID / 2);
                         gl_Position = toClip * vec4(corner * 5.0, 0, 1);
                       })",
                    "out vec4 color; void main() { color = vec4(1, 0, 0, 1); }") {}
  };

  void Draw(const SolidPass& pass) override {
    const Program& program = pass.gpu.Shared<Program>();
    program.Use();
    glUniformMatrix4fv(program.Uniform("toClip"), 1, GL_FALSE, &pass.worldToClip[0].x);
    glEnable(GL_CULL_FACE);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }
};

TEST_F(ViewTest, CamerasDrawTheirLayersIntoTheirViewportsByDepth) {
  // Cameras draw from the lowest depth up, and a canvas without a camera comes last. The viewport
  // of Corner starts in the middle and is cut off at the edge of the screen, so its view fits the
  // upper right quarter. Main has no layers but still draws the canvas that names it.
  SceneObject* scene = Screen(R"(<Object>
    <Camera name="Corner" at="0,0,-10" depth="2" viewport="0.5,0.5,1,1" layers="Teacher" background="#00f"/>
    <Camera name="Main" at="0,0,-10" depth="1" layers="" background="#0f0"/>
    <Image name="Sprite" layer="Teacher" size="5,10" at="2.5,0" color="#f00"/>
    <Canvas name="Ui" camera="Main"><Image name="A" anchor="0,0,1,0.75"/></Canvas>
    <Canvas name="Overlay"><Image name="B" anchor="0.75,0,1,0.75" color="#ff0"/></Canvas>
  </Object>)");
  EXPECT_EQ(Seen(), "GGBR/WWBY/WWWY/WWWY");
  // Corner is now drawn first, and the background of Main wipes it out.
  scene->Find("Corner")->Get<Camera>()->depth = 0;
  EXPECT_EQ(Seen(), "GGGG/WWWY/WWWY/WWWY");
  // The canvas Ui goes along with its camera, while Overlay stays.
  scene->Find("Main")->SetActive(false);
  EXPECT_EQ(Seen(), "..BR/..BY/...Y/...Y");
}

TEST_F(ViewTest, SolidsHideWhatStandsBehindThem) {
  SceneObject* scene = Screen(R"(<Object>
    <Camera name="Below" depth="-1" layers="" background="#00f"/>
    <Camera name="Eye" at="0,0,-10"/>
    <Image name="Before" size="2.5,10" at="-3.75,0,-1" color="#0f0"/>
    <Image name="Behind" size="10,2.5" at="0,3.75,1"/>
    <Canvas name="Overlay"><Image name="A" anchor="0.75,0,1,0.25" color="#ff0"/></Canvas>
  </Object>)");
  scene->Add<RedSquare>();
  Camera& eye = *scene->Find("Eye")->Get<Camera>();
  eye.nearPlane = 2;
  // The order in depth has to hold with and without oversampling, for a factor that is not whole,
  // and for a far plane that spreads the depth values over 1000 units.
  for (const auto& [oversampling, farPlane] : {std::pair{2.0f, 1000}, {1, 1000}, {1.5f, 20}}) {
    eye.oversampling = oversampling;
    eye.farPlane = farPlane;
    EXPECT_EQ(Seen(), "GRWW/GRBB/GBBB/GBBY") << oversampling;
  }
}

TEST_F(ViewTest, ARenderTextureCanBeReadAndShownAndOutlastsItsCamera) {
  Camera* camera = Screen("<Camera at='0,0,-10'/>")->Get<Camera>();
  camera->object->Add<RedSquare>();
  camera->target = std::make_shared<RenderTexture>(glm::ivec2(64));
  // No background has been set, so what the square leaves free is transparent.
  EXPECT_EQ(Letters(camera->target->Read()), "RR__/RR__/____/____");

  Show("<Image name='A' anchor='fill'/><RawImage name='B' size='40'/>")
      ->FindBelow<RawImage>()
      ->texture = camera->target;
  camera->background = {0, 0, 1, 1};
  EXPECT_EQ(Seen(), "WWWW/WRBW/WBBW/WWWW");
  // The image shares ownership of the target, which therefore keeps its last picture after the
  // camera is gone.
  camera->object->Destroy();
  EXPECT_EQ(Seen(), "WWWW/WRBW/WBBW/WWWW");
}

TEST_F(ViewTest, ACanvasFillsEveryShapeOfScreen) {
  SceneObject* canvas =
      Screen("<Object><Camera name='Eye' at='3,0,-100'/><Canvas name='Ui' camera='Eye'/></Object>")
          ->Find("Ui");
  // The canvas measures at least 1920 x 1080 and grows in one direction to match the screen. For
  // 1024 x 768 the smaller ratio is 1024 / 1920, about 0.533, and 768 divided by it gives 1440.
  const std::pair<glm::ivec2, Vec2> cases[] = {
      {{1280, 720}, {1920, 1080}}, {{1024, 768}, {1920, 1440}}, {{1560, 720}, {2340, 1080}}};
  for (const auto& [screen, size] : cases) {
    stage->SetScreenSize(screen);
    EXPECT_LT(glm::distance(canvas->Size(), size), 0.01f) << screen.x;
    const View view = ViewOf(*canvas);
    // The upper right corner of the canvas must land on that of the screen, and the lower left of
    // the screen on minus half the size, as local points count from the centre. The camera stands
    // at x = 3, so the canvas has to follow it.
    EXPECT_LT(
        glm::distance(Vec2(view.WorldToScreen(canvas->ToWorld({size / 2.0f, 0}))), Vec2(screen)),
        0.1f);
    EXPECT_LT(glm::distance(view.ScreenToLocal(*canvas, {0, 0}).value(), -size / 2.0f), 0.1f);
  }
  // The last canvas is 1080 units high in a view of 10 world units, and 10 / 1080 is 1 / 108.
  EXPECT_NEAR(canvas->WorldScale().y, 1 / 108.0f, 1e-6f);
}

TEST_F(ViewTest, APerspectiveViewConvertsBothWays) {
  const View view = Screen(R"(<Camera orthographic="false" fieldOfView="90" at="0,0,5"
                                      rotation="0,180,0" viewport="0.5,0,0.5,0.5"/>)")
                        ->Get<Camera>()
                        ->GetView();
  // At a distance of 2, an angle of 90 degrees reaches 2 to each side. The camera looks back along
  // -z from z = 5, so the point lies at z = 3, and its right is -x.
  EXPECT_LT(glm::distance(view.ViewportToWorld({1, 1, 2}), Vec3(-2, 2, 3)), 1e-3f);
  // The viewport is the lower right quarter, 40 to 80 across and 0 to 40 up, so its upper right
  // corner is 80, 40. The third number is the distance from the camera.
  EXPECT_LT(glm::distance(view.WorldToScreen({-2, 2, 3}), Vec3(80, 40, 2)), 1e-3f);
  EXPECT_LT(glm::distance(view.ScreenRay({60, 20}).direction, Vec3(0, 0, -1)), 1e-3f);
}

}  // namespace
}  // namespace engine

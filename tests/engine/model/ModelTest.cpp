/*
 * Builds one small glTF model in memory and checks what the engine makes of it: posed corners,
 * bone transforms, the colour at the middle of the screen, or the lines logged for a faulty file.
 * Tests change a copy of its Json, register it under a fixed asset name and create an instance
 * from markup. After that they let stage time pass before they measure. Bones, springs and ray
 * casts on colliders are tested here too, the last two without a model.
 */
#include "engine/core/Assets.h"
#include "engine/draw/Display.h"
#include "engine/draw/PictureFile.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "engine/model/Colliders.h"
#include "engine/model/Gltf.h"
#include "engine/model/Light.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/Model.h"
#include "engine/model/ModelAnimation.h"
#include "engine/model/SpringBone.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

// A red triangle that faces the viewer from one unit nearer than its node. Its third corner hangs
// on the bone "Arm", and the shape "wide" moves the second. "turn" swings the arm a quarter round
// in a second; "slide" moves it to x = 4 and widens the shape in two.
Json Triangle() {
  // The file's z axis is the reverse of the engine's, so corners stored at z = 1 are found at z =
  // -1, towards a camera that stands at negative z.
  Json gltf = Json::parse(R"({
    "asset": {"version": "2.0"}, "accessors": [], "bufferViews": [],
    "scenes": [{"nodes": [0, 2]}],
    "nodes": [{"name": "Root", "children": [1]}, {"name": "Arm"}, {"name": "Skin", "mesh": 0, "skin": 0}],
    "skins": [{"joints": [0, 1]}],
    "materials": [{"pbrMetallicRoughness": {"baseColorFactor": [1, 0, 0, 1]}}],
    "meshes": [{"extras": {"targetNames": ["wide"]}, "primitives": [{
      "attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2}, "targets": [{"POSITION": 3}],
      "material": 0}]}],
    "animations": [
      {"name": "turn", "samplers": [{"input": 4, "output": 5}],
       "channels": [{"sampler": 0, "target": {"node": 1, "path": "rotation"}}]},
      {"name": "slide", "samplers": [{"input": 6, "output": 7}, {"input": 6, "output": 4}],
       "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}},
                    {"sampler": 1, "target": {"node": 2, "path": "weights"}}]}]})");
  struct Numbers {
    const char* type;
    int count;
    std::vector<float> values;
  };
  // Half is the sine and cosine of 45 degrees, so the last key of "turn" is a quarter round about
  // x.
  const float half = std::sqrt(0.5f);
  std::string bytes;
  // Each entry becomes the accessor of its position in this list, so the numbers in the Json above
  // depend on the order. Entry 4, {0, 1}, serves both as the times of "turn" and as the shape
  // weights of "slide". Entry 8, a single NAN, is there for a fault test to point at.
  for (const auto& [type, count, values] :
       std::vector<Numbers>{{"VEC3", 3, {-2, -2, 1, 2, -2, 1, 0, 2, 1}},
                            {"VEC4", 3, {0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0}},
                            {"VEC4", 3, {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0}},
                            {"VEC3", 3, {0, 0, 0, 2, 0, 0, 0, 0, 0}},
                            {"SCALAR", 2, {0, 1}},
                            {"VEC4", 2, {0, 0, 0, 1, half, 0, 0, half}},
                            {"SCALAR", 2, {0, 2}},
                            {"VEC3", 2, {0, 0, 0, 4, 0, 0}},
                            {"SCALAR", 1, {NAN}}}) {
    const size_t length = values.size() * sizeof(float);
    // The view's number and its byte offset are taken before anything is added, so accessor, view
    // and bytes stay in step. Even the joint numbers are stored as floats, so one component type
    // serves all.
    gltf["accessors"].push_back({{"bufferView", gltf["bufferViews"].size()},
                                 {"componentType", 5126},
                                 {"type", type},
                                 {"count", count}});
    gltf["bufferViews"].push_back(
        {{"buffer", 0}, {"byteOffset", bytes.size()}, {"byteLength", length}});
    bytes.append(reinterpret_cast<const char*>(values.data()), length);
  }
  gltf["buffers"][0] = {{"byteLength", bytes.size()}, {"uri", "Triangle.bin"}};
  // The bytes are registered under the name that the uri gives beside the model, so they have to
  // be defined before the model is read.
  BuiltIn().Define("Models/Triangle.bin", bytes);
  return gltf;
}

// Takes a variable number of arguments because a point's commas would split it into several. The
// actual point is printed on failure, since the distance alone says little.
#define EXPECT_AT(actual, ...)                               \
  EXPECT_LT(glm::distance(actual, Vec3(__VA_ARGS__)), 0.02f) \
      << testing::PrintToString(std::vector{(actual).x, (actual).y, (actual).z})

class ModelTest : public StageTest {
 protected:
  // The asset name is the same on each call, so a test that tries several files destroys the
  // former model and lets a frame pass before the next.
  SceneObject* Make(const Json& gltf = Triangle()) {
    BuiltIn().Define("Models/Triangle.gltf", gltf.dump());
    return Screen("<ModelInstance model='Models/Triangle' layer='Model'/>");
  }

  // The position after shapes and bones have been applied, numbered as in the file's list of
  // corners.
  static Vec3 Corner(SceneObject* model, int index) {
    const MeshRenderer& skin = *model->FindBelow<MeshRenderer>();
    return skin.PosedPoints(*skin.mesh->parts.at(0)).at(index).position;
  }

  static Rgba Middle() {
    const Pixels picture = TakePicture();
    return picture.At(picture.size.x / 2, picture.size.y / 2);
  }
};

TEST_F(ModelTest, ShapesAndBonesBendEachCopyByItself) {
  SceneObject* model = Make();
  SceneObject* copy = model->Clone(nullptr);
  MeshRenderer& skin = *copy->FindBelow<MeshRenderer>();
  // Half of the shape's shift of 2 takes the second corner from x = 2 to 3. The unknown shape must
  // change nothing.
  skin.SetShapeWeight(skin.ShapeIndex("wide"), 50);
  skin.SetShapeWeight(skin.ShapeIndex("unknown"), 100);
  copy->Find("Arm")->SetLocalPosition({0, 5, 0});

  EXPECT_AT(Corner(copy, 1), 3, -2, -1);
  EXPECT_AT(Corner(copy, 2), 0, 7, -1);
  EXPECT_AT(Corner(model, 1), 2, -2, -1);
  EXPECT_AT(Corner(model, 2), 0, 2, -1);
  // A copy must not gain a second set of nodes by building the model again on top of the cloned
  // ones.
  EXPECT_EQ(copy->Subtree().size(), model->Subtree().size());
}

TEST_F(ModelTest, AClipEndsOnceAndHoldsItsLastPoseOrLoops) {
  SceneObject* model = Make();
  ModelAnimation& player = *model->Get<ModelAnimation>();
  int ends = 0;
  player.Play("turn").Then(this, [&] { ++ends; });
  // The clip lasts one second, so two more pass after its end; it must tell its end once and keep
  // the last pose.
  Play(3);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_AT(Corner(model, 2), 0, -1, -2);  // it has tipped towards the viewer

  player.Play("slide", true);
  // 2.5 s into a clip of 2 s is 0.5 s into its second round, a quarter of the way: the arm is at 4
  // / 4 = 1 and the shape adds 2 / 4 = 0.5.
  Play(2.5);
  EXPECT_TRUE(player.IsPlaying());
  EXPECT_AT(Corner(model, 2), 1, 2, -1);  // and the turn, which this clip lacks, is undone
  EXPECT_AT(Corner(model, 1), 2.5, -2, -1);

  // An unknown clip completes at once, so that whoever waits for it goes on.
  EXPECT_TRUE(player.Play("unknown").Completed());
  EXPECT_EQ(Logged("no clip unknown"), 1);
}

TEST_F(ModelTest, ACrossFadeMixesBothClipsAndSilencesTheFirst) {
  SceneObject* model = Make();
  ModelAnimation& player = *model->Get<ModelAnimation>();
  const Completion slide = player.Play("slide");
  Play(1);
  player.CrossFade("turn", 1);
  // The first clip still moves the arm during the fade, but its completion ends as soon as the
  // fade begins, and not as completed.
  EXPECT_TRUE(slide.Ended() && !slide.Completed());

  for (const float x : {1.5f, 0.0f}) {  // half of the 3 that it has slid to; then none
    Play(0.5);
    // The bone's own transform is read next, so the poses have to be settled first.
    SettlePoses();
    EXPECT_AT(model->Find("Arm")->LocalPosition(), x, 0, 0);
  }
}

TEST_F(ModelTest, ACopyOfARestedModelIsNotBentByThePoseItWasTakenIn) {
  SceneObject* model = Make();
  model->Get<ModelAnimation>()->Play("slide", true);
  Play(1);
  SettlePoses();
  // Rest has to come before Clone: the arm has slid to about x = 2, and a copy taken like this
  // would hold that as its resting place. "turn" does not move the arm's position, so nothing
  // would put it right.
  model->Get<ModelAnimation>()->Rest();
  SceneObject* copy = model->Clone(model->Parent());

  copy->Get<ModelAnimation>()->Play("turn");
  Play(1);
  SettlePoses();
  EXPECT_AT(copy->Find("Arm")->LocalPosition(), 0, 0, 0);
  EXPECT_NE(model->Find("Arm")->LocalPosition().x, 0);  // it slides on
}

TEST_F(ModelTest, ACrossFadeSwitchesWhatOneClipHides) {
  SceneObject* model = Make();
  ModelAnimation& player = *model->Get<ModelAnimation>();
  player.Play("slide");
  Play(0.5);
  // One key at time 0 holds the scale at zero throughout, which is how a clip hides a part.
  ModelClip hide{.name = "hide", .length = 1};
  hide.channels.push_back(
      {.node = "Arm", .property = ModelClip::Property::Scale, .times = {0}, .values = {Vec4(0)}});
  player.CrossFade(std::make_shared<ModelClip>(hide), 1);
  // At 0.4 and 0.8 of the fade the scale is the full 1 and then 0, not 0.6 and 0.2: a hidden part
  // is switched and does not shrink.
  for (const float size : {1, 0}) {
    Play(0.4);
    SettlePoses();
    EXPECT_EQ(model->Find("Arm")->LocalScale(), Vec3(size));
  }
}

TEST_F(ModelTest, KeysAreSteppedOrCurvedAsTheFileSays) {
  using enum ModelClip::Channel::Between;
  ModelClip::Channel step{.between = Step, .times = {1, 3}, .values = {Vec4(2), Vec4(6)}};
  // Before the first key its value holds; from then on each value stays until the next key's very
  // time.
  EXPECT_EQ(step.At(0).x, 2);
  EXPECT_EQ(step.At(2.9f).x, 2);
  EXPECT_EQ(step.At(3).x, 6);

  // The values and slopes of t squared.
  ModelClip::Channel square{.between = Cubic,
                            .times = {1, 3},
                            .values = {Vec4(0), Vec4(1), Vec4(2), Vec4(6), Vec4(9), Vec4(0)}};
  EXPECT_FLOAT_EQ(square.At(1.5f).x, 2.25f);
}

TEST_F(ModelTest, ABrokenFileGivesOneLineAndNoModel) {
  // Each pair is a place in the Json and the value that breaks it. Among them are a node that is
  // its own ancestor, corners that use a missing joint, numbers that point at nothing, times that
  // are no number, curved keys without slopes, a path outside the assets and brackets nested 500
  // deep.
  const std::pair<const char*, Json> faults[] = {
      {"/nodes/1/children", {0}},
      {"/nodes/2/mesh", 7},
      {"/skins/0/joints", {0}},
      {"/skins/0/joints/1", 9},
      {"/accessors/0/count", 4},
      {"/accessors/0/count", 1ull << 62},
      {"/accessors/0/byteOffset", 1ull << 63},
      {"/accessors/3/count", 2},
      {"/accessors/3/sparse", Json::parse(R"({"count": 1, "values": {"bufferView": 0},
          "indices": {"bufferView": 7, "byteOffset": 12, "componentType": 5126}})")},
      {"/bufferViews/0/byteOffset", 100'000},
      {"/bufferViews/0/buffer", 3},
      {"/buffers/0/uri", "/proc/self/exe"},
      {"/meshes/0/primitives/0/indices", 7},
      {"/animations/0/samplers/0/input", 8},
      {"/animations/0/samplers/0/interpolation", "CUBICSPLINE"},
      {"/animations/0/channels/0/sampler", 5},
      {"/extras", Json::parse(std::string(500, '[') + std::string(500, ']'))}};
  // The unchanged file has to be readable, or the faults below would prove nothing.
  ASSERT_NO_THROW(ReadGltf(Triangle().dump(), BuiltIn(), "Models/"));
  for (const auto& [where, value] : faults) {
    Json gltf = Triangle();
    // A place that does not exist yet, such as "/extras", is added by this.
    gltf[Json::json_pointer(where)] = value;
    errors.clear();
    SceneObject* model = Make(gltf);
    // The object from the markup stays, but no part of the model may hang below it.
    EXPECT_EQ(model->ChildCount(), 0) << where;
    EXPECT_EQ(errors.size(), 1u) << where;
    model->Destroy();
    Frames();
  }
  // No header at all, a header that stops after its mark, and one whose version and lengths are
  // nonsense far beyond the file's end.
  for (const std::string& file :
       {std::string(), std::string("glTF"), "glTF" + std::string(40, '\x7f')}) {
    BuiltIn().Define("Cut.glb", file);
    EXPECT_FALSE(BuiltIn().Get<Model>("Cut"));
  }
}

TEST_F(ModelTest, ItIsLitByTheLightsOfItsLayerAndHasNoBack) {
  SceneObject* model = Make();
  SceneObject* room = Screen(R"(<Object>
      <Camera name="Eye" at="0,0,-10" layers="Model" background="#0000ff"/>
      <Light name="Room" kind="ambient" intensity="0.2"/>
      <Light name="Sun" intensity="0.4"/>
      <Light name="Elsewhere" layers="Teacher"/></Object>)");
  // Ambient 0.2 and the sun's 0.4 make 0.6 * 255 = 153. The fourth light belongs to another layer
  // and would make it brighter if it counted.
  EXPECT_NEAR(Middle().r, 153, 2);
  room->Find("Sun")->SetLocalEuler({0, 180, 0});
  // The sun now shines from behind, so the ambient light remains: 0.2 * 255 = 51.
  EXPECT_NEAR(Middle().r, 51, 2);
  room->Find("Sun")->SetPosition({0, 0, -6});  // half its range away, at the corners a bit more
  room->Find("Sun")->Get<Light>()->kind = Light::Kind::Point;
  EXPECT_NEAR(Middle().r, 92, 4);

  model->SetLocalEuler({0, 180, 0});
  // From behind, the triangle is not drawn and the camera's blue background shows.
  EXPECT_EQ(Middle(), (Rgba{0, 0, 255, 255}));
}

TEST_F(ModelTest, APictureColoursItAndMayLetTheBackgroundThrough) {
  Screen("<Camera at='0,0,-10' layers='Model' background='#0000ff'/>");
  // An alpha of 102 is 0.4, chosen to tell the modes apart: OPAQUE ignores it, BLEND gives 0.4 *
  // 255 = 102 green over 0.6 * 255 = 153 blue, and MASK drops the pixel because 0.4 is below the
  // default limit of 0.5.
  BuiltIn().Define("Models/Green.png", EncodePng(Pixels({2, 2}, {0, 255, 0, 102})));
  const std::pair<const char*, Rgba> modes[] = {
      {"OPAQUE", {0, 255, 0}}, {"BLEND", {0, 102, 153}}, {"MASK", {0, 0, 255}}};
  for (const auto& [mode, expected] : modes) {
    Json gltf = Triangle();
    // The update replaces the whole list of materials, so the red of the original is gone. The
    // material is unlit, as this scene has no light.
    gltf.update(Json::parse(R"({"images": [{"uri": "Green.png"}], "textures": [{"source": 0}],
        "materials": [{"pbrMetallicRoughness": {"baseColorTexture": {"index": 0}},
                       "extensions": {"KHR_materials_unlit": {}}}]})"));
    gltf["materials"][0]["alphaMode"] = mode;
    SceneObject* model = Make(gltf);
    const Rgba seen = Middle();
    EXPECT_NEAR(seen.g, expected.g, 2) << mode;
    EXPECT_NEAR(seen.b, expected.b, 2) << mode;
    model->Destroy();
    Frames();
  }
}

TEST_F(ModelTest, ATurnKeepsAnEvenPace) {
  // A turn of 3 radians, stored as the sine and cosine of half of it. A fifth of the way is 0.6
  // radians, so x has to be sin(0.3) = 0.296; a straight mix brought back to length 1 would give
  // about 0.238.
  const Vec4 nearlyHalfRound(std::sin(1.5f), 0, 0, std::cos(1.5f));
  // Both signs stand for the same rotation, so the result must not depend on them.
  for (const float sign : {1, -1}) {
    const Vec4 turn =
        ModelClip::Mix(ModelClip::Property::Rotation, {0, 0, 0, 1}, sign * nearlyHalfRound, 0.2f);
    EXPECT_NEAR(turn.x, std::sin(0.3f), 1e-4);
  }
}

TEST_F(ModelTest, StripsAndFansAreTrianglesAndAnExtensionThatItNeedsIsNamed) {
  Json gltf = Triangle();
  // The view grows by 12 bytes into the next one, whose first numbers are 0, so the fourth corner
  // is at the origin.
  gltf["accessors"][0]["count"] = 4;
  gltf["bufferViews"][0]["byteLength"] = 48;
  // Joints and weights exist for three corners only, so the skin has to go before there are four.
  gltf["nodes"][2].erase("skin");
  gltf["extensionsRequired"] = {"KHR_texture_transform"};
  using Corners = std::vector<uint32_t>;
  for (const auto& [mode, corners] :
       {std::pair{5, Corners{0, 1, 2, 1, 3, 2}}, {6, {0, 1, 2, 0, 2, 3}}}) {
    gltf["meshes"][0]["primitives"][0] = {{"attributes", {{"POSITION", 0}}}, {"mode", mode}};
    const Model model = ReadGltf(gltf.dump(), BuiltIn(), "Models/");
    EXPECT_EQ(model.nodes.at(2).mesh->parts.at(0)->triangles, corners);
  }
  // The first required extension is one that the reader knows and has just accepted; the added one
  // makes it refuse the file and name the cause.
  gltf["extensionsRequired"].push_back("EXT_meshopt_compression");
  EXPECT_EQ(Make(gltf)->ChildCount(), 0);
  EXPECT_EQ(Logged("needs the extension EXT_meshopt_compression"), 1);
}

TEST_F(ModelTest, APictureIsMovedAndWrappedAsTheFileSays) {
  Screen("<Camera at='0,0,-10' layers='Model'/>");
  Pixels picture({2, 2}, {0, 0, 0, 255});  // red tells the column, green the row
  picture.At(1, 0).r = picture.At(1, 1).r = picture.At(0, 1).g = picture.At(1, 1).g = 255;
  BuiltIn().Define("Models/Four.png", EncodePng(picture));
  constexpr int kRepeat = 10497, kClamp = 33071, kMirror = 33648;
  // Every corner has the same texture coordinates, so the whole triangle shows one texel and its
  // middle tells which. A coordinate below 0.5 picks column or row 0, one above it 1.
  const struct {
    int wrapS, wrapT;
    const char* transform;
    Vec2 seen;
  } cases[] = {{kRepeat, kClamp, R"({"scale": [0, 0], "offset": [1.25, 1.25]})", {0, 255}},
               {kMirror, kMirror, R"({"scale": [0, 0], "offset": [1.25, 1.75]})", {255, 0}},
               {kClamp, kRepeat, R"({"scale": [0.5, 0], "offset": [0.25, 0.25]})", {255, 0}},
               {kClamp,
                kClamp,
                R"({"scale": [0.5, 0], "offset": [0.75, 0.75], "rotation": 1.5708})",
                {255, 0}}};
  for (const auto& [wrapS, wrapT, transform, seen] : cases) {
    Json gltf = Triangle();
    gltf.update(Json::parse(R"({"images": [{"uri": "Four.png"}],
        "textures": [{"source": 0, "sampler": 0}],
        "materials": [{"extensions": {"KHR_materials_unlit": {}}}]})"));
    gltf["samplers"][0] = {{"wrapS", wrapS}, {"wrapT", wrapT}};
    // Accessor 2 holds the bone weights, whose first two numbers serve as coordinates here. There
    // is no first set of coordinates, so the material's "texCoord" has to be obeyed.
    gltf["meshes"][0]["primitives"][0]["attributes"]["TEXCOORD_1"] = 2;  // (1, 0) everywhere
    gltf["materials"][0]["pbrMetallicRoughness"]["baseColorTexture"] = {
        {"index", 0},
        {"texCoord", 1},
        {"extensions", {{"KHR_texture_transform", Json::parse(transform)}}}};
    SceneObject* model = Make(gltf);
    const Rgba middle = Middle();
    EXPECT_LT(glm::distance(Vec2(middle.r, middle.g), seen), 4) << transform;
    model->Destroy();
    Frames();
  }
}

TEST_F(ModelTest, HairLagsBehindComesToRestAndStaysOutOfTheHead) {
  SceneObject* head = Screen(R"(<Object>
      <SphereCollider name="Skull" at="0.3,-1,0" radius="0.6" enabled="false"/>
      <SpringBone name="Lock" colliders="Skull"><Object name="Tip" at="0,-1,0"/></SpringBone></Object>)");
  // Gives the tip's place relative to the head, so that the head's own move does not count.
  const auto watch = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      Frames();
      SettlePoses();
    }
    return head->Find("Tip")->Position() - head->Position();
  };
  // One frame before the move, so that the bone has a former place to lag behind from.
  watch(1);
  head->SetPosition({0.5f, 0, 0});
  const Vec3 lagging = watch(1);
  EXPECT_LT(lagging.x, -0.1f);
  // The lock swings but does not stretch: it keeps its length of 1.
  EXPECT_NEAR(glm::length(lagging), 1, 1e-3);
  const Vec3 rested = watch(30);
  EXPECT_AT(rested, 0, -1, 0);

  head->FindBelow<SphereCollider>()->SetEnabled(true);
  // The tip is pushed out to the sphere's surface; 0.02 less than the radius is allowed.
  EXPECT_GT(glm::distance(watch(30), Vec3(0.3f, -1, 0)), 0.58f);
}

TEST_F(ModelTest, ARayHitsTheNearestLiveBoxWithinReach) {
  Screen(R"(<Object>
      <BoxCollider name="Far" at="0,0,8" extent="6,1,2"/>
      <BoxCollider name="Turned" at="0,0,4" rotation="0,45,0" scale="2"/>
      <BoxCollider name="Hidden" at="0,0,1" active="false"/>
      <BoxCollider name="Behind" center="0,0,-3"/>
      <BoxCollider name="Aside" at="0,5,4" center="3,0,1"/></Object>)");
  const auto hit = [](Vec3 from, float reach) {
    const std::optional<RayHit> found = Raycast({from, {0, 0, 1}}, reach);
    return found ? Format("{0} {1:0.0}", found->collider->object->name, found->point.z) : "";
  };
  // A box of side 2 turned by 45 degrees points an edge at the ray, 1.41 before its centre: 4 -
  // 1.41 = 2.6. The inactive box at 1 and the one behind the start do not count.
  EXPECT_EQ(hit({0, 0, 0}, 10), "Turned 2.6");
  // At x = 2 the ray passes the turned box, which reaches to 1.41, and meets the far one at 8 - 1
  // = 7, beyond the reach of 6 tried next.
  EXPECT_EQ(hit({2, 0, 0}, 10), "Far 7.0");
  EXPECT_EQ(hit({2, 0, 0}, 6), "");
  // 0.6 is just above the far box, whose half height is 0.5.
  EXPECT_EQ(hit({2, 0.6f, 0}, 10), "");
  // The centre is added to the object's place: 4 + 1 = 5, less half the depth is 4.5.
  EXPECT_EQ(hit({3, 5, 0}, 10), "Aside 4.5");
}

}  // namespace
}  // namespace engine

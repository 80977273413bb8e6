/*
 * Reads a figure from JSON and an atlas, plays and poses it, and checks the mesh, the events and
 * the waits that come of it. A test hands Show a patch for one small base figure, and the patched
 * text goes through Skeleton::Read into the view. At then picks an animation and a moment and
 * builds the mesh, while OnBone asks the same view where a point of a bone lies, so the pose has
 * to be set first. The page picture is shared as well: a test that wants another one replaces it
 * before it calls Show.
 */
#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Format.h"
#include "engine/io/Json.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/skeleton/Rig.h"
#include "tests/stage/engine/OnCanvas.h"

namespace engine {
namespace {

// The page claims 200 by 100 although the picture made below has 64 by 32 pixels. Texture
// coordinates are shares of the page's size, so the two need not agree.
constexpr char kAtlas[] = "\npage.png\nsize: 200,100\nsquare\n  xy: 0, 0\n  size: 20, 20\n";

// A square of 20 on the bone "arm", 100 to the right of the root.
constexpr char kFigure[] = R"({
  "skeleton": {"spine": "3.7.9"},
  "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 100}],
  "slots": [{"name": "hand", "bone": "arm", "attachment": "square"}],
  "skins": {"default": {"hand": {"square": {"width": 20, "height": 20}}}},
  "animations": {
    "wave": {"events": [{"name": "start"}, {"time": 0.5, "name": "sound", "int": 3},
                        {"time": 1, "name": "end"}]},
    "idle": {"events": [{"time": 2, "name": "sigh"}]}}})";

// Adds up half the length of the cross product of two edges for each triangle. Winding does not
// matter, and slots that lie over each other still count with their full areas.
float AreaOf(const Mesh& mesh) {
  float area = 0;
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto at = [&](int corner) { return mesh.vertices[mesh.indices[i + corner]].position; };
    area += glm::length(glm::cross(at(1) - at(0), at(2) - at(0))) / 2;
  }
  return area;
}

class SkeletonTest : public StageTest {
 protected:
  SkeletonTest() {
    // A space follows each name, which is why the expected strings end in one.
    view->onEvent.Add(this, [this](const SkeletonEvent& event) { heard += event.name + " "; });
  }

  // The figure with these changes; lists are replaced, objects merged.
  bool Show(const std::string& changes = "{}", const std::string& atlas = kAtlas) {
    Json file = Json::parse(kFigure);
    // A merge patch takes a null in an object as an order to remove the key. Inside a list a null
    // stays as it is, because lists go in whole.
    file.merge_patch(Json::parse(changes));
    // A failed read gives null, which also takes the former skeleton out of the view, so nothing
    // of an earlier Show can make a later check pass.
    view->SetSkeleton(Skeleton::Read(file.dump(), atlas, picture));
    return view->GetSkeleton() != nullptr;
  }
  Mesh At(float time, const char* animation = "a") {
    // An animation that the figure lacks is passed over, so At(0) right after Show gives the rest
    // pose when there is no "a".
    if (view->Has(animation)) view->Play(animation);
    view->SetTime(time);
    Mesh mesh;
    view->BuildMesh(mesh);
    return mesh;
  }
  // The point is in the bone's own space. The bone has to exist, since the matrix is dereferenced
  // without a check.
  Vec2 OnBone(const char* bone, Vec2 point) { return *view->BoneMatrix(bone) * Vec4(point, 0, 1); }

  std::shared_ptr<Texture> picture = std::make_shared<Texture>(glm::ivec2(64, 32));
  SkeletonView* view = SceneObject::Make("Figure")->Add<SkeletonView>();
  std::string heard;
};

TEST_F(SkeletonTest, PlaysOnceThenLoopsAndTellsEachEventOnce) {
  Show();
  const Completion once = view->PlayThenLoop("wave", "idle");
  // A frame lasts 1/30 s and wave ends with its last event at 1 s, so the 30th frame completes it
  // and idle takes over in that same frame.
  Frames(29);
  EXPECT_FALSE(once.Ended());
  Frames(1);
  EXPECT_TRUE(once.Completed());
  EXPECT_EQ(view->Animation(), "idle");
  EXPECT_FALSE(view->IsComplete());
  // One round of idle lasts 2 s, so 4.5 s reach its sigh twice, at 2 and at 4 s.
  Play(4.5);
  EXPECT_TRUE(view->IsComplete()) << "a loop is, after its first round";
  EXPECT_EQ(heard, "start sound end sigh sigh ");

  heard.clear();
  view->timeScale = 0;
  // While time stands still, Play tells no event, not even start at time 0.
  view->Play("wave");
  Play(2);
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(view->IsComplete());
}

TEST_F(SkeletonTest, AFigureMovesOnTopOfWhatItPlaysWhereAFingerFindsIt) {
  Show();
  // The square reaches from 90 to 110 across and from -10 to 10 in height, so 9 hits and 11
  // misses. A part of the bone's name is enough, and the answer is its index, counted from the
  // root as 0, or -1.
  const int arm = view->BoneAround({100, 9}, "ar");
  EXPECT_EQ(arm, 1);
  EXPECT_EQ(view->BoneAround({100, 11}, "ar"), -1);
  EXPECT_EQ(view->BoneAround({100, 9}, "leg"), -1);

  view->ShiftBone(arm, {0, 50}, {1, 2});
  // The point is scaled and then moved: 100 + 5 across and 10 * 2 + 50 = 70 up. The square's top
  // edge rises to 70 too, so the touch at 69 below finds it, and the shift has to outlast the
  // change of animation.
  EXPECT_EQ(OnBone("arm", {5, 10}), Vec2(105, 70));
  view->Play("wave");
  EXPECT_EQ(view->BoneAround({100, 69}, "arm"), arm);
  view->ShiftBone(arm, Vec2(0), Vec2(1));
  EXPECT_EQ(OnBone("arm", {5, 10}), Vec2(105, 10));
}

TEST_F(SkeletonTest, EveryWaitEnds) {
  EXPECT_TRUE(view->Play("wave").Completed()) << "without a skeleton";
  Show();
  EXPECT_TRUE(view->PlayThenLoop("missing", "idle").Completed());
  EXPECT_EQ(view->Animation(), "idle");

  // A play that is replaced or hidden midway ends without being completed, so whoever waits can
  // tell the difference.
  const Completion replaced = view->PlayThenLoop("wave", "idle");
  const Completion hidden = view->Play("wave");
  Play(0.5);
  view->object->SetActive(false);
  // Started while hidden, this one counts as completed by the next frame. The later shownInTime
  // starts hidden too, but the object is shown before a frame passes, so it runs its full second
  // and is still going at 0.9 s.
  const Completion unseen = view->Play("wave");
  Frames(1);
  EXPECT_TRUE(replaced.Ended() && !replaced.Completed());
  EXPECT_TRUE(hidden.Ended() && !hidden.Completed());
  EXPECT_TRUE(unseen.Completed());

  const Completion shownInTime = view->Play("wave");
  view->object->SetActive(true);
  Play(0.9);
  EXPECT_FALSE(shownInTime.Ended());
  Play(1);
  EXPECT_EQ(view->Animation(), "wave") << "the replaced one's loop does not come";
}

TEST_F(SkeletonTest, AListenerMayTakeTheSkeletonAway) {
  Show();
  view->onEvent.Add(this, [this](const SkeletonEvent&) { view->SetSkeleton(nullptr); });
  const Completion done = view->PlayThenLoop("wave", "idle");
  // At this speed one frame spans more than 3 s, enough for all three events of wave. The listener
  // drops the skeleton at the first of them, so the other two must not be told, and the wait has
  // to end all the same.
  view->timeScale = 100;
  Frames(2);
  EXPECT_EQ(heard, "start ");
  EXPECT_TRUE(done.Ended());
}

TEST_F(SkeletonTest, ReadsTheKeysOfEveryVersion) {
  // Without keys the tip lies at (110, 0). Plain keys from 0 to 80 give 40 halfway, a stepped key
  // holds 0 until the next one, and before a first key at 2 s the rest pose holds.
  const struct {
    // In 3.7 and 3.8 curve handles are shares of the span between two keys. With both at (0.5, 0),
    // half the time is reached at parameter 0.5, where the value is 0.5 cubed, so 80 / 8 = 10. In
    // 4.1 they are seconds and units, four numbers for x and four for y; with both y handles at 80
    // the result is 80 * 7 / 8 = 70.
    std::string version, keys;
    // A scale that is not given counts as 1, so halfway to 5 is 3 and the tip lies at 100 + 10 *
    // 3. From 10 to 350 degrees 3.8 takes the short way through 0, while 4.0 goes by the plain
    // numbers through 180, which puts the tip at (90, 0).
    Vec2 tipAtOneSecond;  // of the point 10,0 of the arm
  } cases[] = {
      {"3.7", R"("translate": [{}, {"time": 2, "y": 80}])", {110, 40}},
      {"3.7", R"("translate": [{"curve": "stepped"}, {"time": 2, "y": 80}])", {110, 0}},
      {"3.7", R"("translate": [{"time": 2, "y": 80}])", {110, 0}},
      {"3.7", R"("translate": [{"curve": [0.5, 0, 0.5, 0]}, {"time": 2, "y": 80}])", {110, 10}},
      {"3.8",
       R"("translate": [{"curve": 0.5, "c3": 0.5, "c4": 0}, {"time": 2, "y": 80}])",
       {110, 10}},
      {"4.1", R"("translate": [{"curve": [1,0,1,0, 1,80,1,80]}, {"time": 2, "y": 80}])", {110, 70}},
      {"4.1", R"("translatex": [{}, {"time": 2, "value": 8}])", {114, 0}},
      {"3.8", R"("scale": [{}, {"time": 2, "x": 5}])", {130, 0}},
      {"3.8", R"("shear": [{"x": 90}])", {100, 10}},
      {"3.8", R"("rotate": [{"angle": 10}, {"time": 2, "angle": 350}])", {110, 0}},
      {"4.0", R"("rotate": [{"value": 10}, {"time": 2, "value": 350}])", {90, 0}},
  };
  for (const auto& [version, keys, tip] : cases) {
    ASSERT_TRUE(Show(R"({"skeleton": {"spine": ")" + version +
                     R"("}, "animations": {"a": {"bones": {"arm": {)" + keys + "}}}}}"));
    At(1);
    EXPECT_TRUE(Near(OnBone("arm", {10, 0}), tip)) << version << " " << keys;
  }
}

TEST_F(SkeletonTest, BonesTakeOverOnlyWhatTheyAskFor) {
  // The root turns by 90 degrees, doubles and mirrors, so its x axis is (0, 2) and its y axis (2,
  // 0). The arm therefore stands at (0, 200), and (1, 1) adds (2, 2), or (1, 1) without the scale.
  // Without the mirroring as well, the y axis is (-1, 0) and the sum (-1, 1).
  const std::pair<std::string, Vec2> cases[] = {
      {"normal", {2, 2}},  {"onlyTranslation", {1, 1}},      {"noRotationOrReflection", {2, 2}},
      {"noScale", {1, 1}}, {"noScaleOrReflection", {-1, 1}},
  };
  for (const auto& [inherit, offset] : cases) {
    Show(R"({"bones": [{"name": "root", "rotation": 90, "scaleX": 2, "scaleY": -2},
            {"name": "arm", "parent": "root", "x": 100, "transform": ")" +
         inherit + "\"}]}");
    EXPECT_TRUE(Near(OnBone("arm", {1, 1}), Vec2(0, 200) + offset)) << inherit;
    // For the diagonal, normal and noRotationOrReflection give the same offset. A step along x
    // alone tells them apart: it goes straight up where the turn is taken over and to the right
    // where it is not.
    const bool upright = inherit == "onlyTranslation" || inherit == "noRotationOrReflection";
    EXPECT_EQ(OnBone("arm", {1, 0}).x > 0.5f, upright) << inherit;
  }
}

TEST_F(SkeletonTest, TwoBonesReachTheirTargetAndBendAsTold) {
  for (const std::string positive : {"true", "false"}) {
    Show(R"({"bones": [{"name": "root", "x": 5}, {"name": "goal", "parent": "root", "y": 80},
              {"name": "upper", "parent": "root"},
              {"name": "arm", "parent": "upper", "x": 50, "length": 50}],
            "ik": [{"bones": ["upper", "arm"], "target": "goal", "bendPositive": )" +
         positive + "}]}");
    EXPECT_TRUE(Near(OnBone("arm", {50, 0}), {5, 80}));
    // Both bones are 50 long and the goal is 80 away, so the joint lies 40 up and sqrt(50 * 50 -
    // 40 * 40) = 30 to one side: 5 + 30 = 35 or 5 - 30 = -25.
    EXPECT_TRUE(Near(OnBone("arm", {0, 0}), {positive == "true" ? 35 : -25, 40}));
  }
}

TEST_F(SkeletonTest, FindsTurnedAndTrimmedRegionsByThePagesSizeInBothAtlasForms) {
  // Both texts describe the same region. The first also ends its lines with a carriage return, and
  // the second puts the offset before the full size in one list.
  for (const char* region :
       {"  rotate: true\r\n  xy: 100, 50\r\n  size: 10, 4\r\n  orig: 20, 20\r\n  offset: 2, 6\r\n",
        "bounds:100,50,10,4\noffsets:2,6,20,20\nrotate:90\n"}) {
    Show("{}", std::string("page.png\nsize: 200,100\nsquare\n") + region);
    const Mesh mesh = At(0);
    ASSERT_EQ(mesh.vertices.size(), 4u);
    // Turned counter-clockwise, the bottom left corner lies at the bottom right.
    EXPECT_TRUE(Near(mesh.vertices[0].position, {92, -4}));
    // Turned, the region of 10 by 4 takes up 4 by 10 on the page, from (100, 50) to (104, 60). On
    // the figure the full square begins at (90, -10), so the trimmed part runs from (92, -4) to
    // (102, 0).
    EXPECT_TRUE(Near(mesh.vertices[0].uv * Vec2(200, 100), {104, 60}));
    EXPECT_TRUE(Near(mesh.vertices[2].position, {102, 0}));
    EXPECT_TRUE(Near(mesh.vertices[2].uv * Vec2(200, 100), {100, 50}));
  }
}

TEST_F(SkeletonTest, APremultipliedPageGetsItsColoursBackAndFurtherPagesAreLeftOut) {
  picture = std::make_shared<Texture>(Pixels({2, 2}, {128, 64, 0, 128}));
  // This page has a region of the same name. If it replaced the first, the corner checked below
  // would have the uv (0.9, 0.5) and not 20 / 200 = 0.1.
  const std::string secondPage = "\nother.png\nsize: 50,50\nsquare\n  xy: 25, 25\n  size: 20, 20\n";
  ASSERT_TRUE(Show("{}", Replace(kAtlas, "200,100", "200,100\npma: true") + secondPage));
  const Mesh mesh = At(0);
  // Each colour is divided by its alpha: 128 * 255 / 128 = 255, and 64 * 255 / 128 = 127.5,
  // rounded to 128.
  EXPECT_EQ(mesh.parts.at(0).texture->Read().At(1, 1), (Rgba{255, 128, 0, 128}));
  EXPECT_TRUE(Near(mesh.vertices.at(2).uv, {0.1f, 0}, 1e-4f));
  EXPECT_EQ(Logged("further pages"), 1);
}

TEST_F(SkeletonTest, APageThatDoesNotSayIsPremultipliedWhenItLooksSo) {
  // A premultiplied colour cannot exceed its alpha. Red 90 over alpha 80 therefore shows that the
  // page is not premultiplied, and 128 stays. A white pixel with alpha 0 is no such proof, so red
  // becomes 255. A page that says false is left alone whatever its pixels look like.
  const struct {
    const char* line;
    Rgba other;
    int red;
  } cases[] = {{"", {255, 255, 255, 0}, 255}, {"", {90, 0, 0, 80}, 128}, {"\npma: false", {}, 128}};
  for (const auto& [line, other, red] : cases) {
    Pixels page({2, 2}, {128, 64, 0, 128});
    page.At(0, 0) = other;
    picture = std::make_shared<Texture>(page);
    Show("{}", Replace(kAtlas, "200,100", std::string("200,100") + line));
    EXPECT_EQ(At(0).parts.at(0).texture->Read().At(1, 1).r, red) << line;
  }
}

TEST_F(SkeletonTest, WhatTheDefaultSkinLacksComesFromTheFirstThatHasItWithItsKeys) {
  const std::string red = R"({"hand": {"square": {"width": 90, "height": 90}}, "cap": {"square": {
      "type": "mesh", "uvs": [0,0, 1,0, 0,1], "vertices": [0,0, 10,0, 0,10], "triangles": [0,1,2]}}})";
  const std::string blue = R"({"cap": {"square": {"width": 70, "height": 70}},
                               "shoe": {"square": {"width": 10, "height": 10}}})";
  const std::string plain = R"({"hand": {"square": {"width": 20, "height": 20}}})";
  // As an object, red and blue join the default skin of the base figure. As a list they replace
  // it, and red then stands ahead of default, which still has to win for the hand.
  for (const std::string& skins :
       {R"({"red": )" + red + R"(, "blue": )" + blue + "}",
        R"([{"name": "red", "attachments": )" + red + R"(}, {"name": "default", "attachments": )" +
            plain + R"(}, {"name": "blue", "attachments": )" + blue + "}]"}) {
    ASSERT_TRUE(Show(R"({"slots": [{"name": "hand", "bone": "arm", "attachment": "square"},
                                   {"name": "cap", "bone": "root", "attachment": "square"},
                                   {"name": "shoe", "bone": "root", "attachment": "square"}],
        "animations": {"a": {"deform": {"red": {"hand": {"square": [{"vertices": [50]}]},
            "cap": {"square": [{}, {"time": 1, "offset": 2, "vertices": [10]}]}}}}},
        "skins": )" + skins +
                     "}"));
    // The hand is default's 20 by 20, the cap red's triangle and the shoe blue's 10 by 10. The
    // order of the file has to survive parsing: sorted by name, blue would come first with its cap
    // of 70 by 70.
    EXPECT_NEAR(AreaOf(At(0)), 400 + 100 + 50, 0.01);
    // The key moves the second corner of the cap from 10 to 20, so the area is 20 * 10 / 2 = 100.
    // Red's key for the hand must not count, since the hand comes from default.
    EXPECT_NEAR(AreaOf(At(1)), 400 + 100 + 100, 0.01);
  }
}

TEST_F(SkeletonTest, ALinkedMeshHasTheShapeAndKeysOfTheSkinThatItNames) {
  ASSERT_TRUE(Show(R"({"slots": [{"name": "hand", "bone": "arm", "attachment": "ear"}],
      "skins": [{"name": "girl", "attachments": {"hand": {"ear": {
                  "type": "linkedmesh", "skin": "boy", "parent": "ear", "path": "square"}}}},
                {"name": "boy", "attachments": {"hand": {"ear": {"path": "square",
                  "type": "mesh", "uvs": [0,0, 1,0, 0,1], "vertices": [0,0, 10,0, 0,10],
                  "triangles": [0,1,2]}}}}],
      "animations": {"a": {"deform": {"boy": {"hand": {
          "ear": [{}, {"time": 1, "offset": 2, "vertices": [10]}]}}}}}})"));
  // The ear drawn is girl's, which stands in the file before the boy's mesh that it links to, so a
  // link may point forward. The keys are listed under boy only and still have to stretch it.
  EXPECT_NEAR(AreaOf(At(0)), 50, 0.01);
  EXPECT_NEAR(AreaOf(At(1)), 100, 0.01);
}

TEST_F(SkeletonTest, KeysLoosenAReachAndTintWithTheLightOfTwoColours) {
  for (const std::string kind : {"twoColor", "rgba2", "rgb2"}) {
    Show(R"({"bones": [{"name": "root"}, {"name": "goal", "parent": "root", "y": 80},
              {"name": "upper", "parent": "root"},
              {"name": "arm", "parent": "upper", "x": 50, "length": 50}],
            "ik": [{"name": "grab", "bones": ["upper", "arm"], "target": "goal"}],
            "animations": {"a": {
              "ik": {"grab": [{"time": 1, "bendPositive": false}, {"time": 2, "mix": 0}]},
              "slots": {"hand": {")" +
         kind + R"(": [{"light": "00ff00ff", "dark": "ff0000"}]}}}}})");
    // All three names carry the same two colours, and only the light one reaches the vertex.
    EXPECT_EQ(Rgba::From(At(0).vertices.at(0).color), (Rgba{0, 255, 0, 255})) << kind;
    // The joint is 40 up and 30 to one side. Before the first key the reach bends as in the rest
    // pose, the key at 1 s flips it, and a mix of 0 at 2 s lets the arm fall back to its own (50,
    // 0).
    EXPECT_TRUE(Near(OnBone("arm", {0, 0}), {30, 40}));
    At(1);
    EXPECT_TRUE(Near(OnBone("arm", {0, 0}), {-30, 40}));
    At(2);
    EXPECT_TRUE(Near(OnBone("arm", {0, 0}), {50, 0}));
  }
}

TEST_F(SkeletonTest, MeshesHangBetweenBonesAndLinkedOnesAreDeformedAlike) {
  const std::string keys = R"([{}, {"time": 1, "offset": 3, "vertices": [40]}])";
  for (const std::string& deform :
       {R"("ffd": {"default": {"hand": {"square": )" + keys + "}}}",
        R"("attachments": {"default": {"hand": {"square": {"deform": )" + keys + "}}}}"}) {
    Show(R"({"slots": [{"name": "hand", "bone": "arm", "attachment": "twin"}],
      "skins": [{"name": "default", "attachments": {"hand": {
        "twin": {"type": "linkedmesh", "parent": "square", "path": "square"},
        "square": {"type": "mesh", "uvs": [0,0, 1,0, 1,1], "triangles": [0,1,2],
                   "vertices": [2, 0,0,0,0.75, 1,0,0,0.25,  1, 1,5,5,1,  1, 0,9,9,1]}}}}],
      "animations": {"a": {)" +
         deform + "}}}");
    const Mesh mesh = At(0.5f);
    ASSERT_EQ(mesh.vertices.size(), 3u);
    // This corner hangs by 0.75 on the root and 0.25 on the arm, so it lies at 100 * 0.25 = 25.
    // Keys count two numbers for each bone of a corner, so offset 3 is the y for its second bone:
    // halfway to 40 is 20, and a quarter of that is 5.
    EXPECT_TRUE(Near(mesh.vertices[0].position, {25, 5}));
    EXPECT_TRUE(Near(mesh.vertices[1].position, {105, 5}));
  }
}

TEST_F(SkeletonTest, SlotsChangeColourPictureAndOrder) {
  Show(R"({"slots": [{"name": "hand", "bone": "arm", "attachment": "square"},
                     {"name": "glow", "bone": "root", "attachment": "square", "blend": "additive"}],
    "skins": {"default": {"glow": {"square": {"width": 2, "height": 2}}}},
    "animations": {"a": {
      "slots": {"hand": {"color": [{"color": "ff0000ff"}, {"time": 1, "color": "ff000000"}]},
                "glow": {"attachment": [{"time": 0.75, "name": null}]}},
      "draworder": [{"time": 0.4, "offsets": [{"slot": "hand", "offset": 1}]}]}}})");
  view->color.a = 0.5f;
  EXPECT_GT(At(0).vertices[0].position.x, 50);
  // From 0.4 s on the hand is drawn one place later, so glow comes first and the last vertex is
  // the hand's. Its own alpha has faded to 0.5, and the view's 0.5 makes that 0.25.
  const Mesh swapped = At(0.5f);
  EXPECT_EQ(swapped.parts.front().blend, Blend::Additive);
  EXPECT_EQ(swapped.vertices.back().color, (Color{1, 0, 0, 0.25f}));
  EXPECT_EQ(At(0.8f).vertices.size(), 4u);
  EXPECT_EQ(At(0, "idle").vertices.size(), 8u) << "nothing is left over from another animation";

  view->color = {0, 0, 1, 0.5f};
  // Slots on an undyed bone keep their own colour but still take the view's alpha, so the figure
  // fades as a whole.
  view->undyed = {"arm"};
  EXPECT_EQ(At(0, "idle").vertices.front().color, (Color{1, 1, 1, 0.5f}));
  EXPECT_EQ(At(0, "idle").vertices.back().color, view->color);

  view->without = "arm";
  EXPECT_EQ(At(0, "idle").vertices.size(), 4u);
  EXPECT_EQ(view->DrawnRect(), (Rect{Vec2(-1), Vec2(1)}));
}

TEST_F(SkeletonTest, AHollowOutlineCutsTheSlotsUpToItsEnd) {
  Show(R"({"slots": [{"name": "cut", "bone": "arm", "attachment": "cut"},
                     {"name": "hand", "bone": "arm", "attachment": "square"},
                     {"name": "free", "bone": "root", "attachment": "square"}],
    "skins": {"default": {"free": {"square": {"width": 2, "height": 2}},
      "cut": {"cut": {"type": "clipping", "end": "hand",
                      "vertices": [0,0, 0,50, 5,50, 5,5, 50,5, 50,0]}}}}})");
  // The outline is an L with arms 5 wide. Inside the hand, which reaches 10 from the bone, it
  // covers 5 * 10 + 5 * 5 = 75. The last slot comes after the end and keeps its 2 * 2 = 4.
  EXPECT_NEAR(AreaOf(At(0)), 75 + 4, 0.01);
}

TEST_F(SkeletonTest, BrokenFilesGiveNothingOrLessButNeverACrash) {
  // A number in place of a list, a bone that is its own parent, a triangle corner past the only
  // vertex, a weight on a bone that does not exist and a count of 1e9 bones for one vertex.
  for (
      const char* fault : {
          R"({"bones": 7})",
          R"({"bones": [{"name": "arm", "parent": "arm"}]})",
          R"({"skins": {"default": {"hand": {"square": {"type": "mesh", "uvs": [0,0], "vertices": [0,0], "triangles": [0,0,1]}}}}})",
          R"({"skins": {"default": {"hand": {"square": {"type": "mesh", "uvs": [0,0], "vertices": [1,9,0,0,1]}}}}})",
          R"({"skins": {"default": {"hand": {"square": {"type": "mesh", "uvs": [0,0], "vertices": [1e9,0,0]}}}}})",
      }) {
    errors.clear();
    EXPECT_FALSE(Show(fault)) << fault;
    EXPECT_EQ(errors.size(), 1u) << fault;
  }
  EXPECT_FALSE(Skeleton::Read("{", kAtlas, picture));
  EXPECT_FALSE(Show("{}", "page.png\nsize: big"));

  log.clear();
  // Offsets as large as these would overflow an int or reach far past the lists if they were
  // simply added. The square still has to come out with its 4 corners.
  ASSERT_TRUE(Show(R"({"path": [{}], "animations": {"a": {
    "bones": {"ghost": {"rotate": [{"time": 3}]}, "arm": {"rotate": 4, "scale": [[], {"curve": []}]}},
    "deform": {"default": {"hand": {"square": [{"offset": 2000000000, "vertices": [1]}]}}},
    "drawOrder": [{"offsets": [{"slot": "hand", "offset": 2147483647}]}]}}})"));
  EXPECT_EQ(log.size(), 1u);
  // The only key later than 0 belongs to a bone that the figure lacks, and it still counts for the
  // length.
  EXPECT_EQ(view->GetSkeleton()->Find("a")->duration, 3);
  EXPECT_EQ(At(1).vertices.size(), 4u);
}

TEST_F(SkeletonTest, AShortFileCannotAskForOneLongListTimesAnother) {
  // The lists are harmless one by one but multiply: 3000 bones with 3000 constraints, or 3000
  // slots in each of 3000 draw orders, come to 9 million entries.
  const auto many = [](const std::string& item, int count = 3000) {
    return "[" + Join(std::vector(count, item), ",") + "]";
  };
  // One mesh with 3000 indices that is linked 3000 times makes 9 million again.
  Json skin = {{"square",
                {{"type", "mesh"},
                 {"uvs", {0, 0}},
                 {"vertices", {0, 0}},
                 {"triangles", Json::parse(many("0"))}}}};
  for (int i = 0; i < 3000; ++i)
    skin[std::to_string(i)] = {{"type", "linkedmesh"}, {"parent", "square"}, {"path", "square"}};
  const std::string slots = R"({"slots": )" + many(R"({"bone": "arm"})") + R"(, "animations": )";
  const std::string cut =
      R"({"slots": [{"name": "cut", "bone": "arm"}, {"name": "hand", "bone": "arm"}],
          "skins": {"default": {"cut": {"cut": {"type": "clipping", "vertices": [)";
  std::string ring;
  // These 255 points on a parabola and the closing 0,0 give an outline of 256 corners, which would
  // have to cut 30000 / 3 = 10000 triangles.
  for (int i = 0; i < 255; ++i) ring += Format("{0},{1},", i, i * i);
  for (const std::string& changes :
       {R"({"bones": )" + many(R"({"name": "arm"})") + R"(, "ik": )" +
            many(R"({"bones": ["arm"], "target": "arm"})") + "}",
        slots + R"({"a": {"drawOrder": )" + many("{}") + "}}}",
        slots + R"({"a": {"drawOrder": [{"offsets": )" + many("{}", 70'000) + "}]}}}",
        R"({"bones": )" + many(R"({"name": "arm"})", 20'000) + "}",
        cut + ring + R"(0,0]}}, "hand": {"square": {"type": "mesh", "uvs": [0,0], "vertices": [0,0],
            "triangles": )" +
            many("0", 30'000) + "}}}}}",
        R"({"skins": {"default": {"hand": )" + skin.dump() + "}}}"}) {
    EXPECT_FALSE(Show(changes));
  }
  // The log is not cleared between rounds, so this stands for one refusal of each of the six
  // texts.
  EXPECT_EQ(Logged("it is too big"), 6);
}

TEST_F(SkeletonTest, JunkInAnyOnePlaceStillGivesWholeTriangles) {
  const Json sound = Json::parse(R"({"skeleton": {"spine": "4.1"},
    "bones": [{"name": "r"}, {"name": "u", "parent": "r", "scaleX": 2, "transform": "noScale"},
              {"name": "l", "parent": "u", "x": 5, "length": 5}],
    "ik": [{"bones": ["u", "l"], "target": "r", "mix": 1}],
    "slots": [{"name": "c", "bone": "r", "attachment": "c"}, {"name": "m", "bone": "l", "attachment": "square"}],
    "skins": [{"name": "default", "attachments": {
      "c": {"c": {"type": "clipping", "end": "m", "vertexCount": 3, "vertices": [-9,-9, 30,0, 0,30]}},
      "m": {"square": {"type": "mesh", "uvs": [0,0, 1,0, 1,1], "triangles": [0,1,2],
                       "vertices": [1,0,0,0,1, 1,1,5,0,1, 1,2,5,5,1]}}}}],
    "animations": {"a": {
      "slots": {"m": {"attachment": [{"time": 0, "name": "square"}], "rgba": [{"color": "ffffffff"}]}},
      "attachments": {"default": {"m": {"square": {"deform": [
        {"time": 0, "offset": 1, "vertices": [1, 2], "curve": [0, 0, 1, 1]}, {"time": 1}]}}}},
      "drawOrder": [{"time": 0.7, "offsets": [{"slot": "c", "offset": 1}]}]}}})");
  const Json junk = Json::parse(R"([null, -1, 0, 7, 3e38, "r", [], [[1]], {"a": {}}])");
  const Json leaves = sound.flatten();
  int shown = 0;
  for (const auto& leaf : leaves.items()) {
    // Climbing from a leaf to its parents puts the junk in place of whole lists and objects too.
    // The walk stops before the root, and a parent is tried again for each leaf below it.
    for (Json::json_pointer at(leaf.key()); !at.empty(); at = at.parent_pointer()) {
      for (const Json& value : junk) {
        Json file = sound;
        file[at] = value;
        view->SetSkeleton(Skeleton::Read(file.dump(), kAtlas, picture));
        // The draw order changes at 0.7 s. Before that the clipping outline comes ahead of the
        // mesh and cuts it, afterwards it comes behind.
        for (const Mesh& mesh : {At(0.5f), At(0.8f)}) {
          shown += !mesh.indices.empty();
          ASSERT_EQ(mesh.indices.size() % 3, 0u) << at.to_string() << " = " << value;
          for (uint32_t index : mesh.indices) ASSERT_LT(index, mesh.vertices.size());
        }
      }
    }
  }
  // Empty meshes pass both checks above, so without this the test would prove nothing if no junk
  // file were ever drawn.
  EXPECT_GT(shown, 0);
}

TEST_F(SkeletonTest, TheMascotIsMadeFromItsDrawingAndFitsItsRectangle) {
  SceneObject* top = Screen(R"(
    <SkeletonView name="Zibbo" skeleton="Mascot/Zibbo" animation="jump" thenLoop="idle" fit="true" size="900,220">
      <BoneFollower name="Feet" bone="zibbo"/>
    </SkeletonView>)");
  // At works on view, so view has to point to the figure on this screen from here on.
  view = top->Get<SkeletonView>();
  EXPECT_FLOAT_EQ(view->Duration(), 0.9f);
  Frames(1);
  EXPECT_TRUE(Near(top->Find("Feet")->LocalPosition(), {0, -100}));
  Play(0.4);
  EXPECT_TRUE(Near(top->Find("Feet")->LocalPosition(), {0, -45}, 1));
  Play(0.6);
  // One frame, 0.4 s and 0.6 s make a little over 1 s, which is past the 0.9 s of jump.
  EXPECT_EQ(view->Animation(), "idle");
  EXPECT_EQ(At(0.5f, "sad").vertices.size(), At(0, "sad").vertices.size() + 4) << "it gains brows";
  EXPECT_TRUE(log.empty());
}

TEST_F(SkeletonTest, AFileOfMovesAloneTeachesThemToAnotherSkeleton) {
  BuiltIn().Define("Figures/Waver.json", kFigure);
  BuiltIn().Define("Figures/Waver.atlas", kAtlas);
  BuiltIn().Define("Figures/Waver.png", EncodePng(Pixels({64, 32})));
  // This file has no bones of its own, and the path after "like" starts from its own folder,
  // Games.
  BuiltIn().Define("Games/Hero.json", R"({"skeleton": {"spine": "4.0", "like": "../Figures/Waver"},
    "animations": {"wave": {"bones": {"arm": {"translate": [{"y": 7}, {"time": 3, "y": 7}]}}},
                   "win": {"bones": {"arm": {"rotate": [{"time": 2}]}}}}})");
  const auto waver = BuiltIn().Get<Skeleton>("Figures/Waver");
  const auto hero = BuiltIn().Get<Skeleton>("Games/Hero");
  ASSERT_TRUE(hero);
  EXPECT_EQ(hero->Picture(), waver->Picture());
  view->SetSkeleton(hero);
  EXPECT_EQ(view->GetSkeleton()->Find("wave")->duration, 3) << "its own comes first";
  EXPECT_EQ(view->GetSkeleton()->Find("idle")->duration, 2);
  EXPECT_EQ(view->GetSkeleton()->Find("win")->duration, 2);
  // Waver only lends its moves; what Hero adds must not turn up in it.
  EXPECT_FALSE(waver->Find("win"));
  At(1, "wave");
  EXPECT_TRUE(Near(OnBone("arm", {0, 0}), {100, 7}));
  EXPECT_TRUE(log.empty());

  BuiltIn().Define("Games/Narcissus.json", R"({"skeleton": {"like": "Narcissus"}})");
  BuiltIn().Define("Games/Orphan.json", R"({"skeleton": {"like": "../Figures/Nobody"}})");
  BuiltIn().Define("Games/Broken.json", "{");
  // The first file names itself and could be loaded without end, the second names one that does
  // not exist, and the third is not valid JSON. Each has to give null with a single error.
  for (const std::string name : {"Narcissus", "Orphan", "Broken"}) {
    errors.clear();
    EXPECT_FALSE(BuiltIn().Get<Skeleton>("Games/" + name)) << name;
    EXPECT_EQ(errors.size(), 1u) << name;
  }
}

}  // namespace
}  // namespace engine

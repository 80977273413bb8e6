/*
 * Loads screens from XML and checks the object trees, links and error messages that come of them.
 * The fixture registers two components and defines a part, Toys/Balloon; tests then pass their XML
 * to Screen, which answers with the root object or with nothing and a message in `errors`.
 * Components tell the loader through Describe which fields, choices and operations a screen may
 * name. Further tests cover cloning, the limits set to bundles and paths, and the loading of
 * scenes one after another.
 */
#include <gmock/gmock.h>

#include "engine/core/Fields.h"
#include "engine/core/World.h"
#include "engine/io/Bundle.h"
#include "engine/io/Format.h"
#include "engine/io/Zip.h"
#include "engine/screen/ComponentTypes.h"
#include "engine/screen/Scenes.h"
#include "engine/screen/Screen.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

struct Balloon : Component {
  enum class Side { Left, Right };

  std::string word;
  // Keeps what `word` held in OnCreate, to show that fields are filled in before that call.
  std::string wordWhenCreated;
  Side side = Side::Left;
  Ref<SceneObject> label;  // may be left out
  Refs<Balloon> friends;
  Event<> onPop;
  int points = 0;

  void Describe(Fields& fields) override {
    // Only `label` is wrapped in Optional, and friends or an event may also stay away: a bare
    // <Balloon/> loads.
    fields("word", word)("label", Optional(label))("friends", friends)("onPop", onPop);
    fields.Choice("side", side, {"left", "right"});
    fields.Operation<int>("Score", [this](int more) { points += more; });
  }
  void OnCreate() override { wordWhenCreated = word; }
};

struct Basket : Component {
  Ref<Balloon> balloon;
  RefArray<SceneObject, 2> ropes;

  // Neither link is optional, so a Basket without its balloon or its ropes makes the whole screen
  // fail.
  void Describe(Fields& fields) override { fields("balloon", balloon)("ropes", ropes); }
};

struct ScreenTest : StageTest {
  ScreenTest() {
    Service<ComponentTypes>().Add<Balloon, Basket>();
    // `animal` has a default that whoever uses the part can override; `$animal` is replaced inside
    // the attribute's text, giving "a cat" or "a dog".
    BuiltIn().Define("Toys/Balloon.xml", R"(
      <Balloon size="80,120" word="a $animal" label="Label">
        <Parameters animal="cat"/>
        <Object name="Label"/>
      </Balloon>)");
  }
};

TEST_F(ScreenTest, PartsTakeParametersAndChanges) {
  // The root links to objects that come later in the text, so links can be resolved only once the
  // tree is built. The <Balloon> inside Two changes the component that the part already has, and
  // <Inside> reaches its existing label.
  SceneObject* top = Screen(R"xml(
    <Object>
      <Balloon friends="One; Two" label="Two/Label"/>
      <Toys.Balloon name="One"/>
      <Toys.Balloon name="Two" animal="dog" size="10">
        <Balloon side="right" onPop="Test.Score(2); Score(5)"/>
        <Inside name="Label" at="0,7"/>
      </Toys.Balloon>
    </Object>)xml");
  ASSERT_TRUE(top);
  const Balloon* all = top->Get<Balloon>();
  const Balloon *one = all->friends[0], *two = all->friends[1];
  EXPECT_EQ(one->wordWhenCreated, "a cat");
  EXPECT_EQ(one->object->Size(), Vec2(80, 120));
  EXPECT_EQ(two->wordWhenCreated, "a dog");
  EXPECT_EQ(two->side, Balloon::Side::Right);
  EXPECT_EQ(two->object->Size(), Vec2(10));
  EXPECT_EQ(two->label->LocalPosition().y, 7);
  EXPECT_EQ(all->label.Get(), two->label.Get());

  // `Test` is the name of the root, so Score(2) goes there, while the bare Score(5) goes to the
  // balloon that popped.
  two->onPop();
  EXPECT_EQ(all->points, 2);
  EXPECT_EQ(two->points, 5);
}

TEST_F(ScreenTest, WhoeverUsesAPartMaySetTheLinkThatItNeeds) {
  // Loading this part by itself would fail for want of a balloon. The check has to wait until the
  // user's changes have been applied.
  BuiltIn().Define("Toys/Basket.xml", "<Basket ropes='.; .'/>");
  SceneObject* top =
      Screen("<Balloon><Toys.Basket name='Under'><Basket balloon='Test'/></Toys.Basket></Balloon>");
  ASSERT_TRUE(top) << testing::PrintToString(errors);
  EXPECT_EQ(top->Find("Under")->Get<Basket>()->balloon, top->Get<Balloon>());
}

TEST_F(ScreenTest, ACopysInnerLinksPointIntoTheCopy) {
  // One friend lies outside the object to be copied and one is the object itself. In the copy the
  // first stays as it is and the second becomes the copy, as does the target of Score.
  SceneObject* top = Screen(R"xml(
    <Balloon>
      <Toys.Balloon name="One"><Balloon friends="Test; ." onPop="Score(1)"/></Toys.Balloon>
    </Balloon>)xml");
  Balloon* original = top->Find("One")->Get<Balloon>();
  original->word = "changed";
  const Balloon* copy = original->object->Clone(top)->Get<Balloon>();

  EXPECT_EQ(copy->wordWhenCreated, "changed");
  EXPECT_EQ(copy->label->Parent(), copy->object);
  EXPECT_THAT(copy->friends, ElementsAre(top->Get<Balloon>(), copy));
  copy->onPop();
  EXPECT_EQ(copy->points, 1);
  EXPECT_EQ(original->points, 0);

  original->object->SetActive(false);
  EXPECT_FALSE(original->object->Clone(top)->IsActive());
}

TEST_F(ScreenTest, AFaultNamesFileAndLineAndLeavesNothing) {
  BuiltIn().Define("Toys/Loop.xml", "<Toys.Loop/>");
  BuiltIn().Define("Toys/Rope.xml", "<Object size='$length'><Parameters length='1'/></Object>");
  BuiltIn().Define("Toys/Basket.xml", "<Object>\n<Basket ropes='.; .'/></Object>");
  // Each element stands on the second line of Test.xml, after the <Object> that the loop below
  // puts before it. A fault inside a part names the part's own file and line first and then, after
  // "used by", the places that led there.
  const std::pair<std::string, std::string> cases[] = {
      {"<Kite/>",
       "Test.xml:2: there is no component Kite; is it in a table of those that screens may name?"},
      {"<Balloon wrod='x'/>", "Test.xml:2: wrod: Balloon has no such field"},
      {"<Balloon label='Gone'/>", "Test.xml:2: label: no object is named Gone"},
      {"<Balloon friends='A'/><Object name='A'/>", "Test.xml:2: friends: A has no Balloon"},
      {"<Balloon friends='.; ; .'/>", "Test.xml:2: friends: an item is empty"},
      {"<Basket ropes='.; .'/>", "Test.xml:2: Basket needs balloon"},
      {"<Basket balloon='' ropes='.; .'/><Balloon/>", "Test.xml:2: Basket needs balloon"},
      {"<Balloon/><Basket balloon='.'/>", "Test.xml:2: Basket needs ropes"},
      {"<Toys.Basket/>", "Toys/Basket.xml:2: Basket needs balloon, used by Test.xml:2"},
      {"<Toys.Rope length='long'/>",
       "Toys/Rope.xml:1: size: \"long\" is not a number, used by Test.xml:2"},
      {"<Balloon side='up'/>", "Test.xml:2: side: \"up\" is not one of left right"},
      {"<Balloon onPop='Fly'/>", "Test.xml:2: onPop: nothing offers the operation Fly"},
      {"<Balloon word='$x'/>", "Test.xml:2: word: there is no parameter x"},
      {"<Object at='1,two'/>", "Test.xml:2: at: \"two\" is not a number"},
      {"<Object x='1'/>", "Test.xml:2: an object has no attribute x"},
      {"<Toys.Kite/>", "Test.xml:2: there is no screen Toys/Kite"},
      {"<Toys.Balloon plant='x'/>", "Test.xml:2: Toys/Balloon has no parameter plant"},
      {"<Toys.Loop/>",
       "Toys/Loop.xml:1: nested too deeply, used by Toys/Loop.xml:1, used by Test.xml:2"},
      {"<Object></Kite>", "Test.xml:2: Start-end tags mismatch"},
  };
  for (const auto& [element, error] : cases) {
    errors.clear();
    EXPECT_FALSE(Screen("<Object>\n" + element + "\n</Object>"));
    EXPECT_THAT(errors, ElementsAre(error));
    // A failed load must also take away the objects it had already made.
    EXPECT_TRUE(World::Current().Roots().empty());
  }
}

TEST_F(ScreenTest, ATreeTooDeepForTheStackIsRefusedEvenFromAFlatFile) {
  // The text is only a few levels deep, but each <Inside> hangs a new object under the one added
  // before, so the tree would grow 200 levels. A limit on the nesting of the XML alone would not
  // notice.
  std::string xml = "<Object name='n0'>";
  for (int i = 0; i < 200; ++i)
    xml += Format("<Inside name='n{0}'><Object name='n{1}'/></Inside>", i, i + 1);
  EXPECT_FALSE(Screen(xml + "</Object>"));
  EXPECT_THAT(errors, ElementsAre("Test.xml:1: nested too deeply"));
}

TEST_F(ScreenTest, ABundleGetsNoComponentThatReachesOutOrSteersTheApp) {
  // Writes a bundle with a single screen, A, over the previous one and instantiates it.
  const auto bundled = [this](const std::string& xml) {
    WriteZip(home.Path() / "A.bundle", {{"A.xml", xml}});
    return Bundle::Open(home.Path() / "A.bundle")->Instantiate("A");
  };
  EXPECT_TRUE(bundled("<Image><AudioSource/><ModelAnimation/></Image>"));
  EXPECT_FALSE(bundled("<VideoPlayer url='/any/file'/>"));
  EXPECT_FALSE(bundled("<Balloon/>"));
  // One message for VideoPlayer and one for Balloon, which is registered for screens but not yet
  // allowed in bundles.
  EXPECT_EQ(Logged("A.xml:1: a bundle may not hold"), 2);
  Service<ComponentTypes>().AllowInBundles<Balloon>();
  EXPECT_TRUE(bundled("<Balloon/>"));
}

namespace other {
// Shares its bare name with the engine's Image, which is the name screens use.
class Image : public Component {};
}  // namespace other

TEST_F(ScreenTest, ASecondComponentOfTheSameNameDoesNotQuietlyReplaceTheFirst) {
  EXPECT_THROW(Service<ComponentTypes>().Add<other::Image>(), std::logic_error);
  // The fixture has added this type already; the same type twice is no clash.
  EXPECT_NO_THROW(Service<ComponentTypes>().Add<Balloon>());
}

TEST_F(ScreenTest, APathCannotLeaveTheResources) {
  EXPECT_TRUE(ScreenExists("Theme"));
  // Both refused paths spell out the way to the resources folder, yet only names relative to it
  // and staying within it count.
  EXPECT_FALSE(ScreenExists("../resources/Theme"));
  EXPECT_FALSE(ScreenExists(stage->Options().resources / "Theme"));
}

TEST_F(ScreenTest, ScenesLoadInOrderAndSparePersistentObjects) {
  BuiltIn().Define("Scenes/Zoo.xml", "<Object/>");
  // These are Refs and not plain pointers because a Ref turns false once its object is destroyed,
  // which is what gets tested.
  const Ref<SceneObject> passing = SceneObject::Make("Passing");
  const Ref<SceneObject> lasting = SceneObject::Make("Lasting");
  lasting->persistent = true;

  const SceneLoad missing = Service<Scenes>().Load("Nowhere");
  const SceneLoad zoo = Service<Scenes>().Load("Zoo");
  ASSERT_TRUE(PlayUntil([&] { return missing.Completed(); }));
  // The second load waits for the first, and a load that fails still completes; otherwise those
  // queued behind it would never start.
  EXPECT_LT(zoo.Progress(), 1);
  ASSERT_TRUE(PlayUntil([&] { return zoo.Completed(); }));

  EXPECT_FALSE(passing);
  EXPECT_TRUE(lasting);
  EXPECT_TRUE(World::Current().Find("Zoo"));
  EXPECT_THAT(errors, ElementsAre("there is no screen Scenes/Nowhere"));
}

}  // namespace
}  // namespace engine

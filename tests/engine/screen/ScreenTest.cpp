#include <gmock/gmock.h>

#include "engine/core/Fields.h"
#include "engine/core/World.h"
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
  std::string wordWhenCreated;
  Side side = Side::Left;
  Ref<SceneObject> label;
  std::vector<Ref<Balloon>> friends;
  Event<> onPop;
  int points = 0;

  void Describe(Fields& fields) override {
    fields("word", word)("label", label)("friends", friends)("onPop", onPop);
    fields.Choice("side", side, {"left", "right"});
    fields.Operation<int>("Score", [this](int more) { points += more; });
  }
  void OnCreate() override { wordWhenCreated = word; }
};

struct ScreenTest : StageTest {
  ScreenTest() {
    Service<ComponentTypes>().Add<Balloon>();
    BuiltIn().Define("Toys/Balloon.xml", R"(
      <Balloon size="80,120" word="a $animal" label="Label">
        <Parameters animal="cat"/>
        <Object name="Label"/>
      </Balloon>)");
  }
};

TEST_F(ScreenTest, PartsTakeParametersAndChanges) {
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

  two->onPop();
  EXPECT_EQ(all->points, 2);
  EXPECT_EQ(two->points, 5);
}

TEST_F(ScreenTest, ACopysInnerLinksPointIntoTheCopy) {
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
}

TEST_F(ScreenTest, AFaultNamesFileAndLineAndLeavesNothing) {
  BuiltIn().Define("Toys/Loop.xml", "<Toys.Loop/>");
  const std::pair<std::string, std::string> cases[] = {
      {"<Kite/>", "Test.xml:2: there is no component Kite"},
      {"<Balloon wrod='x'/>", "Test.xml:2: wrod: Balloon has no such field"},
      {"<Balloon label='Gone'/>", "Test.xml:2: label: no object is named Gone"},
      {"<Balloon friends='A'/><Object name='A'/>", "Test.xml:2: friends: A has no Balloon"},
      {"<Balloon side='up'/>", "Test.xml:2: side: \"up\" is not one of left right"},
      {"<Balloon onPop='Fly'/>", "Test.xml:2: onPop: nothing offers the operation Fly"},
      {"<Balloon word='$x'/>", "Test.xml:2: word: there is no parameter x"},
      {"<Object at='1,two'/>", "Test.xml:2: at: \"two\" is not a number"},
      {"<Object x='1'/>", "Test.xml:2: an object has no attribute x"},
      {"<Toys.Kite/>", "Test.xml:2: there is no screen Toys/Kite"},
      {"<Toys.Balloon plant='x'/>", "Test.xml:2: Toys/Balloon has no parameter plant"},
      {"<Toys.Loop/>", "Toys/Loop.xml:1: nested too deeply"},
      {"<Object></Kite>", "Test.xml:2: Start-end tags mismatch"},
  };
  for (const auto& [element, error] : cases) {
    errors.clear();
    EXPECT_FALSE(Screen("<Object>\n" + element + "\n</Object>"));
    EXPECT_THAT(errors, ElementsAre(error));
    EXPECT_TRUE(World::Current().Roots().empty());
  }
}

TEST_F(ScreenTest, APathCannotLeaveTheResources) {
  EXPECT_TRUE(ScreenExists("Theme"));
  EXPECT_FALSE(ScreenExists("../resources/Theme"));
  EXPECT_FALSE(ScreenExists(stage->Options().resources / "Theme"));
}

TEST_F(ScreenTest, ScenesLoadInOrderAndSparePersistentObjects) {
  BuiltIn().Define("Scenes/Zoo.xml", "<Object/>");
  const Ref<SceneObject> passing = SceneObject::Make("Passing");
  const Ref<SceneObject> lasting = SceneObject::Make("Lasting");
  lasting->persistent = true;

  const SceneLoad missing = Service<Scenes>().Load("Nowhere");
  const SceneLoad zoo = Service<Scenes>().Load("Zoo");
  ASSERT_TRUE(PlayUntil([&] { return missing.Completed(); }));
  EXPECT_LT(zoo.Progress(), 1);
  ASSERT_TRUE(PlayUntil([&] { return zoo.Completed(); }));

  EXPECT_FALSE(passing);
  EXPECT_TRUE(lasting);
  EXPECT_TRUE(World::Current().Find("Zoo"));
  EXPECT_THAT(errors, ElementsAre("there is no screen Scenes/Nowhere"));
}

}  // namespace
}  // namespace engine

// The examples in the READMEs of the folders `screen`, `motion` and `model`.
#include <gmock/gmock.h>

#include "engine/core/Fields.h"
#include "engine/motion/Animator.h"
#include "engine/screen/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

// The included file becomes the initializer, so it must consist of a string literal; the semicolon
// follows after the include. The same holds for the two below.
constexpr char kScreen[] =
#include "examples/screen.screen"
    ;
constexpr char kClips[] =
#include "examples/motion.screen"
    ;
constexpr char kModel[] =
#include "examples/model.screen"
    ;

// The component that the example screens name. Its field and operation names must match those used
// in the examples, or loading them fails.
struct BubbleGame : Component {
  int turns = 0;
  Refs<SceneObject> bubbles;
  int popped = 0, shown = 0;

  void Describe(Fields& fields) override {
    fields("turns", turns)("bubbles", bubbles);
    fields.Operation<int>("Pop", [this](int count) { popped += count; });
    fields.Operation("Shown", [this] { ++shown; });
  }
};

// Registers the component before a test loads a screen, as an unknown element name is a fault.
struct ScreenExamplesTest : StageTest {
  ScreenExamplesTest() { Service<ComponentTypes>().Add<BubbleGame>(); }
};

TEST_F(ScreenExamplesTest, AScreenHasItsPartsAndLinks) {
  // The example uses this part without containing it, so it is defined here; its `word` is a
  // parameter that the label shows.
  BuiltIn().Define("Games/Bubble.xml", R"(<Object size="90,90"><Parameters word=""/>
      <Text name="Label" text="$word"/></Object>)");
  SceneObject* top = Screen(kScreen);
  ASSERT_TRUE(top) << testing::PrintToString(errors);
  EXPECT_EQ(top->Find("Title")->Get<Text>()->GetText(), "Hello");
  const BubbleGame* game = top->Get<BubbleGame>();
  EXPECT_THAT(game->bubbles, testing::ElementsAre(top->Find("Left"), top->Find("Right")));
  EXPECT_EQ(top->Find("Right/Label")->Get<Text>()->FontSize(), 80);
}

TEST_F(ScreenExamplesTest, ClipsPlay) {
  BuiltIn().Define("Example.xml", kClips);
  SceneObject* top = Screen(R"(<Object><BubbleGame/><Animator clips="Example"/>
      <Object name="Card"><Object name="Star"/></Object></Object>)");
  ASSERT_TRUE(top) << testing::PrintToString(errors);
  Play(1);
  // Only the operation `Shown` raises this counter, so the clip must have called it exactly once
  // by now.
  EXPECT_EQ(top->Get<BubbleGame>()->shown, 1);
  EXPECT_TRUE(top->Get<Animator>()->IsIn("Idle"));
}

TEST_F(ScreenExamplesTest, AModelsScreenIsOne) {
  EXPECT_TRUE(Screen(kModel)) << testing::PrintToString(errors);
}

}  // namespace
}  // namespace engine

/*
 * Operates the controls as a user would, with taps, drags, keys and the wheel, and checks their
 * values, events and looks. Show builds the controls from XML on a canvas, Named fetches them by
 * name, and Pixel gives pointer positions measured from the middle of the screen. Handlers collect
 * what the controls report, so that the tests see missing events as well as superfluous ones.
 * Where a change takes time, the test must let frames pass before it looks.
 */
#include <gmock/gmock.h>

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "tests/stage/engine/OnCanvas.h"

namespace engine {
namespace {

using testing::ElementsAre;
using ControlsTest = OnCanvas<>;

TEST_F(ControlsTest, ALockedButtonTakesTheTapAndDoesNothing) {
  Show(R"(<Image name="Back" anchor="fill"><Button/>
            <CanvasGroup name="Group"><Image name="Go"><Button/></Image></CanvasGroup>
          </Image>)");
  int clicks = 0;
  Named<Button>("Go").onClick.Add(this, [&] { ++clicks; });
  // `Back` lies behind the whole screen's content, so a tap that slipped through a locked button
  // would land here and fail the test.
  Named<Button>("Back").onClick.Add(this, [] { FAIL(); });
  Tap("Go");
  EXPECT_EQ(clicks, 1);
  // Locks first the button itself and then the group around it, and opens each again so that the
  // second is tested alone.
  for (bool* open :
       {&Named<Button>("Go").interactable, &Named<CanvasGroup>("Group").interactable}) {
    *open = false;
    Tap("Go");
    *open = true;
  }
  EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, APressIsSeenButCodeNeverFindsThePressedScale) {
  Show(R"(<Image name="Go" scale="2"><Button/></Image>)");
  SceneObject& go = Named("Go");
  float drawn = 0;
  bool hide = false;
  // The pressed scale exists only while drawing, so it has to be read from within this phase; at
  // other times code reads the 2 that was set.
  stage->At(Phase::Draw).Add(this, [&] {
    drawn = go.LocalScale().x;
    if (hide) go.SetActive(false);
  });
  Press(Pixel(0, 0));
  Frames(3);
  EXPECT_LT(drawn, 1.9f);
  EXPECT_EQ(go.LocalScale(), Vec3(2));
  EXPECT_NE(go.Get<Image>()->tint, kWhite);
  Release(Pixel(0, 0));
  Play(1);
  EXPECT_EQ(drawn, 2);

  // Hides the button in the midst of drawing, when the pressed scale is applied. Scale and tint
  // must be given back even so.
  hide = true;
  Press(Pixel(0, 0));
  EXPECT_EQ(go.LocalScale(), Vec3(2));
  EXPECT_EQ(go.Get<Image>()->tint, kWhite);
}

TEST_F(ControlsTest, AToggleSwitchesItsMark) {
  Show(R"(<Kit.Toggle name="Music" on="true"/>)");
  std::vector<bool> heard;
  Named<Toggle>("Music").onValueChanged.Add(this, [&](bool on) { heard.push_back(on); });
  Tap("Music");
  EXPECT_FALSE(Named<Toggle>("Music").mark->IsActive());
  // The toggle is off already, so this reports nothing: `heard` gets only the two taps.
  Named<Toggle>("Music").SetOn(false);
  Tap("Music");
  EXPECT_THAT(heard, ElementsAre(false, true));
}

TEST_F(ControlsTest, ASliderFollowsThePointerWithinItsTrack) {
  Show(R"(<Kit.Slider name="Time" size="800,60"/>)");
  Slider& slider = Named<Slider>("Time");
  // The track runs from -400 to 400, so -200 is at (400 - 200) / 800 = 0.25.
  Press(Pixel(-200, 0));
  EXPECT_NEAR(slider.Value(), 0.25, 1e-3);
  EXPECT_TRUE(Near(ScreenCenter(*slider.handle), Pixel(-200, 0)));
  Release(Pixel(700, 300));
  EXPECT_EQ(slider.Value(), 1);

  // The lock holds off the pointer but not code: SetValue still works below, and turns a value
  // that is no number into 0.
  slider.interactable = false;
  Drag(Pixel(0, 0), Pixel(-300, 0));
  EXPECT_EQ(slider.Value(), 1);
  slider.SetValue(NAN);
  EXPECT_EQ(slider.Value(), 0);
}

TEST_F(ControlsTest, AFieldIsEditedByCharactersAndEndsOnce) {
  Show(R"(<Kit.InputField name="Name" text="ab"/><Kit.InputField name="Other" at="0,300"/>)");
  InputField& field = Named<InputField>("Name");
  std::vector<std::string> ended;
  field.onEndEdit.Add(this, [&](const std::string& text) { ended.push_back(text); });
  Input& input = Service<Input>();

  Tap("Name");
  EXPECT_EQ(input.editor, &field);
  // The line break neither enters the text nor ends the editing.
  input.Type("你好\n");
  // From "ab你好" with the caret at the end: Delete finds nothing, Left and Backspace remove 你, Home
  // goes to the front, where Backspace finds nothing and Delete removes "a". What is left is "b好",
  // and "é" goes before it. Keys work on whole characters, not bytes.
  for (Key key : {Key::Delete, Key::Left, Key::Backspace, Key::Home, Key::Backspace, Key::Delete})
    input.PressKey(key);
  input.Type("é");
  ASSERT_TRUE(Service<Hand>().Type(Named("Other"), "x"));
  AwaitHand();
  // No field is being edited any more, so this must reach neither of them.
  input.Type("lost");
  Frames();
  EXPECT_THAT(ended, ElementsAre("éb好"));
  EXPECT_EQ(Named<InputField>("Other").GetText(), "x");
  EXPECT_FALSE(input.editor) << "or the keyboard would stay up";

  Tap("Name");
  // Far more than fits: the text has to scroll so that the caret stays inside the field.
  input.Type(std::string(200, 'w'));
  Frames();
  const float caret = field.object->ToLocal(field.caret->Position()).x;
  EXPECT_GT(caret, 0);
  EXPECT_LT(caret, field.object->LocalRect().max.x);
  // Hiding the field ends the editing at once, hence the second entry with no frame in between.
  field.object->SetActive(false);
  EXPECT_EQ(ended.size(), 2u);
}

TEST_F(ControlsTest, ADropdownOpensOverEverythingAndClosesAgain) {
  Show(R"(<Kit.Dropdown name="Age" options="three; four; five" at="0,-400"/>
          <Image name="Later" anchor="fill" margin="0,200,0,0"/>)");
  Dropdown& age = Named<Dropdown>("Age");
  std::vector<int> heard;
  age.onValueChanged.Add(this, [&](int index) { heard.push_back(index); });
  // Choosing "five" again closes the list but is no change, so only 2 and 0 are heard.
  for (const char* option : {"five", "five", "three"}) {
    Tap("Age");
    Tap(option);
    EXPECT_FALSE(age.OpenList());
    EXPECT_EQ(age.caption->GetText(), option);
  }
  Tap("Age");
  // A press and release in one spot away from the list closes it without choosing.
  Drag(Pixel(800, 400), Pixel(800, 400));
  EXPECT_FALSE(age.OpenList());
  EXPECT_THAT(heard, ElementsAre(2, 0));

  std::vector<std::string> weeks;
  for (int i = 0; i < 40; ++i) weeks.push_back(std::to_string(i));
  age.SetOptions(weeks);
  // Beyond the last of 40 options, so 39 is taken. The opened list must have scrolled to it, which
  // leaves "0" out of reach.
  age.SetValue(99);
  Tap("Age");
  EXPECT_TRUE(ReachablePoint(Named("39")));
  EXPECT_FALSE(ReachablePoint(Named("0")));
  // Destroyed while its list is open: only `Later` may remain on the canvas.
  age.object->Destroy();
  EXPECT_EQ(canvas->ChildCount(), 1);
  EXPECT_TRUE(errors.empty());
}

TEST_F(ControlsTest, ADropdownWhoseListHasNoRowStaysClosed) {
  // The first list is empty; in the second the toggle sits on the list itself and so is no row.
  for (const std::string list : {"<Object name='List' active='false'/>",
                                 "<Text name='List' active='false'><Toggle/></Text>"}) {
    Show("<Image name='Age'><Dropdown options='three' list='List'/>" + list + "</Image>");
    Tap("Age");
    EXPECT_FALSE(Named<Dropdown>("Age").OpenList()) << list;
    canvas->Destroy();
    Play(0.5);  // or the next tap would count as this one's second
  }
  EXPECT_EQ(Logged("Age has no row"), 2);
}

TEST_F(ControlsTest, AScrollViewGlidesOnAndSpringsBackToItsEnds) {
  Show(R"(<Kit.ScrollView size="400">
            <Inside name="Content"><Image name="Item" size="300,2000"><Button/></Image></Inside>
          </Kit.ScrollView>)");
  Named<Button>("Item").onClick.Add(this, [] { FAIL() << "A drag is no click"; });
  const auto scrolled = [&] { return Named("Content").AnchoredPosition().y; };
  // The furthest scroll is the content's height less the 400 of the view.
  const float end = Named("Content").Size().y - 400;
  // Gliding and springing back have to work while the game's time stands still.
  SetTimeScale(0);

  // Pulls the content down past its top and sideways; both have to spring back to 0.
  Drag(Pixel(0, 0), Pixel(60, -150));
  EXPECT_LT(scrolled(), 0);
  Frames(30);
  EXPECT_TRUE(Near(Named("Content").AnchoredPosition(), {0, 0}));

  Drag(Pixel(0, -100), Pixel(0, 100));
  const float atRelease = scrolled();
  Frames(90);
  EXPECT_GT(scrolled(), atRelease + 100);
  EXPECT_LT(scrolled(), end);

  // What can't be scrolled leaves a finger that slips its tap.
  int clicks = 0;
  Named<Button>("Item").onClick.Clear();
  Named<Button>("Item").onClick.Add(this, [&] { ++clicks; });
  // The same drag of 20 pixels scrolls the tall item and so is no click. The item of 100 fits the
  // view, nothing scrolls, and the click counts.
  for (const float height : {2000, 100}) {
    Named("Item").SetHeight(height);
    Frames(30);
    Drag(Pixel(-100, 150), Pixel(-100, 170));
  }
  EXPECT_EQ(clicks, 1);
  Named("Item").SetHeight(2000);
  Frames(2);

  Service<Input>().TurnWheel({0, -100});
  Frames();
  EXPECT_NEAR(scrolled(), end, 0.01);
}

}  // namespace
}  // namespace engine

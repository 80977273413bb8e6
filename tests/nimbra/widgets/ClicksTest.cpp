/*
 * Checks three helpers that turn pointer input into callbacks or hold it back: a click with its
 * own time limit, a button that rests after use, and a listener for the pointer's way over an
 * object. Time is the thread through the first two, so the tests switch the time scale between 0
 * and 1 to tell the lesson's time from frames that merely pass.
 */
#include "nimbra/widgets/ButtonProtector.h"
#include "nimbra/widgets/UIEventListener.h"
#include "nimbra/widgets/UIMouseClick.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using ClicksTest = OnCanvas<SystemTest>;

TEST_F(ClicksTest, AMouseClickIsAReleaseWithinASecondAlsoOnALockedButton) {
  Show(R"(<Image name="Go"><Button interactable="false"/></Image>)");
  std::vector<int> states;
  // Registering again on the same button replaces the first callback, which fails the test if it
  // is ever called. The 7 given with the second one comes back at each click as its state.
  OnMouseClick(&Named<Button>("Go"), {this, [] { FAIL() << "It has been replaced"; }});
  UIMouseClick& click = *OnMouseClick(
      &Named<Button>("Go"),
      {this, [&](const std::any& state) { states.push_back(std::any_cast<int>(state)); }}, 7);

  const struct {
    const char* what;
    std::function<void()> whileDown;
    bool clicks;
    bool inPause = false;
  } cases[] = {{"just in time", [&] { Frames(28); }, true},
               {"a second", [&] { Frames(29); }, false},
               {"focus lost", [&] { stage->focusChanged(false); }, false},
               {"a pause begins", [&] { SetTimeScale(0), Frames(); }, false},
               {"long, in a pause", [&] { Frames(90); }, true, true},
               {"moving", [&] { click.CheckMove = true; }, false}};
  for (const auto& [what, whileDown, clicks, inPause] : cases) {
    SetTimeScale(inPause ? 0 : 1);
    Frames();
    Press(Pixel(0, 0));
    whileDown();
    Release(Pixel(5, 0));
    // Takes the recorded states and empties the list for the next case. The bool serves as a
    // count: one 7 or none.
    EXPECT_EQ(std::exchange(states, {}), std::vector<int>(clicks, 7)) << what;
  }
  EXPECT_FALSE(OnMouseClick(nullptr, Callback<>()));
}

TEST_F(ClicksTest, AProtectedButtonRestsForTwoSecondsOfTheLessonsTime) {
  Show(
      R"(<Image name="Go"><Button/><ButtonProtector SubObj="Glow"/><Object name="Glow"/></Image>)");
  int clicks = 0;
  Named<Button>("Go").onClick.Add(this, [&] { ++clicks; });
  Tap("Go");
  SetTimeScale(0);
  // These 90 frames pass at time scale 0 and must not shorten the rest, so the tap after 1.8
  // seconds is still ignored.
  Frames(90);
  SetTimeScale(1);
  Play(1.8);
  Tap("Go");
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(Named("Glow").IsActive());

  // Switching the button off and on neither ends the rest nor starts it anew: 1.8 + 0.2 makes the
  // two seconds full.
  Named("Go").SetActive(false);
  Named("Go").SetActive(true);
  Play(0.2);
  EXPECT_TRUE(Named("Glow").IsActive());
  Tap("Go");
  EXPECT_EQ(clicks, 2);
}

TEST_F(ClicksTest, AListenerHearsThePointerComeClickAndGo) {
  Show(R"(<Image name="Back"><UIEventListener/></Image>)");
  UIEventListener& listener = Named<UIEventListener>("Back");
  std::string heard;
  listener.OnMouseEnter.Add(this, [&](PointerEvent&) { heard += "enter "; });
  listener.OnClick.Add(this, [&](PointerEvent&) { heard += "click "; });
  listener.OnMouseExit.Add(this, [&](PointerEvent&) { heard += "exit"; });
  Tap("Back");
  EXPECT_EQ(heard, "enter click exit");
}

}  // namespace
}  // namespace nimbra

/*
 * Plays presses, drags and releases on a small scene and compares the events that handlers hear,
 * as one ordered list. Hear subscribes to the chosen events of an object and appends lines such as
 * "Card down" to the shared list heard, with "!" behind those that were interrupted. A test first
 * says whom to listen to, then moves fingers, then matches the whole list, so an event too many
 * fails it just as a lacking one does. Tests with several phases empty the list between them.
 */
#include <gmock/gmock.h>

#include "engine/draw/Graphic.h"
#include "engine/ui/PointerTrigger.h"
#include "tests/stage/engine/OnCanvas.h"

namespace engine {
namespace {

using testing::ElementsAre;

// A card on a table, and a slot beside it.
class PointerTest : public OnCanvas<> {
 protected:
  PointerTest() {
    // The card itself has no picture. A touch hits its child Face, and the event has to climb to
    // Card, which is what the tests on handlers rely on.
    Show(R"(<Image name="Table" anchor="fill">
              <Image name="Slot" at="400,0" size="200"/>
              <Object name="Card" at="-400,0"><Image name="Face" size="200"/></Object>
            </Image>)");
  }

  // Writes down the events that `kinds` names.
  PointerTrigger& Hear(const std::string& name, std::string_view kinds) {
    // GetOrAdd keeps one trigger on the object, so handlers added later join those that Hear has
    // put there.
    PointerTrigger& on = *Named(name).GetOrAdd<PointerTrigger>();
    const std::pair<std::string, Event<PointerEvent&>*> events[] = {
        {"down", &on.onDown},       {"up", &on.onUp},     {"click", &on.onClick},
        {"begin", &on.onBeginDrag}, {"drag", &on.onDrag}, {"end", &on.onEndDrag},
        {"enter", &on.onEnter},     {"exit", &on.onExit}};
    for (const auto& [kind, event] : events) {
      // A plain search in the text is enough, because none of the eight names is part of another.
      if (kinds.find(kind) == kinds.npos) continue;
      event->Add(this, [this, line = name + " " + kind](PointerEvent& touch) {
        heard.push_back(touch.interrupted ? line + "!" : line);
      });
    }
    return on;
  }

  // These are set before the constructor's body runs Show, so they can't depend on the objects.
  // They are the middles of the card and the slot, and a spot where only the table lies.
  const Vec2 card = Pixel(-400, 0), slot = Pixel(400, 0), between = Pixel(0, 0);
  std::vector<std::string> heard;
};

TEST_F(PointerTest, ATapGoesToTheNearestHandlerAboveAlsoInAPause) {
  Hear("Card", "down up click");
  // The slot has no handler, so a tap on it climbs to the table. The table also lies above the
  // card, but hears nothing of the card's click: the nearest handler takes it.
  Hear("Table", "click");
  SetTimeScale(0);
  Tap("Face");
  EXPECT_EQ(Service<Input>().Selected(), &Named("Card"));
  Tap("Slot");
  EXPECT_THAT(heard, ElementsAre("Card down", "Card up", "Card click", "Table click"));
}

TEST_F(PointerTest, TheReleaseComesBeforeTheExitThatItCauses) {
  PointerTrigger& carried = Hear("Card", "down up click begin drag end");
  // Once the face is no longer hit, touch.hit shows what lies under the carried card. Otherwise
  // the card would cover the slot for the whole drag.
  carried.onBeginDrag.Add(this, [this](PointerEvent&) { Named<Graphic>("Face").raycast = false; });
  carried.onDrag.Add(this,
                     [this](PointerEvent& touch) { heard.push_back("over " + touch.hit->name); });
  // The slot sits at 400,0 on the table, so the finger's place in the table's own coordinates must
  // be the same.
  Hear("Slot", "enter exit").onEnter.Add(this, [this](PointerEvent& touch) {
    EXPECT_EQ(touch.dragged, &Named("Card"));
    EXPECT_TRUE(Near(*touch.LocalPoint(Named("Table")), {400, 0}));
  });
  // Two steps from -400 to 400 stop at 0 and at 400: the first is over the table, the second over
  // the slot.
  Drag(card, slot, 2);
  EXPECT_THAT(heard, ElementsAre("Card down", "Card begin", "Card drag", "over Table", "Card drag",
                                 "over Slot", "Slot enter", "Card up", "Card end", "Slot exit"));
}

// Eight pixels still count as a tap. Forty begin a drag, and as the card handles none, it goes to
// the table. The card's press then ends as interrupted and without a click, although the finger is
// still on the card.
TEST_F(PointerTest, AWobbleStillClicksButADragTakesThePressAway) {
  Hear("Card", "up click");
  Hear("Table", "begin end");
  Drag(card, card + Vec2(8, 0));
  Drag(card, card + Vec2(40, 0));
  EXPECT_THAT(heard, ElementsAre("Card up", "Card click", "Card up!", "Table begin", "Table end"));
}

TEST_F(PointerTest, EveryPressGetsExactlyOneRelease) {
  Hear("Card", "down up click");
  // Losing the focus, going to the background and pausing interrupt the press, which the "!"
  // shows. Moving off, pressing again and hiding the card end it with a plain release. Hiding has
  // to be the last case, since nothing shows the card again for another press.
  const std::pair<std::string, std::function<void()>> cases[] = {
      {"Card up", [&] { Move(slot); }},
      {"Card up", [&] { Press(slot); }},
      {"Card up!", [&] { stage->focusChanged(false); }},
      {"Card up!", [&] { stage->backgroundChanged(true); }},
      {"Card up!", [&] { SetTimeScale(0); }},
      {"Card up", [&] { Named("Card").SetActive(false); }}};
  for (const auto& [release, meanwhile] : cases) {
    heard.clear();
    Press(card);
    meanwhile();
    // One of these releases comes away from the card and one on it. Neither may add a second "Card
    // up" or a click.
    Release(slot);
    Release(card);
    EXPECT_THAT(heard, ElementsAre("Card down", release));
  }
}

TEST_F(PointerTest, AHandlerMayDestroyItsObjectAtAnyStep) {
  for (auto step : {&PointerTrigger::onEnter, &PointerTrigger::onDown, &PointerTrigger::onBeginDrag,
                    &PointerTrigger::onDrag, &PointerTrigger::onUp, &PointerTrigger::onEndDrag}) {
    // The handler destroys its object, so each step gets a fresh copy and the card remains to be
    // cloned again. The new name lets Hear find the copy and not the card.
    const Ref<SceneObject> copy = Named("Card").Clone(&Named("Table"));
    copy->name = "Copy";
    (Hear("Copy", "down begin").*step).Add(this, [copy](PointerEvent&) { copy->Destroy(); });
    Drag(card, slot);
    // A Ref turns false when its object is gone, which proves that the step was reached. The
    // finger must count as lifted even so.
    EXPECT_FALSE(copy);
    EXPECT_FALSE(Service<Input>().IsDown());
  }
  EXPECT_TRUE(errors.empty());
}

TEST_F(PointerTest, ThingsThatMoveUnderARestingFingerAreEnteredAndLeft) {
  Hear("Slot", "enter exit");
  Press(between);
  // The finger is never moved here. The slot goes under it at 0 and back to 400, so the enter and
  // the exit can only come from looking again in later frames.
  for (float x : {0, 400}) {
    Named("Slot").SetAnchoredPosition({x, 0});
    Frames(2);
  }
  EXPECT_THAT(heard, ElementsAre("Slot enter", "Slot exit"));
}

TEST_F(PointerTest, WhatIsPolledHoldsForOneFrame) {
  Input& input = Service<Input>();
  // The input is given between two frames. It can't be polled until the next frame begins, holds
  // during that frame, and is gone in the one after. A press and release within one gap are both
  // seen.
  input.Press(card);
  input.Release(card);
  input.PressKey(Key::Escape);
  EXPECT_FALSE(input.WentDown());
  Frames();
  EXPECT_TRUE(input.WentDown() && input.WentUp() && input.WasPressed(Key::Escape));
  Frames();
  EXPECT_FALSE(input.WentDown() || input.WentUp() || input.WasPressed(Key::Escape));
}

// Where each finger is says who must hear of it.
TEST_F(PointerTest, EachFingerHasItsOwnPressAndDrag) {
  Hear("Card", "down up click begin end");
  Hear("Slot", "down up click begin end");
  Press(card, 1);
  Press(slot, 2);
  // The card hears its own drag and the finger stays on it, so the press isn't taken away: up,
  // click and end all follow. Finger 2 taps the slot meanwhile without disturbing that.
  Move(card + Vec2(0, 50), 1);
  Release(slot, 2);
  Release(card + Vec2(0, 50), 1);
  EXPECT_THAT(heard, ElementsAre("Card down", "Slot down", "Card begin", "Slot up", "Slot click",
                                 "Card up", "Card click", "Card end"));

  heard.clear();
  Press(card, 1);
  Press(slot, 2);
  // Losing the focus ends the presses of both fingers. The later release of finger 1 is then
  // silent, and its next press counts as new.
  stage->focusChanged(false);
  Frames();
  Release(card, 1);
  Press(card, 1);
  EXPECT_THAT(heard, ElementsAre("Card down", "Slot down", "Card up!", "Slot up!", "Card down"));
}

TEST_F(PointerTest, AThumbThatRestsIsInNobodysWay) {
  const Input& input = Service<Input>();
  Hear("Table", "begin end");
  Hear("Card", "down up click");
  Press(card, 1);
  // The second finger takes over: the card's first press ends as interrupted before the new one
  // begins. Finger 1 is still known as down through TouchOf, but IsDown doesn't count it once
  // finger 2 is up, and its own release says nothing.
  Press(card + Vec2(10, 0), 2);
  EXPECT_EQ(input.Latest().event.finger, 2);
  Release(card, 2);
  EXPECT_FALSE(input.IsDown());
  EXPECT_TRUE(input.TouchOf(1)->isDown);
  Release(card, 1);
  EXPECT_THAT(heard, ElementsAre("Card down", "Card up!", "Card down", "Card up", "Card click"));

  // It may even have begun a drag.
  heard.clear();
  Press(between, 1);
  Move(between + Vec2(0, 50), 1);
  Press(between, 2);
  // Finger 1 lost its drag when finger 2 landed, so this move is ignored. The second "Table begin"
  // belongs to finger 2.
  Move(between + Vec2(0, 90), 1);
  Move(between + Vec2(0, 50), 2);
  Release(between, 2);
  EXPECT_THAT(heard, ElementsAre("Table begin", "Table end!", "Table begin", "Table end"));
}

// So a story can end before the second one counts. A whole palm isn't kept waiting for ever.
TEST_F(PointerTest, FingersThatLandInOneFrameActOneAfterTheOther) {
  std::vector<int64_t> frames;
  Hear("Card", "down").onDown.Add(this, [&](PointerEvent&) { frames.push_back(Now().frame); });
  const int64_t now = Now().frame;
  // Input's own Press runs no frame, so all twenty fingers land at once. The first three must act
  // in successive frames, yet the last within five frames of landing, so later ones have to share
  // a frame.
  for (int finger = 0; finger < 20; ++finger) Service<Input>().Press(card, finger);
  Frames(20);
  EXPECT_THAT(frames, testing::SizeIs(20));
  EXPECT_EQ(frames[1] - frames[0], 1);
  EXPECT_EQ(frames[2] - frames[1], 1);
  EXPECT_LE(frames.back() - now, 5);
}

TEST_F(PointerTest, ASecondTapDoesNotLandOnWhatTheFirstHasUncovered) {
  Hear("Card", "down");
  Hear("Table", "down").onDown.Add(this, [this](PointerEvent&) { Named("Card").SetActive(true); });
  PointerTrigger& lid = Hear("Slot", "down");
  lid.onClick.Add(this, [this](PointerEvent&) { Named("Slot").SetActive(false); });
  Drag(slot, slot, 0);
  // The first tap hides the slot, and this one would land on the table below. It is refused, as is
  // the tap 0.3 seconds later, which even polling doesn't see. After a further 0.5 seconds the
  // same spot counts again.
  Drag(slot + Vec2(10, 0), slot, 0);
  Play(0.3);
  Drag(slot, slot, 0);  // an impatient child taps on
  EXPECT_FALSE(Service<Input>().WentDown());
  EXPECT_THAT(heard, ElementsAre("Slot down"));
  Drag(card, card, 0);  // elsewhere there is no doubt
  Play(0.5);
  Drag(slot, slot, 0);
  EXPECT_THAT(heard, ElementsAre("Slot down", "Card down", "Table down"));
}

TEST_F(PointerTest, QuickTapsOnWhatStaysThereAllCount) {
  Hear("Card", "down");
  Hear("Table", "down");
  // The card's right edge lies at -400 + 100 = -300. Taps left of it hit the card, the one at +5
  // hits the table. Nothing was uncovered between them, so none is refused, however quick.
  const Vec2 edge = Pixel(-300, 0);
  for (const float x : {-5, -8, 5, -5}) Drag(edge + Vec2(x, 0), edge + Vec2(x, 0), 0);
  EXPECT_THAT(heard, ElementsAre("Card down", "Card down", "Table down", "Card down"));
}

TEST_F(PointerTest, TheLogTellsWhatBecameOfEachPress) {
  Screen(R"(<Object>
              <Image name="Go" at="0,300"><Button/></Image>
              <Image name="Locked" at="200,300"><Button interactable="false"/></Image>
            </Object>)",
         canvas);
  Tap("Go");
  Drag(Pixel(200, 300), Pixel(200, 300), 0);
  SetTimeScale(0);
  Drag(card, card, 0);
  // The log gives screen pixels, not canvas units, and names the object that was hit by its whole
  // path. Nothing listens on the card in this test, hence "takes no presses".
  EXPECT_EQ(Logged("Press at 640, 560: Test/Test/Go"), 1);
  EXPECT_EQ(Logged("Locked is locked"), 1);
  EXPECT_EQ(Logged("in a pause: Test/Table/Card/Face takes no presses"), 1);
}

TEST_F(PointerTest, TheHandListsAndReachesOnlyWhatAChildCould) {
  Hear("Card", "drag");
  Screen(R"(<Object>
              <Image name="Free" at="0,300"><Button/></Image>
              <Image name="Locked" at="200,300"><Button interactable="false"/></Image>
              <Image name="Hidden" at="400,300" active="false"><Button/></Image>
              <Image name="Away" at="3000,0"><Button/></Image>
              <Image name="Covered" at="0,-300"><Button/></Image>
              <Image name="Peeking" at="90,-300"><Button/></Image>
              <Image name="Lid" at="0,-300" size="200"/>
            </Object>)",
         canvas);
  // The list heard is borrowed for names here and emptied by the exchange below. Locked can't be
  // used, Hidden is inactive, Away is off the screen and Covered lies under the lid. The lid
  // reaches to 100, so Peeking at 90 has its middle covered but still shows a part, and Tap must
  // find that part.
  for (const Touchable& each : Touchables())
    heard.push_back(each.object->name + (each.draggable ? " moves" : ""));
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("Card moves", "Free", "Peeking"));

  EXPECT_FALSE(Service<Hand>().Tap(Named("Covered")));
  Hear("Peeking", "click");
  Tap("Peeking");
  EXPECT_THAT(heard, ElementsAre("Peeking click"));

  Named("Card").Get<PointerTrigger>()->onDrag.Add(this, [this](PointerEvent& touch) {
    // A position equals its clamped self only if it lies on the screen, so a drag towards 3000
    // must stop at the border.
    EXPECT_EQ(touch.position, glm::clamp(touch.position, Vec2(0), Vec2(stage->ScreenSize())));
  });
  Drag(card, Pixel(3000, 0));
}

}  // namespace
}  // namespace engine

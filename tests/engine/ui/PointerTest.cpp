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
    Show(R"(<Image name="Table" anchor="fill">
              <Image name="Slot" at="400,0" size="200"/>
              <Object name="Card" at="-400,0"><Image name="Face" size="200"/></Object>
            </Image>)");
  }

  // Writes down the events that `kinds` names.
  PointerTrigger& Hear(const std::string& name, std::string_view kinds) {
    PointerTrigger& on = *Named(name).GetOrAdd<PointerTrigger>();
    const std::pair<std::string, Event<PointerEvent&>*> events[] = {
        {"down", &on.onDown},       {"up", &on.onUp},     {"click", &on.onClick},
        {"begin", &on.onBeginDrag}, {"drag", &on.onDrag}, {"end", &on.onEndDrag},
        {"enter", &on.onEnter},     {"exit", &on.onExit}};
    for (const auto& [kind, event] : events) {
      if (kinds.find(kind) == kinds.npos) continue;
      event->Add(this, [this, line = name + " " + kind](PointerEvent& touch) {
        heard.push_back(touch.interrupted ? line + "!" : line);
      });
    }
    return on;
  }

  const Vec2 card = Pixel(-400, 0), slot = Pixel(400, 0), between = Pixel(0, 0);
  std::vector<std::string> heard;
};

TEST_F(PointerTest, ATapGoesToTheNearestHandlerAboveAlsoInAPause) {
  Hear("Card", "down up click");
  Hear("Table", "click");
  SetTimeScale(0);
  Tap("Face");
  EXPECT_EQ(Service<Input>().Selected(), &Named("Card"));
  Tap("Slot");
  EXPECT_THAT(heard, ElementsAre("Card down", "Card up", "Card click", "Table click"));
}

TEST_F(PointerTest, TheReleaseComesBeforeTheExitThatItCauses) {
  Hear("Card", "down up click begin drag end").onBeginDrag.Add(this, [this](PointerEvent& touch) {
    touch.id = 255;
    Named<Graphic>("Face").raycast = false;
  });
  Hear("Slot", "enter exit").onEnter.Add(this, [this](PointerEvent& touch) {
    EXPECT_EQ(touch.dragged, &Named("Card"));
    EXPECT_EQ(touch.id, 255);
    EXPECT_TRUE(Near(*touch.LocalPoint(Named("Table")), {400, 0}));
  });
  Drag(card, slot, 2);
  EXPECT_THAT(heard, ElementsAre("Card down", "Card begin", "Card drag", "Card drag", "Slot enter",
                                 "Card up", "Card end", "Slot exit"));
}

TEST_F(PointerTest, AWobbleStillClicksButADragTakesThePressAway) {
  Hear("Card", "up click");
  Hear("Table", "begin end");
  Drag(card, card + Vec2(8, 0));
  Drag(card, card + Vec2(40, 0));
  EXPECT_THAT(heard, ElementsAre("Card up", "Card click", "Card up!", "Table begin", "Table end"));
}

TEST_F(PointerTest, EveryPressGetsExactlyOneRelease) {
  Hear("Card", "down up click");
  const std::pair<std::string, std::function<void()>> cases[] = {
      {"Card up", [&] { Move(slot); }},
      {"Card up", [&] { Press(slot); }},
      {"Card up!", [&] { stage->focusChanged(false); }},
      {"Card up!", [&] { stage->backgroundChanged(true); }},
      {"Card up", [&] { Named("Card").SetActive(false); }}};
  for (const auto& [release, meanwhile] : cases) {
    heard.clear();
    Press(card);
    meanwhile();
    Release(slot);
    Release(card);
    EXPECT_THAT(heard, ElementsAre("Card down", release));
  }
}

TEST_F(PointerTest, AHandlerMayDestroyItsObjectAtAnyStep) {
  for (auto step : {&PointerTrigger::onEnter, &PointerTrigger::onDown, &PointerTrigger::onBeginDrag,
                    &PointerTrigger::onDrag, &PointerTrigger::onUp, &PointerTrigger::onEndDrag}) {
    const Ref<SceneObject> copy = Named("Card").Clone(&Named("Table"));
    copy->name = "Copy";
    (Hear("Copy", "down begin").*step).Add(this, [copy](PointerEvent&) { copy->Destroy(); });
    Drag(card, slot);
    EXPECT_FALSE(copy);
    EXPECT_FALSE(Service<Input>().IsDown());
  }
  EXPECT_TRUE(errors.empty());
}

TEST_F(PointerTest, ThingsThatMoveUnderARestingFingerAreEnteredAndLeft) {
  Hear("Slot", "enter exit");
  Press(between);
  for (float x : {0, 400}) {
    Named("Slot").SetAnchoredPosition({x, 0});
    Frames(2);
  }
  EXPECT_THAT(heard, ElementsAre("Slot enter", "Slot exit"));
}

TEST_F(PointerTest, WhatIsPolledHoldsForOneFrame) {
  Input& input = Service<Input>();
  input.Press(card);
  input.Release(card);
  input.PressKey(Key::Escape);
  EXPECT_FALSE(input.WentDown());
  Frames();
  EXPECT_TRUE(input.WentDown() && input.WentUp() && input.WasPressed(Key::Escape));
  Frames();
  EXPECT_FALSE(input.WentDown() || input.WentUp() || input.WasPressed(Key::Escape));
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
  for (const Touchable& each : Touchables())
    heard.push_back(each.object->name + (each.draggable ? " moves" : ""));
  EXPECT_THAT(std::exchange(heard, {}), ElementsAre("Card moves", "Free", "Peeking"));

  EXPECT_FALSE(Service<Hand>().Tap(Named("Covered")));
  Hear("Peeking", "click");
  Tap("Peeking");
  EXPECT_THAT(heard, ElementsAre("Peeking click"));
}

}  // namespace
}  // namespace engine

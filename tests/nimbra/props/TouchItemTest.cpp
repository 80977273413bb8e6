/*
 * Drives draggable items with simulated fingers and checks where they come to rest and which
 * events they raise. Make builds the scene and has the item's events append words to one string,
 * which Told hands back and empties, so a whole sequence of events is compared as plain text.
 * Presses, moves and releases lead from there to Place, which gives the outcome. The last test
 * builds a scene of its own and measures swipes.
 */
#include "nimbra/props/DragObjectBase.h"
#include "nimbra/props/Drag_LV.h"
#include "nimbra/props/DropTarget.h"
#include "nimbra/props/TurnPageGuildArea.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class TouchItemTest : public OnCanvas<SystemTest> {
 protected:
  // An item of 200 x 100 at the left, drawn below a slot at the right.
  template <class Kind>
  Kind& Make() {
    // The loop over the kinds calls this several times in one test, and an earlier Item left
    // standing would share its name and place with the new one.
    if (canvas) canvas->Destroy();
    Show(R"(<Image name="Item" at="-300,0" size="200,100"/>
            <Image name="Slot" at="300,0" size="200,200"><DropTarget/></Image>
            <Object name="Area" size="1000,600"/>)");
    Kind& item = *Named("Item").template Add<Kind>();
    item.CanDrag = true;
    item.Pressed.Add(this, [this] { told += "pressed "; });
    // Target() is read while the event runs, so the word tells whether the item had a target at
    // the moment of release.
    item.Released.Add(this, [this, &item] { told += item.Target() ? "dropped " : "released "; });
    item.Tapped.Add(this, [this] { told += "tapped "; });
    item.CutOff.Add(this, [this] { told += "cut-off "; });
    return item;
  }
  std::string Told() { return std::exchange(told, {}); }
  Vec2 Place() { return Named("Item").LocalPosition(); }
  // Leaves the finger down, so that a test can look at the drag halfway or end it in its own way.
  void Carry(float x, float y) {
    Press(ScreenCenter(Named("Item")));
    Move(Pixel(x, y));
  }

  std::string told;
};

TEST_F(TouchItemTest, TellsATapFromADragAndKnowsWhereItWasDropped) {
  TouchItem& item = Make<TouchItem>();
  DropTarget& slot = Named<DropTarget>("Slot");
  Tap("Item");
  EXPECT_EQ(Told(), "pressed released tapped ");

  // The slot reaches from 200 to 400 across and from -100 to 100 in height, so 320, 10 is over it
  // and 0, 0 is not.
  Carry(320, 10);
  EXPECT_EQ(slot.CurrentDragGo(), &item);
  Move(Pixel(0, 0));
  EXPECT_FALSE(slot.CurrentDragGo());
  Release(Pixel(0, 0));
  EXPECT_EQ(Told(), "pressed released ");

  Drag(Pixel(0, 0), Pixel(300, 0));
  EXPECT_EQ(Told(), "pressed dropped ");
  EXPECT_FALSE(slot.CurrentDragGo());

  slot.CanEnter = false;
  // 350 is still over the slot, so CanEnter alone turns this drop into a plain release.
  Drag(Pixel(300, 0), Pixel(350, 0));
  EXPECT_EQ(Told(), "pressed released ");

  item.OnlyWhile = [] { return false; };
  Drag(Pixel(350, 0), Pixel(0, 0));
  EXPECT_EQ(Told(), "");
  EXPECT_TRUE(Near(Place(), {350, 0}, 2));
}

// Bare has a DropTarget but no image in it that a finger could hit, while Filled has one in its
// child. The warning must therefore name Bare and leave Filled out.
TEST_F(TouchItemTest, ATargetThatNoFingerCanHitIsToldOnceWhenAnItemFallsBesideIt) {
  Make<TouchItem>();
  Screen(R"(<Object name="Bare" size="100,100"><DropTarget/></Object>)", canvas);
  Screen(R"(<Object name="Filled" size="100,100"><DropTarget/><Image name="Toy"/></Object>)",
         canvas);
  Drag(Pixel(-300, 0), Pixel(300, 0));
  EXPECT_EQ(Logged("Nothing can be dropped"), 0);
  // Each round lets the item fall at height -200, outside the slot's edge at -100, and brings it
  // back. Two such falls must still give a single message.
  for (int i = 0; i < 2; ++i)
    Drag(Pixel(300, 0), Pixel(300, -200)), Drag(Pixel(300, -200), Pixel(300, 0));
  EXPECT_EQ(Logged("Nothing can be dropped"), 1);
  EXPECT_EQ(Logged("dropped on Bare"), 1);
}

// Finger 1 holds the item throughout. Finger 2 presses the same item twice and must neither move
// nor release it, yet may carry Other meanwhile. Only Item reports to the string, so one "pressed
// released" proves that finger 2 raised nothing there.
TEST_F(TouchItemTest, AnItemBelongsToTheFingerThatTookItAndTwoCanBeCarriedAtOnce) {
  TouchItem& item = Make<TouchItem>();
  Screen(R"(<Image name="Other" at="-300,300" size="200,100"><TouchItem CanDrag="true"/></Image>)",
         canvas);
  Press(Pixel(-300, 0), 1);
  Press(Pixel(-280, 0), 2);
  Move(Pixel(0, 0), 1);
  Release(Pixel(-280, 0), 2);
  Press(Pixel(20, 0), 2);  // it is there now, though it lets presses through to its goal
  Move(Pixel(20, 300), 2);
  EXPECT_TRUE(item.IsDraging());
  EXPECT_TRUE(Near(Place(), {0, 0}, 2));
  Release(Pixel(20, 300), 2);

  Press(Pixel(-300, 300), 2);
  Move(Pixel(300, 300), 2);
  Move(Pixel(0, -100), 1);
  EXPECT_TRUE(Near(Place(), {0, -100}, 2));
  EXPECT_TRUE(Near(Named("Other").LocalPosition(), {300, 300}, 2));
  Release(Pixel(0, -100), 1);
  EXPECT_TRUE(Named<TouchItem>("Other").IsDraging());
  EXPECT_EQ(Told(), "pressed released ");
}

// A cut-off drag returns to where it began and clears the slot's CurrentDragGo, or the slot would
// go on believing that something hangs over it.
TEST_F(TouchItemTest, ADragThatLosesTheFocusGoesBackAndTakesPressesAgain) {
  TouchItem& item = Make<TouchItem>();
  Carry(300, 0);
  stage->focusChanged(false);
  Frames();
  EXPECT_EQ(Told(), "pressed cut-off ");
  EXPECT_TRUE(Near(Place(), {-300, 0}));
  EXPECT_FALSE(Named<DropTarget>("Slot").CurrentDragGo());

  // Caught on its way back, it still knows its place.
  Drag(Pixel(-300, 0), Pixel(0, 300));
  // After half a second of a two-second return the item is caught somewhere between. The later
  // GoBack must still lead to -300, 0, not to the point where it was caught.
  item.GoBack(2);
  Play(0.5);
  Carry(0, -300);
  Release(Pixel(0, -300));
  EXPECT_EQ(Told(), "pressed released pressed released ");
  item.GoBack(0.2f);
  Play(0.5);
  EXPECT_TRUE(Near(Place(), {-300, 0}));

  // Hidden on its way, it has arrived; and later it stays where it is put.
  Drag(Pixel(-300, 0), Pixel(0, 300));
  item.GoBack(2);
  Play(0.5);
  Named("Item").SetActive(false);
  EXPECT_TRUE(Near(Place(), {-300, 0}));
  Named("Item").SetActive(true);
  // With no return under way, hiding must not move the item, so 10, 0 stays.
  Named("Item").SetLocalPosition({10, 0, 0});
  Named("Item").SetActive(false);
  EXPECT_TRUE(Near(Place(), {10, 0}));
}

// With DropsWhenCutOff a lost focus over the slot counts as a drop. A release while the time scale
// is 0 is still cut off and sends the item home.
TEST_F(TouchItemTest, WhatALostFocusDropsAPauseTakesBack) {
  TouchItem& item = Make<TouchItem>();
  item.DropsWhenCutOff = true;
  Carry(300, 0);
  stage->focusChanged(false);
  Frames();
  EXPECT_EQ(Told(), "pressed dropped ");

  item.object->SetLocalPosition({-300, 0, 0});
  Carry(300, 0);
  SetTimeScale(0);
  Release(Pixel(300, 0));
  EXPECT_EQ(Told(), "pressed cut-off ");
  EXPECT_TRUE(Near(Place(), {-300, 0}));
}

// The first finger rests on the item from before CanDrag was set. If it counted as the holder, the
// second finger could not move anything.
TEST_F(TouchItemTest, AThumbThatCameBeforeItsTurnDoesNotHoldIt) {
  TouchItem& item = Make<TouchItem>();
  item.CanDrag = false;
  Press(Pixel(-350, 0), 1);
  item.CanDrag = true;
  Press(Pixel(-300, 0), 2);
  Move(Pixel(0, 0), 2);
  EXPECT_TRUE(Near(Place(), {0, 0}, 2));
}

TEST_F(TouchItemTest, APressThatCameAMomentBeforeItsTurnTakesItOnceThatHasCome) {
  TouchItem& item = Make<TouchItem>();
  // Presses while CanDrag is off, waits, then turns it on with the finger still down. A wait of
  // 0.2 seconds is forgiven, one of a whole second is not.
  const auto pressEarly = [&](double seconds) {
    item.CanDrag = false;
    Press(ScreenCenter(Named("Item")));
    Play(seconds);
    item.CanDrag = true;
  };
  pressEarly(0.2);
  Release(Pixel(-300, 0));
  EXPECT_EQ(Told(), "pressed released tapped ");
  pressEarly(1);
  Release(Pixel(-300, 0));
  EXPECT_EQ(Told(), "") << "it may have been meant for what lay there before";

  pressEarly(0.2);
  Move(Pixel(0, 0));
  Release(Pixel(300, 0));
  EXPECT_EQ(Told(), "pressed dropped ");

  item.CanDrag = false;
  Carry(100, 0);  // its turn comes on the way
  item.CanDrag = true;
  Move(Pixel(0, 0));
  // The item was pressed at its centre at 300 and ends right under the finger. Had the grip been
  // taken at 100, where the turn came, it would trail by 200 and stop at 200, 100.
  Release(Pixel(0, 100));
  EXPECT_EQ(Told(), "pressed released ");
  EXPECT_TRUE(Near(Place(), {0, 100}, 2));
}

TEST_F(TouchItemTest, EachKindKeepsToItsBounds) {
  const struct {
    std::function<void()> make;
    // Where the item's centre stops on the way to -950, 530. DragObjectBase keeps the whole item
    // in: -860 less half the width of 100 is -960, and 490 plus half the height of 50 is 540.
    Vec2 stops;
  } cases[] = {{[&] { Make<TouchItem>(); }, {-950, 530}},
               {[&] { Make<DragObjectBase>(); }, {-860, 490}},
               {[&] { Make<Drag_LV>(); }, {-950, 530}},
               {[&] {
                  Drag_LV& item = Make<Drag_LV>();
                  // The margin is half the item's size times the factor: 2 * 100 across and 2 * 50
                  // in height. The area is moved after the call and still counts, so the limits
                  // are 50 - 500 + 200 = -250 and 300 - 100 = 200.
                  item.KeepWithin(&Named("Area"), 2);
                  Named("Area").SetLocalPosition({50, 0, 0});
                },
                {-250, 200}},
               {[&] {
                  // The margin of 550 exceeds the area's half width of 500, so the left limit,
                  // -500 + 550 = 50, lies beyond the right one at -50. The item stops at the left
                  // one. In height, 300 - 275 gives 25.
                  Make<Drag_LV>().KeepWithin(&Named("Area"), 5.5f);  // it is wider than the area
                },
                {50, 25}}};
  for (const auto& [make, stops] : cases) {
    make();
    Drag(Pixel(-300, 0), Pixel(-950, 530));
    EXPECT_TRUE(Near(Place(), stops, 2));
  }
}

TEST_F(TouchItemTest, SnapsOnceWhenItComesNearItsTarget) {
  DragObjectBase& item = Make<DragObjectBase>();
  item.TargetPos = &Named("Slot");
  // The distance is in world units, hence the canvas scale. At 195 the item is 105 from the slot's
  // centre and stays free; at 205 it is 95 away and snaps.
  item.FitDistance = 100 * canvas->WorldScale().x;
  item.DargFinishCallBack = {this, [this](DragObjectBase*) { told += "snapped "; }};
  item.ReleaseCallBack = {this, [this] { told += "ended "; }};
  Carry(195, 0);
  EXPECT_EQ(Told(), "pressed ");
  Move(Pixel(205, 0));
  // The finger goes on to 260 after the snap, but the item stays at 300 and does not snap again.
  Release(Pixel(260, 0));
  EXPECT_EQ(Told(), "snapped ended ");
  EXPECT_TRUE(Near(Place(), {300, 0}));
  EXPECT_FALSE(Named("Slot").IsShown());
  EXPECT_EQ(Named("Item").SiblingIndex(), 0);
}

TEST_F(TouchItemTest, TheSwipeAreaAveragesTheLastStepsOverAll) {
  Show(R"(<Image name="Area" anchor="fill"><TurnPageGuildArea/></Image>)");
  TurnPageGuildArea& area = Named<TurnPageGuildArea>("Area");
  float speed = 0;
  area.OnClickAction = {this, [this] { told += "click "; }};
  area.OnTouchAction = {this, [this] { told += "touch "; }};
  area.OnDragEndAction = {this, [&](PointerEvent&, float swipe) { speed = swipe; }};
  Tap("Area");
  EXPECT_EQ(Told(), "touch click ");

  // Each step is -20. Five steps average -100 / 5 = -20, while thirty give -10, as if the last
  // fifteen made up the sum: -300 / 30.
  for (const auto& [steps, expected] : {std::pair{30, -10}, {5, -20}}) {
    for (const int movesInAFrame : {1, 4}) {
      Press({900, 300});
      for (int step = 1; step <= steps; ++step) {
        // These extra moves go straight to Input, at 1.5, 1 and 0.5 before the step's end. The
        // speed must not depend on how many moves arrive for one step.
        for (int left = movesInAFrame - 1; left > 0; --left)
          Service<Input>().Move({900 - 20 * step + 0.5f * left, 300});
        Move({900 - 20 * step, 300});
      }
      Release({900 - 20 * steps, 300});
      EXPECT_EQ(Told(), "touch touch ");
      EXPECT_EQ(speed, expected);
    }
  }
}

}  // namespace
}  // namespace nimbra

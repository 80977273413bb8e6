/*
 * Changes the screen size again and again and checks where objects end up. One test is about
 * adjustments that FitToScreen makes and takes back, the other about an object that StandAt ties
 * to a place with different anchors. Some frames pass after a change where the adjustment needs
 * them.
 */
#include "nimbra/Engine.h"
#include "nimbra/framework/FitToScreen.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using FitToScreenTest = SystemTest;

TEST_F(FitToScreenTest, WhatHasMovedMeanwhileStaysHoweverOftenTheScreenChanges) {
  SceneObject* car = SceneObject::Make("Car", Screen("<Object anchor='fill'/>"));
  car->SetAnchoredPosition({1700, -60});
  FitToScreen(car, {car}, [&] {
    // Only wide screens adjust the car: up by 20 and to half its size.
    if (stage->ScreenSize().x < 1100) return;
    car->SetAnchoredPosition(car->AnchoredPosition() + Vec2(0, 20));
    car->SetLocalScale(0.5f * car->LocalScale());
  });
  // This move comes after the fit and must survive it. Only the fit's own change is undone, so y
  // goes between -60 and -40 while x stays 0, and a repeated 1024 adds nothing.
  car->SetAnchoredPosition({0, car->AnchoredPosition().y});

  for (const int width : {1024, 1280, 1024, 1024, 1280}) {
    SCOPED_TRACE(width);
    stage->SetScreenSize({width, 720});
    Frames(2);
    const bool wide = width == 1280;
    EXPECT_EQ(car->AnchoredPosition(), Vec2(0, wide ? -40 : -60));
    EXPECT_EQ(car->LocalScale().x, wide ? 0.5f : 1);
  }
}

TEST_F(FitToScreenTest, WhatStandsAtAPlaceGoesWithIt) {
  SceneObject* street = Screen(R"(<Object><Canvas/>
                                          <Object name="Stop" anchor="0.2,0" at="30,40"/>
                                          <Object name="Bus" anchor="1,0,1,0.5" pivot="bottom"/>
                                        </Object>)");
  SceneObject& bus = *street->Find("Bus");
  const SceneObject& stop = *street->Find("Stop");
  StandAt(bus, stop);
  for (const int width : {1280, 1024, 2400}) {
    stage->SetScreenSize({width, 720});
    EXPECT_EQ(bus.LocalPosition(), stop.LocalPosition()) << width;
    EXPECT_EQ(bus.Size().y, street->Size().y / 2);
  }
}

}  // namespace
}  // namespace nimbra

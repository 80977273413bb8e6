#include "engine/draw/Image.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/props/DragObjectBase.h"
#include "nimbra/props/EndlessStrip.h"
#include "nimbra/props/GameObjectsLoop.h"
#include "nimbra/props/MovePart_UI.h"
#include "nimbra/props/PointingHand.h"
#include "nimbra/props/Pulse.h"
#include "nimbra/props/TapFigure.h"
#include "nimbra/props/TurningCard.h"
#include "nimbra/props/UI_Layout.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class PropSceneryTest : public OnCanvas<SystemTest> {
 protected:
  float X(std::string_view name) { return canvas->ToLocal(Named(name).Position()).x; }
};

TEST_F(PropSceneryTest, AMoverClampsItsProgressAndKeepsTheHueOfTexts) {
  Show(R"(<Object name="A" at="-100,0"/><Object name="B" at="100,0"/><Object name="C" at="500,0"/>
          <Image name="Car"><Text name="Label" color="#ff0000"/><Object name="Wheel"/>
            <MovePart_UI Rect="." StartPos="A" EndPos="B" OutPos="C" TheImage="." TheText="Label"
                         Rotate="Wheel" Angle="10"/></Image>)");
  MovePart_UI& car = Named<MovePart_UI>("Car");
  car.SetProgress(0.25f, true);
  EXPECT_NEAR(X("Car"), 50, 0.1);
  EXPECT_EQ(Named<Image>("Car").color.a, 0.25f);
  car.SetProgress(1.7f);
  EXPECT_NEAR(X("Car"), 100, 0.1);
  car.SetOutProgress(0.75f);
  EXPECT_NEAR(X("Car"), 400, 0.1);
  EXPECT_EQ(Named<Image>("Car").color.a, 1);
  EXPECT_EQ(Named<Text>("Label").color, (Color{1, 0, 0, 0.25f}));
  EXPECT_NEAR(Named("Wheel").LocalEuler().z, 20, 0.1);
}

TEST_F(PropSceneryTest, WhatScrollsComesRoundAgain) {
  Show(R"(<DriftingClouds name="Sky" size="1000,100" Speeds="100; -200">
            <Object name="Slow" at="500,0"/><Object name="Fast" at="-400,0"/><Object name="Third"/>
          </DriftingClouds>
          <GameObjectsLoop name="Loop" loopList="Bird" speedList="10" start="From" end="To" isPause="false">
            <Object name="Bird"/><Object name="From" at="-500,0"/><Object name="To" at="195,0"/>
          </GameObjectsLoop>
          <EndlessStrip name="Road">
            <Object name="T0" at="100,0"/><Object name="T1"/><Object name="T2" at="-100,0"/>
          </EndlessStrip>)");
  Frames(30);
  EXPECT_NEAR(X("Slow"), -500, 8);
  EXPECT_NEAR(X("Fast"), 500, 8);
  EXPECT_NEAR(X("Third"), -200, 8);
  EXPECT_NEAR(X("Bird"), -400, 11);

  Named<EndlessStrip>("Road").Advance(230);
  EXPECT_TRUE(Near({X("T0"), X("T1")}, {30, -70}));
  Named<EndlessStrip>("Road").Advance(-140);
  EXPECT_TRUE(Near({X("T0"), X("T1")}, {-110, 90}));
}

TEST_F(PropSceneryTest, AStripThatRepeatsReachesFromEdgeToEdgeOfAnyScreen) {
  Show(R"(<EndlessStrip name="Road" Vertical="true" Pitch="600" Repeats="true">
            <Object at="0,600"/><Object/><Object at="0,-600"/><Object at="0,-1200"/></EndlessStrip>)");
  EndlessStrip& road = Named<EndlessStrip>("Road");
  for (const glm::ivec2 screen : {glm::ivec2(1600, 720), {900, 750}, {720, 1600}}) {
    stage->SetScreenSize(screen);
    Frames();
    for (int step = 0; step < 40; ++step, road.Advance(170)) {
      std::vector<float> heights;
      for (const SceneObject* tile : road.object->Children())
        heights.push_back(canvas->ToLocal(tile->Position()).y);
      std::ranges::sort(heights);
      EXPECT_LE(heights.front() - 300, canvas->LocalRect().min.y + 0.1f);
      EXPECT_GE(heights.back() + 300, canvas->LocalRect().max.y - 0.1f);
      for (size_t i = 1; i < heights.size(); ++i)
        EXPECT_NEAR(heights[i] - heights[i - 1], 600, 0.1);
    }
  }
}

TEST_F(PropSceneryTest, AStripThatScrolledForHoursHasLeftNoneOfItsTilesBehind) {
  Show(R"(<EndlessStrip name="Road" Pitch="480.2" scale="0.97,1,1">
            <Object name="T0"/><Object name="T1" at="480.2,0"/><Object name="T2" at="960.4,0"/>
          </EndlessStrip>)");
  EndlessStrip& road = Named<EndlessStrip>("Road");
  for (int frame = 0; frame < 5 * 3600 * kFramesPerSecond; ++frame) road.Advance(-6.67f);
  float first = 1e9;
  for (const char* tile : {"T0", "T1", "T2"}) first = std::min(first, X(tile));
  EXPECT_NEAR(first, 0.97f * road.SinceWrap(), 2);
}

TEST_F(PropSceneryTest, WhatWasDrawnForAPadKeepsItsHeightOnAnyScreen) {
  Show(R"(<Object name="Hull" anchor="fill" pivot="0.5,0.25"><HeightWithin Most="1440"/></Object>
          <Object name="Wall" anchor="fill"><HeightWithin Least="1440"/></Object>)");
  for (const glm::ivec2 screen : {glm::ivec2(1280, 720), {720, 1280}, {1024, 768}, {720, 1600}}) {
    stage->SetScreenSize(screen);
    Frames();
    const float height = canvas->Size().y;
    EXPECT_NEAR(Named("Hull").Size().y, std::min(height, 1440.0f), 0.1) << screen.y;
    EXPECT_NEAR(Named("Wall").Size().y, std::max(height, 1440.0f), 0.1) << screen.y;
    EXPECT_NEAR(Named("Hull").LocalPosition().y, -height / 4, 0.1) << screen.y;
  }
}

TEST_F(PropSceneryTest, ACardChangesSidesHalfwayAndIsNeverMirrored) {
  Show(R"(<TurningCard name="Card" Face="Face" Back="Back">
            <Object name="Face" at="50,0"/><Object name="Back" at="50,0"/></TurningCard>)");
  TurningCard& card = Named<TurningCard>("Card");
  for (const bool up : {true, false}) {
    card.Turn(up, 1);
    for (int frame = 1; card.IsTurning(); ++frame, Frames()) {
      if (std::abs(frame - 15) > 1) EXPECT_EQ(Named("Face").IsShown(), up == (frame > 15)) << frame;
      EXPECT_NE(Named("Face").IsShown(), Named("Back").IsShown());
      EXPECT_GE(X("Face"), -0.01);
    }
    EXPECT_NEAR(X("Face"), 50, 0.01);
  }
}

TEST_F(PropSceneryTest, APulseAndAPointingHandAreSeenOnlyWhileTheyRun) {
  Show(R"(<Image name="Glow"><Pulse Speed="3.1416" FromFull="true"/></Image>)");
  const float& alpha = Named<Image>("Glow").color.a;
  EXPECT_EQ(alpha, 0);
  Named<Pulse>("Glow").Start();
  EXPECT_NEAR(SecondsUntil([&] { return alpha < 0.01f; }), 0.5, 0.05);
  Play(0.5);
  Named<Pulse>("Glow").Stop();
  Frames();
  EXPECT_EQ(alpha, 0);

  PointingHand& hand = *PointingHand::Make(&Named("Glow"));
  EXPECT_FALSE(hand.IsShowing());
  hand.ShowLead();
  Play(0.7);
  Shot("hand");
  hand.ShowLead();
  EXPECT_NEAR(SecondsUntil([&] { return !hand.IsShowing(); }), 2, 0.1);
}

TEST_F(PropSceneryTest, AFigureAnswersATapButNotTooOften) {
  Show(R"(<SkeletonView name="Zibbo" skeleton="Mascot/Zibbo" animation="idle" raycast="true">
            <TapFigure Answer="wave" Rest="idle" Every="5"/></SkeletonView>)");
  const std::string& move = Named<SkeletonView>("Zibbo").Animation();
  Tap("Zibbo");
  EXPECT_EQ(move, "wave");
  const double answer = SecondsUntil([&] { return move == "idle"; });
  Tap("Zibbo");
  EXPECT_EQ(move, "idle");
  Play(5 - answer);
  Tap("Zibbo");
  EXPECT_EQ(move, "wave");
}

TEST_F(PropSceneryTest, ARowClosesItsGapAndScrollsBackWithinItsViewport) {
  Show(R"(<Object name="Bar"><Object name="View" pivot="left" size="500,200">
            <UI_Layout name="Row" anchor="left" pivot="left" IphoneSc="1" IpadSc="1"/></Object></Object>
          <DragObjectBase name="A"/><DragObjectBase name="B"/><DragObjectBase name="C"/>)");
  UI_Layout& row = Named<UI_Layout>("Row");
  int freed = 0;
  row.ItemCanDrag = {this, [&] { ++freed; }};
  for (const char* name : {"A", "B", "C"}) row.PutInChild(&Named(name));
  EXPECT_TRUE(row.CanDragLine());
  for (int step = 0; step < 5; ++step) row.SetPos({-100, 0});
  EXPECT_EQ(row.object->LocalPosition().x, -200);

  const auto takeOut = [&](const char* name) {
    Named(name).SetParent(canvas);
    row.DragOutChild(&Named(name));
    Play(1.2);
  };
  takeOut("B");
  EXPECT_TRUE(Near(Named("C").LocalPosition(), {320, -10}));
  EXPECT_NEAR(row.object->LocalPosition().x, 0, 0.01);
  EXPECT_FALSE(row.CanDragLine());
  EXPECT_EQ(freed, 0);
  takeOut("C");
  EXPECT_EQ(freed, 1);
  EXPECT_EQ(row.object->Size().x, 220);
}

}  // namespace
}  // namespace nimbra

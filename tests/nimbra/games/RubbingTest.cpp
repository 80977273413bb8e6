/*
 * Plays the drawing lesson on a three-page book with slow readings and checks what gets rubbed
 * free, what is heard and when time runs out. A test first adds the module with its page range,
 * then either lets a seated child play or fetches the veil of the question now running and works
 * it by hand.
 */
#include "engine/ui/Input.h"
#include "nimbra/props/DrawingUIDeal.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class RubbingTest : public BookGameTest {
 protected:
  RubbingTest() {
    SetPageCount(3);
    for (const int page : {1, 2, 3}) GiveSlowReading(page);
  }

  DrawingUIDeal& AwaitVeil() {
    AwaitQuestion();
    return *Running()->object->FindBelow<DrawingUIDeal>();
  }
};

TEST_F(RubbingTest, APageThatIsRubbedFreeIsPraisedAndReadSlowlyAndEachIsPlayedOnce) {
  // Page 3 is listed twice and "x" is no page, so two readings are expected; their order is left
  // open and read back from what was heard.
  Add("DrawingLessonModule", Texts{"3", "1", "3", "x"});
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  const Texts read = HeardLike("page");
  ASSERT_THAT(read, UnorderedElementsAre("page1-slow", "page3-slow"));
  EXPECT_THAT(Heard(), ElementsAre("start", "good", read[0], "good", read[1], "end"));
}

TEST_F(RubbingTest, APageWithoutALineGetsNoEmptyLabel) {
  PageData(2)["line"] = " ";
  for (const std::string page : {"1", "2"}) {
    Config()["lessons"] = Json::array();
    Add("DrawingLessonModule", Texts{page});
    Make(true);
    AwaitClip(Format("page{0}-slow", page));
    EXPECT_EQ(Part("Strip").IsShown(), page == "1");
    FinishWith(ChildKind::Right);
    Seat(ChildKind::Silent);
  }
}

TEST_F(RubbingTest, TimeCountsFromTheFirstTouchAndEachReleaseAndEarnsNoPraise) {
  Add("DrawingLessonModule", Texts{"1", "2"});
  DrawingUIDeal& veil = AwaitVeil();
  const Vec2 middle = ScreenCenter(*veil.object);
  Play(30);
  // The pauses come to 9.3 + 9.3 + 10.3 = 28.9 seconds and still leave the veil unfinished,
  // although the unbroken press further down ends it after about 20.
  for (const double pause : {9, 9, 10}) {
    Service<Hand>().Tap(middle);
    Play(pause + 0.3);
    ASSERT_FALSE(veil.IsFinish);
  }
  Service<Hand>().Tap(middle);
  Play(0.3);
  EXPECT_TRUE(veil.IsFinish);

  AwaitVeil();
  Service<Input>().Press(middle);
  Frames(2);
  EXPECT_NEAR(SecondsUntil([&] { return veil.IsFinish; }), 20, 0.2);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), UnorderedElementsAre("start", "page1-slow", "page2-slow", "end"));
}

TEST_F(RubbingTest, ASecondFingerDrawsOnlyOnceTheFirstIsLifted) {
  Add("DrawingLessonModule", Texts{"1"});
  const DrawingUIDeal& veil = AwaitVeil();
  const Vec2 middle = ScreenCenter(*veil.object);
  const auto rub = [&](Finger finger, float height) {
    const Vec2 from = middle + Vec2(-200, height), to = middle + Vec2(200, height);
    Service<Input>().Press(from, finger);
    Service<Input>().Move(to, finger);
    Frames(3);
  };
  const auto isRubbed = [&](float height) {
    const Vec2 point = *PointerEvent{.position = middle + Vec2(0, height)}.LocalPoint(*veil.object);
    return veil.IsRubbed(point);
  };
  rub(1, 0);
  rub(2, 150);
  EXPECT_TRUE(isRubbed(0));
  EXPECT_FALSE(isRubbed(150));
  // Finger 2 goes up first, so it is at no moment the sole finger down before its second try.
  for (const Finger finger : {2, 1}) Service<Input>().Release(middle, finger);
  Frames(3);
  rub(2, 150);
  EXPECT_TRUE(isRubbed(150));
}

}  // namespace
}  // namespace nimbra

/*
 * Checks when the Standstill() watch gives a course up: something must have thrown, and a minute
 * must pass in which the child can do nothing right or has already tried it. Begin() starts a new
 * watch on an empty offer, Asked() changes what is offered, Throw() makes the failure, and
 * IsOverInAMinute() plays on and looks at the watch. The order of these calls is what most cases
 * are about.
 */
#include "nimbra/course/Answers.h"
#include "nimbra/course/Standstill.h"
#include "nimbra/host/HostLink.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

// Asks for something, and does nothing about the answer.
struct Stuck : Component, AsksChild {
  Answers asked;
  void ListAnswers(Answers& answers) const override { answers = asked; }
};

class StandstillTest : public OnCanvas<SystemTest> {
 protected:
  StandstillTest() {
    // Box comes after Lid at the same place and covers it, and Hole lies far beyond the edge;
    // neither Lid nor Hole can be reached.
    Show(R"(<Image name="Card" at="-400,0"/><Image name="Slot" at="400,0"/>
            <Image name="Hole" at="0,2000"/>
            <Image name="Lid" at="0,400"/><Image name="Box" at="0,400"/>)");
    Begin();
  }

  void Begin() {
    // The old component goes first, so that its offer cannot mix with the new one.
    if (stuck_) stuck_->Destroy();
    stuck_ = canvas->Add<Stuck>();
    watch_ = stuck_->StartRoutine(Standstill());
    Play(100);
    EXPECT_TRUE(watch_.Running()) << "nothing has thrown";
  }
  static void Throw() {
    // Guarded() keeps the exception from the test, while the watch still learns of it.
    Guarded([] { throw std::runtime_error("no card"); });
  }
  Answers& Asked() { return stuck_->asked; }
  // Plays 65 seconds. False means either that the watch ended before 55 or that it was still
  // running at the end.
  bool IsOverInAMinute() {
    Play(55);
    const bool lasted = watch_.Running();
    Play(10);
    return lasted && !watch_.Running();
  }

 private:
  Ref<Stuck> stuck_;
  RoutineHandle watch_;
};

TEST_F(StandstillTest, AMinuteIsEnoughIfNothingRightIsInReach) {
  // In each case something has thrown and no right answer can be given: none is offered, or it is
  // wrong, covered, out of reach or only a thing to try out.
  const struct {
    const char* name;
    std::function<void(Answers&)> ask;
  } cases[] = {
      {"nothing", [](Answers&) {}},
      {"what is wrong", [&](Answers& asked) { asked.Tap(&Named("Card"), false); }},
      {"what is covered", [&](Answers& asked) { asked.Tap(&Named("Lid")); }},
      {"a goal beyond the edge",
       [&](Answers& asked) { asked.Drag(&Named("Card"), &Named("Hole")); }},
      {"what is no answer", [&](Answers& asked) { asked.TryOut(&Named("Card")); }},
  };
  for (const auto& [name, ask] : cases) {
    SCOPED_TRACE(name);
    Begin();
    ask(Asked());
    Throw();
    EXPECT_TRUE(IsOverInAMinute());
  }
}

TEST_F(StandstillTest, AChildWhoThinksLosesNothingUntilItHasTriedWhatIsRight) {
  Asked().Drag(&Named("Card"), &Named("Slot"));
  Throw();
  EXPECT_FALSE(IsOverInAMinute());
  Tap("Slot");
  // Neither a tap on the goal nor a card dropped half-way is the answer that was asked for, so the
  // watch must wait on.
  Drag(Pixel(-400, 0), Pixel(0, 0));
  EXPECT_FALSE(IsOverInAMinute()) << "it has dropped the card half-way";
  Drag(Pixel(-400, 0), Pixel(400, 0));
  EXPECT_TRUE(IsOverInAMinute());

  Begin();
  Asked().Tap(&Named("Card"));
  // The touch comes before the failure here and still counts as the try.
  Tap("Card");
  Throw();
  EXPECT_TRUE(IsOverInAMinute()) << "the touch itself has failed";

  Begin();
  Asked().Tap(&Named("Card"));
  Throw();
  Tap("Card");
  Play(30);
  // A new offer 30 seconds after the try means that the course has moved on, so the child gets
  // time again.
  Asked().Tap(&Named("Slot"));
  EXPECT_FALSE(IsOverInAMinute()) << "something else has come";
}

TEST_F(StandstillTest, WhatAHostThrowsIsNoFailureOfTheCourse) {
  host.On("RecordNimbraEvent",
          [](const HostCall&) { throw std::runtime_error("the disk is full"); });
  Service<HostLink>().Call({"RecordNimbraEvent"});
  EXPECT_EQ(Logged("the disk is full"), 1);
  // An int is no std::exception and has no text of its own, so the log gets a general line.
  host.On("RecordNimbraEvent", [](const HostCall&) { throw 7; });
  Service<HostLink>().Call({"RecordNimbraEvent"});
  EXPECT_EQ(Logged("the host threw something"), 1);
  EXPECT_FALSE(IsOverInAMinute());
}

}  // namespace
}  // namespace nimbra

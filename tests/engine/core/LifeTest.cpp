/*
 * Checks in which frame and order hooks, routines, completions and events run. They append words
 * to one shared text, and reading that text empties it, so an expectation covers what was told
 * since the last reading. Routines belong to the component that starts them, which lets a test end
 * the owner and watch who goes on. Uncaught exceptions land in a list of errors that the tests
 * compare word for word.
 */
#include <gmock/gmock.h>

#include "engine/core/Completion.h"
#include "engine/core/World.h"
#include "engine/screen/Screen.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

using testing::ElementsAre;

struct Story {
  std::string text;
};

void Tell(const std::string& words) { Service<Story>().text += words + " "; }
std::string Told() { return std::exchange(Service<Story>().text, {}); }

struct Teller : Component {
  void Say(const char* hook) { Tell(object->name + "." + hook); }
  void OnCreate() override { Say("create"); }
  void OnEnable() override { Say("enable"); }
  void OnStart() override { Say("start"); }
  void OnUpdate() override { Say("update"); }
  void OnLateUpdate() override { Say("late"); }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }
};

struct Actor : Component {};

Routine TellAfter(Wait wait, std::string words) {
  co_await wait;
  Tell(words);
}

template <class Awaited>
Routine TellWhenOver(Awaited awaited) {
  co_await awaited;
  Tell("over");
}

struct LifeTest : StageTest {
  SceneObject* top = SceneObject::Make("a");
  Ref<Actor> actor = top->Add<Actor>();
};

// Create and enable come at the moment of activation, create for both objects before enable for
// either. Start waits for the next frame and comes once: switching off and on again brings disable
// and enable, but no second start.
TEST_F(LifeTest, HooksWaitForTheFirstShowingAndComeInOrder) {
  top->SetActive(false);
  top->Add<Teller>();
  const Ref<Teller> below = SceneObject::Make("b", top)->Add<Teller>();
  Frames();
  EXPECT_EQ(Told(), "");

  top->SetActive(true);
  EXPECT_EQ(Told(), "a.create b.create a.enable b.enable ");
  Frames();
  EXPECT_EQ(Told(), "a.start b.start a.update b.update a.late b.late ");

  top->SetActive(false);
  top->SetActive(true);
  below->SetEnabled(false);
  Frames();
  EXPECT_EQ(Told(), "a.disable b.disable a.enable b.enable b.disable a.update a.late ");

  // Destroy empties references and calls disable at once, while the destroy hook waits for the
  // frame. Nothing is told of b's disable, as b was switched off before.
  top->Destroy();
  EXPECT_FALSE(below);
  EXPECT_EQ(Told(), "a.disable ");
  Frames();
  EXPECT_EQ(Told(), "a.destroy b.destroy ");
}

// The override says nothing itself, so the lone "a.destroy" shows that enable, start and update
// were skipped.
TEST_F(LifeTest, WhatDestroysItselfWhileItIsCreatedNeverStarts) {
  struct Duplicate : Teller {
    void OnCreate() override { object->Destroy(); }
  };
  top->Add<Duplicate>();
  Frames();
  EXPECT_EQ(Told(), "a.destroy ");
  EXPECT_TRUE(World::Current().Roots().empty());
}

// 0.1 s is three frames. With the time scale at 0 the real wait still ends in the third frame, and
// the scaled one needs three more frames after the scale is back at 1. A negative wait ends in the
// next frame, a condition that already holds at once.
TEST_F(LifeTest, WaitsEndInTheirFrameAndPhase) {
  actor->StartRoutine(TellAfter(EndOfFrame(), "end"));
  actor->StartRoutine(TellAfter(Seconds(0.1f), "scaled"));
  actor->StartRoutine(TellAfter(RealSeconds(0.1f), "real"));
  actor->StartRoutine(TellAfter(Seconds(-1), "next"));
  actor->StartRoutine(TellAfter(Until([] { return true; }), "now"));
  EXPECT_EQ(Told(), "now ");

  SetTimeScale(0);
  Frames(2);
  EXPECT_EQ(Told(), "next end ");
  Frames();
  EXPECT_EQ(Told(), "real ");
  SetTimeScale(1);
  Frames(2);
  EXPECT_EQ(Told(), "");
  Frames();
  EXPECT_EQ(Told(), "scaled ");

  actor->StartRoutine(TellAfter(Seconds(1), "scaled"));
  stage->Frame(5);
  EXPECT_EQ(Told(), "") << "the app stood still, and the child has had no time";
}

// The waiter runs on another object than the owner, so ending the owner does not end it. Play(2)
// outlasts the delay of 1, so "never" would show if the routine had survived.
TEST_F(LifeTest, WhoWaitsForARoutineGoesOnHoweverItEnds) {
  using Ending = void (*)(Actor&, RoutineHandle);
  for (const Ending end : std::initializer_list<Ending>{
           [](Actor&, RoutineHandle handle) { handle.Stop(); },
           [](Actor&owner, RoutineHandle) { owner.StopAllRoutines(); },
           [](Actor&owner, RoutineHandle) { owner.object->SetActive(false); },
           [](Actor&owner, RoutineHandle) { owner.Destroy(); },
           [](Actor&owner, RoutineHandle) { owner.object->Destroy(); }}) {
    Actor* owner = SceneObject::Make("other")->Add<Actor>();
    const RoutineHandle handle = owner->Delay(1, [] { Tell("never"); });
    actor->StartRoutine(TellWhenOver(handle));
    end(*owner, handle);
    Play(2);
    EXPECT_EQ(Told(), "over ");
  }
}

// The destroyed object can still be read until the routine waits again, so its name is told and
// "never" is not. A routine of the same actor that awaits this one ends with it.
Routine DestroyOwn(Actor* actor) {
  co_await NextFrame();
  actor->object->Destroy();
  Tell(actor->object->name);
  co_await NextFrame();
  Tell("never");
}

Routine FollowNothing() {
  co_await NextFrame();
  Ref<SceneObject>()->Destroy();
}

Routine TellAfterPart(Routine part) {
  co_await part;
  Tell("after");
}

// Each of these calls comes back with an empty reference, and following it, by arrow or by star,
// throws an exception that can be caught.
TEST_F(LifeTest, WhoFollowsWhatNoSearchHasFoundThrows) {
  const std::function<void()> slips[] = {
      [this] { top->Get<Teller>()->Destroy(); },
      [this] { top->FindBelow<Teller>()->Destroy(); },
      [this] { top->FindAbove<Teller>()->Destroy(); },
      [this] { top->Find("gone")->Destroy(); },
      [this] { top->Child(0)->Destroy(); },
      [this] { SceneObject::Make("below", &*top->Find("gone")); },
      [] { World::Current().Find("gone")->Destroy(); },
      [] { World::Current().Find<Teller>()->Destroy(); },
      [] { Instantiate("Gone")->Destroy(); },
  };
  for (const auto& slip : slips) EXPECT_THROW(slip(), std::runtime_error);
}

Routine NameAll(Refs<SceneObject> objects) {
  co_await NextFrame();
  for (const SceneObject* object : objects) Tell(object->name);
}

// The loop turns each reference into a plain pointer, which throws at the destroyed second one:
// "first" is told, "last" is not.
TEST_F(LifeTest, ALoopOverReferencesEndsAtOneThatIsGone) {
  const Refs<SceneObject> objects{SceneObject::Make("first"), SceneObject::Make("gone"),
                                  SceneObject::Make("last")};
  actor->StartRoutine(NameAll(objects));
  objects[1]->Destroy();
  Frames(2);
  EXPECT_EQ(Told(), "first ");
  EXPECT_THAT(errors, ElementsAre("Exception: the reference SceneObject* is empty"));
  EXPECT_FALSE(objects[1]);
  EXPECT_EQ(std::ranges::count(objects, objects[2]), 1);  // comparing follows nothing
}

Routine NameThird(Refs<SceneObject> objects) {
  co_await NextFrame();
  // With two entries, index 2 gives the same error as a reference to a destroyed object.
  Tell(objects[2]->name);
}

TEST_F(LifeTest, AListThatIsTooShortEndsOnlyTheRoutineThatAsksBeyondIt) {
  actor->StartRoutine(NameThird({SceneObject::Make("first"), SceneObject::Make("second")}));
  actor->StartRoutine(TellAfter(NextFrame(), "other"));
  Frames(2);
  EXPECT_EQ(Told(), "other ");
  EXPECT_THAT(errors, ElementsAre("Exception: the reference SceneObject* is empty"));
}

TEST_F(LifeTest, ARoutineMayDestroyItsOwnObject) {
  actor->StartRoutine(TellAfterPart(DestroyOwn(actor)));
  Frames(3);
  EXPECT_EQ(Told(), "a ");
}

// The exception passes from the awaited part to the routine that awaits it, ends both before
// "after" and is reported once. The second pair of routines goes on untouched.
TEST_F(LifeTest, AnExceptionEndsOnlyItsRoutine) {
  actor->StartRoutine(TellAfterPart(FollowNothing()));
  actor->StartRoutine(TellAfterPart(TellAfter(NextFrame(), "part")));
  Frames(2);
  EXPECT_EQ(Told(), "part after ");
  EXPECT_THAT(errors, ElementsAre("Exception: the reference SceneObject* is empty"));
}

RoutineOf<std::string> Ask(Wait wait, const char* answer) {
  co_await wait;
  if (!answer) Ref<SceneObject>()->Destroy();
  co_return answer;
}

Routine TellAnswers(Wait first, const char* second) {
  Tell(co_await Ask(first, "one"));
  Tell(co_await Ask(NextFrame(), second));
}

// A default Wait is over at once, hence "one" before any frame. With nullptr the second Ask throws
// after its wait, which ends TellAnswers with a single error.
TEST_F(LifeTest, ARoutineReturnsItsValueOrItsExceptionToWhoeverAwaitsIt) {
  actor->StartRoutine(TellAnswers(Wait(), "two"));
  EXPECT_EQ(Told(), "one ");
  Frames(2);
  EXPECT_EQ(Told(), "two ");

  actor->StartRoutine(TellAnswers(Wait(), nullptr));
  Frames(2);
  EXPECT_EQ(Told(), "one ");
  EXPECT_THAT(errors, ElementsAre("Exception: the reference SceneObject* is empty"));
}

Routine TellWhatFails(Wait wait) {
  try {
    co_await wait;
  } catch (const std::exception&) {
    Tell("caught");
  }
}

TEST_F(LifeTest, AWaitWhoseTestFailsThrowsInTheRoutineThatWaits) {
  for (int calls : {0, 2}) {
    // With 0 the very first test throws; with 2 the counter goes 2, 1, 0 and the third test
    // throws, when the routine is already waiting.
    const auto failing = [calls]() mutable {
      if (calls-- == 0) Ref<SceneObject>()->Destroy();
      return false;
    };
    actor->StartRoutine(TellAfterPart(TellWhatFails(Until(failing))));
    Frames(3);
    EXPECT_EQ(Told(), "caught after ");
  }
  EXPECT_THAT(errors, testing::IsEmpty());
}

// At three frames in 0.1 s the shares begin with one frame's worth, not with 0, and no call
// follows the one with 1.
TEST_F(LifeTest, OverStartsAtOnceAndEndsOnExactlyOne) {
  std::vector<float> shares;
  Frames();
  actor->StartRoutine(Over(0.1f, [&](float share) { shares.push_back(share); }));
  Play(1);
  EXPECT_THAT(shares, ElementsAre(testing::FloatEq(1 / 3.f), testing::FloatEq(2 / 3.f), 1));
}

// Cancel lets a waiting routine go on but leaves the Then callback uncalled. A Complete after a
// Complete or a Cancel does nothing.
TEST_F(LifeTest, ACompletionReportsOnceAndOnlyWhenCompleted) {
  const Completion finished = Completion::Pending().Then(actor, [] { Tell("finished"); });
  const Completion replaced = Completion::Pending().Then(actor, [] { Tell("replaced"); });
  actor->StartRoutine(TellWhenOver(replaced));
  finished.Complete();
  finished.Complete();
  replaced.Cancel();
  replaced.Complete();
  Frames();
  EXPECT_EQ(Told(), "finished over ");
}

// During event(1) a removed listener or one whose owner is destroyed is no longer called, while an
// added one is called from the next raise on: it hears 2, not 1.
TEST_F(LifeTest, ListenersMayComeAndGoWhileAnEventIsRaised) {
  Event<int> event;
  SceneObject* doomed = SceneObject::Make("doomed");
  event.Add(this, [&](int) {
    event.Remove(this);
    event.Remove(top);
    doomed->Destroy();
    event.Add(actor, [](int value) { Tell(std::to_string(value)); });
  });
  event.Add(top, [](int) { Tell("removed"); });
  event.Add(doomed, [](int) { Tell("destroyed"); });
  event(1);
  event(2);
  EXPECT_EQ(Told(), "2 ");
}

// The upper bound is excluded, and the empty range from 0 to 0 gives 0. A restart with the default
// options brings back the seed, so the draws repeat.
TEST_F(LifeTest, RandomNumbersKeepTheirBoundsAndFollowTheSeed) {
  const auto draw = [] {
    std::vector<int> numbers(200);
    for (int& number : numbers) number = RandomInt(-4, 4);
    return numbers;
  };
  const std::vector<int> first = draw();
  EXPECT_THAT(std::set(first.begin(), first.end()), ElementsAre(-4, -3, -2, -1, 0, 1, 2, 3));
  EXPECT_EQ(RandomInt(0, 0), 0);
  Restart(DefaultOptions());
  EXPECT_EQ(draw(), first);
}

}  // namespace
}  // namespace engine

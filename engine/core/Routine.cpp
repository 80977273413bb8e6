/*
 * Decides when waiting routines go on, and steps them. A `co_await` leaves a pointer to its wait,
 * or to the inner routine, in the promise of the routine that awaits. `Step` finds the innermost
 * routine, asks its wait whether it is over and resumes it, until one has to wait or the run ends.
 */
#include "engine/core/Routine.h"

#include "engine/core/RoutineRun.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

// 0.1f is a little more than three frames; without this it would wait for four.
constexpr double kTimeSlack = 1e-4;

Routine OverTime(float seconds, std::function<void(float)> step, float Clock::*delta) {
  // The frame at hand counts already: at 30 frames a second, 0.1f gives shares of about 0.33 and
  // 0.67, then 1 in the third frame. A length of 0 skips the loop, and so the division.
  for (double gone = Now().*delta; gone + kTimeSlack < seconds; gone += Now().*delta) {
    step(static_cast<float>(gone / seconds));
    co_await NextFrame();
  }
  step(1);
}

}  // namespace

Wait::Wait(For what, double end, std::function<bool()> test)
    : what_(what), end_(end - kTimeSlack), test_(std::move(test)) {
  const Stage& stage = Stage::Current();
  // Other waits end in the next frame at the soonest, so a routine that waits for 0 seconds in a
  // loop can't hold up the frame.
  const bool stillThisFrame = what == For::EndOfFrame && stage.CurrentPhase() < Phase::EndOfFrame;
  firstFrame_ = stage.clock.frame + (stillThisFrame ? 0 : 1);
}

bool Wait::IsOver(bool atEndOfFrame) const {
  if (atEndOfFrame != (what_ == For::EndOfFrame)) return false;
  const Clock& now = Now();
  if (now.frame < firstFrame_) return false;
  if (what_ == For::Time) return now.time >= end_;
  if (what_ == For::RealTime) return now.realTime >= end_;
  if (what_ != For::Test) return true;
  try {
    return test_();
  } catch (const std::exception&) {
    // Kept for `await_resume`, which throws it inside the routine that waits.
    error_ = std::current_exception();
    return true;
  }
}

Wait NextFrame() { return RealSeconds(0); }

Wait EndOfFrame() { return {Wait::For::EndOfFrame, 0}; }

// The comparisons also turn a length that is no number into 0.
Wait Seconds(double seconds) { return {Wait::For::Time, Now().time + (seconds > 0 ? seconds : 0)}; }

Wait RealSeconds(double seconds) {
  return {Wait::For::RealTime, Now().realTime + (seconds > 0 ? seconds : 0)};
}

Wait Until(std::function<bool()> test) { return {Wait::For::Test, 0, std::move(test)}; }

Wait UntilOrAfter(double seconds, std::function<bool()> test) {
  return Until([end = Now().time + seconds - kTimeSlack, test = std::move(test)] {
    return test() || Now().time >= end;
  });
}

Routine Over(float seconds, std::function<void(float)> step) {
  return OverTime(seconds, std::move(step), &Clock::delta);
}

Routine OverReal(float seconds, std::function<void(float)> step) {
  return OverTime(seconds, std::move(step), &Clock::realDelta);
}

bool RoutineHandle::Running() const { return run_ && !run_->Ended(); }

void RoutineHandle::Stop() const {
  if (run_) run_->Stop();
}

Wait RoutineHandle::operator co_await() const {
  return Until([handle = *this] { return !handle.Running(); });
}

void RoutineRun::Step(bool atEndOfFrame) {
  try {
    while (!ended_ && ResumeInnermost(atEndOfFrame)) {
    }
  } catch (const std::exception& error) {
    ended_ = true;
    LogException(error);
  }
}

bool RoutineRun::ResumeInnermost(bool atEndOfFrame) {
  RoutineState* outer = nullptr;
  RoutineState* innermost = routine_->promise_;
  while (innermost->part) outer = std::exchange(innermost, innermost->part);

  // `ended_` is read after the test has run, since the test itself may stop this routine.
  if (innermost->wait && (!innermost->wait->IsOver(atEndOfFrame) || ended_)) return false;
  innermost->wait = nullptr;
  innermost->frame.resume();
  // Without a wait it has stopped to run a part. That starts suspended, so `Step` must come round
  // again at once.
  if (!innermost->frame.done()) return !innermost->wait;

  if (outer) {
    // The part is done: the outer routine is innermost again, and on resuming it takes the part's
    // result or its error.
    outer->part = nullptr;
    if (!ended_) return true;
  }
  ended_ = true;
  if (innermost->error) std::rethrow_exception(innermost->error);
  return false;
}

}  // namespace engine

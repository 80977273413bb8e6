/*
 * Gives the mascot's states their routines: `Ticking` asks the manager for animations and awaits
 * them, and `Breaking` hands over to `Finished`, which is emptied first so that it is not called
 * twice.
 */
#include "nimbra/lesson/mascot/LittleMonsterState.h"

#include "nimbra/lesson/room/RunningLesson.h"

namespace nimbra {
namespace {

constexpr int kMostReminders = 5;
constexpr double kReminderGap = 8;  // real seconds

}  // namespace

Routine LittleMonsterState::Breaking() {
  std::exchange(Finished, nullptr)();
  co_return;
}

Routine NormalState::Ticking() {
  const RoutineHandle animation = Manager.ChangeState(State);
  // Whoever asked for the state has yet to set `Finished`.
  co_await NextFrame();
  co_await animation;
}

Routine HideState::Ticking() {
  if (NeedPlayHide) co_await Manager.ChangeState(State);
}

Routine InterruptState::Ticking() {
  Manager.ClearEffect();
  RunningLesson::Current().PauseLesson(ui);
  co_await Manager.ChangeState(MonsterStateType::ENTER_INTERRUPT);

  double nextTime = Now().realTime;
  for (int count = 0;; co_await NextFrame()) {
    // The first reminder comes at once; the next is due 8 s after the last one began, not ended,
    // and idling fills the time between.
    if (count < kMostReminders && Now().realTime >= nextTime) {
      ++count;
      nextTime = Now().realTime + kReminderGap;
      co_await Manager.ChangeState(State);
    } else {
      co_await Manager.PlayIdle();
    }
  }
}

Routine InterruptState::Breaking() {
  co_await Manager.ChangeState(Target.value_or(MonsterStateType::EXIT_INTERRUPT));
  // Taken out before the lesson resumes, so one set during the resume is not called here.
  const Callback<> finished = std::exchange(Finished, nullptr);
  RunningLesson::Current().ResumeLesson();
  finished();
}

}  // namespace nimbra

#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

// What a routine waits for: `co_await Seconds(0.5f);`
class [[nodiscard]] Wait {
 public:
  enum class For { Nothing, Time, RealTime, EndOfFrame, Test };

  Wait() = default;
  Wait(For what, double end, std::function<bool()> test = {});

  bool IsOver(bool atEndOfFrame) const;

  bool await_ready() const { return what_ == For::Nothing || (what_ == For::Test && test_()); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> routine) const {
    routine.promise().wait = this;
  }
  void await_resume() const {}

 private:
  For what_ = For::Nothing;
  double end_ = 0;
  long firstFrame_ = 0;
  std::function<bool()> test_;
};

Wait NextFrame();
Wait EndOfFrame();
Wait Seconds(double seconds);            // scaled; 0 or less waits one frame
Wait RealSeconds(double seconds);        // goes on while the lesson is paused
Wait Until(std::function<bool()> test);  // tested at once, then once a frame

// A function that waits. `Component::StartRoutine` runs it; `co_await Other()` runs it as a part of
// the routine at hand.
//
// It outlives the call that made it: take parameters by value, and write it as a member or a free
// function, never as a lambda with captures.
class [[nodiscard]] Routine {
 public:
  struct promise_type {
    const Wait* wait = nullptr;
    std::coroutine_handle<promise_type> part;  // the routine that runs as a part of this one
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
  };
  using Coroutine = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, {})) {}
  ~Routine() {
    if (coroutine_) coroutine_.destroy();
  }

  bool await_ready() const { return false; }
  void await_suspend(Coroutine outer) const { outer.promise().part = coroutine_; }
  void await_resume() const {
    if (coroutine_.promise().error) std::rethrow_exception(coroutine_.promise().error);
  }

 private:
  friend class RoutineRun;
  explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}

  Coroutine coroutine_;
};

// Calls `step` once a frame, starting now, with the share of `seconds` gone by: the last is 1.
Routine Over(float seconds, std::function<void(float share)> step);
Routine OverReal(float seconds, std::function<void(float share)> step);

// Waits until `test` holds, for `seconds` of scaled time at most.
Wait UntilOrAfter(double seconds, std::function<bool()> test);

class RoutineRun;

// A started routine. An empty handle and one whose routine has ended are harmless; whoever awaits
// it goes on when the routine returns, is stopped or loses its owner.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run_(std::move(run)) {}

  bool Running() const;
  void Stop() const;
  Wait operator co_await() const;

 private:
  std::shared_ptr<RoutineRun> run_;
};

}  // namespace engine

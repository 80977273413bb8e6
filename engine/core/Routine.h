#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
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
  void await_resume() const {
    if (error_) std::rethrow_exception(error_);
  }

 private:
  For what_ = For::Nothing;
  double end_ = 0;
  long firstFrame_ = 0;
  std::function<bool()> test_;
  mutable std::exception_ptr error_;  // of the test, for the routine that waits
};

Wait NextFrame();
Wait EndOfFrame();
Wait Seconds(double seconds);            // scaled; 0 or less waits one frame
Wait RealSeconds(double seconds);        // goes on while the lesson is paused
Wait Until(std::function<bool()> test);  // tested at once, then once a frame

// What `RoutineRun` sees of a routine, whatever it returns.
struct RoutineState {
  std::coroutine_handle<> frame;
  const Wait* wait = nullptr;
  RoutineState* part = nullptr;  // the routine that runs as a part of this one
  std::exception_ptr error;

  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct RoutineResult {
  std::optional<T> value;

  void return_value(T result) { value = std::move(result); }
  T Take() { return std::move(*value); }
};

template <>
struct RoutineResult<void> {
  void return_void() {}
  void Take() {}
};

// A function that waits. `Component::StartRoutine` runs it; `co_await Other()` runs it as a part of
// the routine at hand, and gives what it returns: `RoutineOf<float> Listen()`.
//
// It outlives the call that made it: take parameters by value, or a reference to what outlives it,
// and write it as a member or a free function, never as a lambda with captures.
template <class T>
class [[nodiscard]] RoutineOf {
 public:
  struct promise_type : RoutineState, RoutineResult<T> {
    RoutineOf get_return_object() {
      frame = std::coroutine_handle<promise_type>::from_promise(*this);
      return RoutineOf(this);
    }
  };

  RoutineOf(RoutineOf&& other) noexcept : promise_(std::exchange(other.promise_, nullptr)) {}
  ~RoutineOf() {
    if (promise_) promise_->frame.destroy();
  }

  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> outer) const {
    outer.promise().part = promise_;
  }
  T await_resume() const {
    if (promise_->error) std::rethrow_exception(promise_->error);
    return promise_->Take();
  }

 private:
  friend class RoutineRun;
  explicit RoutineOf(promise_type* promise) : promise_(promise) {}

  promise_type* promise_;
};

using Routine = RoutineOf<void>;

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

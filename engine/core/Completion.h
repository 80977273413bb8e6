#pragma once

#include <functional>
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"

namespace engine {

// The end of something that takes time: a tween, an animation, a sound, a seek, a load.
// It ends exactly once. What completes reports to those who asked with `Then`; what is cancelled
// (stopped, replaced, destroyed) reports nothing. Whoever awaits it goes on either way.
// Copies share their state.
class Completion {
 public:
  Completion() = default;  // complete from the start: what a missing asset gives
  static Completion Pending();

  bool Ended() const;
  bool Completed() const;

  // Calls back at once if it is complete already.
  const Completion& Then(const Object* owner, std::function<void()> action) const;
  Wait operator co_await() const;

  // For the one who does the work; only the first of these calls counts.
  void Complete() const;
  void Cancel() const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace engine

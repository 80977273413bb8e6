/*
 * Implements an end that copies share through one state: pending until the first completion or
 * cancellation, with callbacks queued meanwhile. No state at all counts as ended and completed.
 */
#include "engine/core/Completion.h"

#include <vector>

namespace engine {

struct Completion::State {
  bool ended = false;
  bool completed = false;
  std::vector<Callback<>> actions;
};

Completion Completion::Pending() {
  Completion pending;
  pending.state_ = std::make_shared<State>();
  return pending;
}

bool Completion::Ended() const { return !state_ || state_->ended; }

bool Completion::Completed() const { return !state_ || state_->completed; }

const Completion& Completion::Then(const Object* owner, std::function<void()> action) const {
  Callback<> callback(owner, std::move(action));
  if (Completed()) {
    callback();
  } else if (!Ended()) {
    // After a cancellation neither branch applies, and the action is dropped.
    state_->actions.push_back(std::move(callback));
  }
  return *this;
}

Wait Completion::operator co_await() const {
  // The wait holds its own copy, which keeps the state alive.
  return Until([completion = *this] { return completion.Ended(); });
}

void Completion::Complete() const {
  if (Ended()) return;
  state_->ended = state_->completed = true;
  // Both flags are set by now, so an action that calls Then on this runs its callback at once
  // instead of changing a list in use.
  for (const Callback<>& action : std::exchange(state_->actions, {})) action();
}

void Completion::Cancel() const {
  if (Ended()) return;
  state_->ended = true;
  state_->actions.clear();
}

}  // namespace engine

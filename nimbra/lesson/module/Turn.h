// What a module's story waits for when the teacher or the child speaks.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/core/Log.h"
#include "nimbra/Engine.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

// One clip of the teacher. It completes at the end of the frame in which the clip runs out, also
// when there was nothing to play. One that is replaced or stopped is cancelled.
struct Turn : Completion {
  float seconds = 0;
};

// The child's spoken answer on its way: `const float score = co_await Evaluate("cat");`
template <class T>
class [[nodiscard]] Reply {
 public:
  // Whoever awaits it does not go on while it is `held`. The recorder answers, unless somebody has
  // stopped it.
  explicit Reply(std::function<bool()> held)
      : wait_(Until([value = value_, held] {
          return (value->has_value() || !RecordManager::S().MayAnswer()) && !held();
        })) {}

  Callback<const T&> Receiver(const Object* owner) const {
    return {owner, [value = value_](const T& answer) { *value = answer; }};
  }

  bool await_ready() const { return wait_.await_ready(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> routine) const {
    wait_.await_suspend(routine);
  }
  T await_resume() const {
    wait_.await_resume();
    if (!value_->has_value()) LogWarning("The recorder gave no answer; the lesson goes on without");
    return value_->value_or(T());
  }

 private:
  std::shared_ptr<std::optional<T>> value_ = std::make_shared<std::optional<T>>();
  Wait wait_;
};

}  // namespace nimbra

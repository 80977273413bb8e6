#pragma once

#include <deque>
#include <string>

#include "engine/core/Ref.h"

namespace desktop {

// Keeps the last error lines of the stage's log. The system writes much of its normal progress as
// errors, so they are worth showing only once something has gone wrong.
class RecentErrors : public engine::Object {
 public:
  RecentErrors();

  void PrintAndForget();  // to the error stream

 private:
  std::deque<std::string> lines_;
};

}  // namespace desktop

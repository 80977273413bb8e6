#pragma once

#include <deque>
#include <string>

#include "engine/core/Ref.h"

namespace desktop {

// Keeps the last errors of the stage's log, for when a course has failed: many are about content
// that the course can do without.
class RecentErrors : public engine::Object {
 public:
  RecentErrors();

  void PrintAndForget();  // to the error stream

 private:
  std::deque<std::string> lines_;
};

}  // namespace desktop

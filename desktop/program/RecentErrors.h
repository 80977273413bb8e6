#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace desktop {

// Keeps the last errors of the stage's log, for when a course has failed: many are about content
// that the course can do without. What its author must know, it keeps apart.
class RecentErrors : public engine::Object {
 public:
  RecentErrors();

  void PrintAndForget();  // to the error stream
  // The modules that found too little to play with. The child sees only that each ends at once.
  void PrintPassedOver() const;

 private:
  std::deque<std::string> lines_;
  std::vector<std::string> passedOver_;
};

}  // namespace desktop

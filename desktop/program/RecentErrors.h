#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace desktop {

// Keeps the last errors of the stage's log, and apart from them what a course's author must know.
class RecentErrors : public engine::Object {
 public:
  RecentErrors();

  void PrintAndForget();  // to the error stream
  // The modules that found too little to play with, and the games that the map has no place for.
  // The child sees only that each ends at once, or isn't there.
  void PrintPassedOver() const;

 private:
  std::deque<std::string> lines_;
  std::vector<std::string> passedOver_;
};

}  // namespace desktop

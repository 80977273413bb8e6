#pragma once

#include <optional>

#include "engine/core/Routine.h"

namespace engine {

// Steps one started routine. Stopping only marks it: its frames are freed between steps, so a
// routine may stop itself or destroy its own object.
class RoutineRun {
 public:
  explicit RoutineRun(Routine routine) : routine_(std::move(routine)) {}

  // Goes on through every wait that is over.
  void Step(bool atEndOfFrame);
  void Stop() { ended_ = true; }
  bool Ended() const { return ended_; }
  void FreeFrames() { routine_.reset(); }

 private:
  bool ResumeInnermost(bool atEndOfFrame);

  std::optional<Routine> routine_;
  bool ended_ = false;
};

}  // namespace engine

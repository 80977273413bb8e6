/*
 * Listens to the stage's log and sorts its lines into two lists: a short queue of the latest
 * errors, which printing empties, and the notices for a course's author, which stay. The current
 * stage must exist before this is constructed.
 */
#include "desktop/program/RecentErrors.h"

#include <cstdio>

#include "engine/core/Progress.h"
#include "engine/core/Stage.h"

namespace desktop {

using namespace engine;

RecentErrors::RecentErrors() {
  Stage::Current().logged.Add(this, [this](Severity severity, std::string_view line) {
    constexpr size_t kLinesKept = 5;
    // A sixth error pushes out the oldest. The notices below are kept whatever their severity, so
    // one line may land in both lists.
    if (severity == Severity::Error && !IsProgress()) lines_.emplace_back(line);
    if (lines_.size() > kLinesKept) lines_.pop_front();
    if (line.find(" is passed over: ") != line.npos || line.starts_with("UnKnow Game"))
      passedOver_.emplace_back(line);
  });
}

void RecentErrors::PrintAndForget() {
  for (const std::string& line : lines_) std::fprintf(stderr, "log: %s\n", line.c_str());
  lines_.clear();
}

void RecentErrors::PrintPassedOver() const {
  for (const std::string& line : passedOver_) std::fprintf(stderr, "%s\n", line.c_str());
}

}  // namespace desktop

#include "desktop/program/RecentErrors.h"

#include <cstdio>

#include "engine/core/Progress.h"
#include "engine/core/Stage.h"

namespace desktop {

using namespace engine;

RecentErrors::RecentErrors() {
  Stage::Current().logged.Add(this, [this](Severity severity, std::string_view line) {
    constexpr size_t kLinesKept = 5;
    if (severity == Severity::Error && !IsProgress()) lines_.emplace_back(line);
    if (lines_.size() > kLinesKept) lines_.pop_front();
  });
}

void RecentErrors::PrintAndForget() {
  for (const std::string& line : lines_) std::fprintf(stderr, "log: %s\n", line.c_str());
  lines_.clear();
}

}  // namespace desktop

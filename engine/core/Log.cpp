#include "engine/core/Log.h"

#include <cstdio>
#include <string>

#include "engine/core/Stage.h"

namespace engine {

void Log(Severity severity, std::string_view line) {
  Stage* stage = Stage::CurrentOrNull();
  const auto printFrom = stage ? stage->Options().printFrom : Severity::Warning;
  if (printFrom && severity >= *printFrom) {
    constexpr const char* kLabels[] = {"info", "warning", "error"};
    std::fprintf(stderr, "%s: %.*s\n", kLabels[static_cast<int>(severity)],
                 static_cast<int>(line.size()), line.data());
  }

  static bool telling = false;  // a listener that logs must not hear itself
  if (!stage || std::exchange(telling, true)) return;
  stage->logged(severity, line);
  telling = false;
}

void LogException(const std::exception& error) {
  LogError(std::string("Exception: ") + error.what());
}

}  // namespace engine

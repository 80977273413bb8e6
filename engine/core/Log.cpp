#include "engine/core/Log.h"

#include <cstdio>
#include <string>

#include "engine/core/Failures.h"
#include "engine/core/Progress.h"
#include "engine/core/Secrets.h"
#include "engine/core/Stage.h"

namespace engine {
namespace {

bool progress = false;

struct Failures {
  int count = 0;
};

}  // namespace

void LogProgress(Severity severity, std::string_view line) {
  progress = true;
  Log(severity, line);
  progress = false;
}

bool IsProgress() { return progress; }

void Log(Severity severity, std::string_view text) {
  Stage* stage = Stage::CurrentOrNull();
  const auto printFrom = stage ? stage->Options().printFrom : Severity::Warning;
  const Severity gravity = progress ? Severity::Info : severity;
  const bool prints = printFrom && gravity >= *printFrom;
  if (!prints && !(stage && stage->logged.HasListeners())) return;

  const std::string line = MaskSecrets(text);
  if (prints) {
    constexpr const char* kLabels[] = {"info", "warning", "error"};
    std::fprintf(stderr, "%s: %.*s\n", kLabels[static_cast<int>(gravity)],
                 static_cast<int>(line.size()), line.data());
  }

  static bool telling = false;  // a listener that logs must not hear itself
  if (!stage || std::exchange(telling, true)) return;
  stage->logged(severity, line);
  telling = false;
}

int FailureCount() { return Service<Failures>().count; }

void LogException(const std::exception& error) {
  if (Stage::CurrentOrNull()) ++Service<Failures>().count;
  LogError(std::string("Exception: ") + error.what());
}

}  // namespace engine

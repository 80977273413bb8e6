#pragma once

#include <string_view>

#include "engine/core/Log.h"

namespace engine {

// For steps that go well, but that those who read the log know as errors or warnings.
void LogProgress(Severity severity, std::string_view line);

// For the listeners of `Stage::logged`: the line that they hear is such a step.
bool IsProgress();

}  // namespace engine

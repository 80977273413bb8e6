#pragma once

#include "engine/core/Progress.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

// `Print` for a step that goes well, at the severity by which those who read the log know it.
template <class... Args>
void PrintProgress(Severity severity, std::string_view pattern, const Args&... args) {
  engine::LogProgress(severity, ToLogFormat(pattern, args...).ToString());
}

}  // namespace nimbra

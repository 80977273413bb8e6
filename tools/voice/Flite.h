#pragma once

#include "tools/voice/Speech.h"

namespace tools {

// A computer's voice, for lines that nobody has recorded.
Speech SayWithFlite(const std::string& text, const Speaker& speaker);

}  // namespace tools

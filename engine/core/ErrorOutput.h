#pragma once

#include <functional>
#include <string>

namespace engine {

// What libraries print about that work, at most its first 4000 bytes. It takes the error stream
// away for a moment, so it is for a program's own start, before that has other threads.
std::string ErrorOutputOf(const std::function<void()>& work);

}  // namespace engine

// Whether a module finds enough in its course.
#pragma once

#include "tools/course/Author.h"
#include "tools/course/Guide.h"

namespace course {

// "Game needs 4 words, and finds 3"; nothing if it has enough.
std::string Lack(const Author& author, const std::vector<Need>& needs, const Outline& entry,
                 const Json& module);

}  // namespace course

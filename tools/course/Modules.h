// The steps of a lesson.
#pragma once

#include <set>
#include <string>

#include "tools/course/Author.h"

namespace course {

// With those keys that the module reads and must not lack.
Json Module(Author& author, const Outline& entry, const std::set<std::string>& keys);
// The keys below `parent`, as a module reads them.
Json Members(Author& author, const Outline& parent);

}  // namespace course

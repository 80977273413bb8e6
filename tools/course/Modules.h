// The steps of a lesson.
#pragma once

#include "tools/course/Author.h"

namespace course {

Json Module(Author& author, const Outline& entry);
// The keys below `parent`, as a module reads them.
Json Members(Author& author, const Outline& parent);

}  // namespace course

#pragma once

#include "tools/course/Author.h"

namespace course {

// The whole document of the author's course.
Json Lesson(Author& author);

}  // namespace course

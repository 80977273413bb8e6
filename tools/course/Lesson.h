#pragma once

#include "tools/course/Author.h"

namespace course {

class Guide;

// The whole document of the author's course.
Json Lesson(Author& author, const Guide& guide);

}  // namespace course

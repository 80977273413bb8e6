// The pages of a book.
#pragma once

#include "tools/course/Author.h"

namespace course {

void AddPages(Author& author, Json& lesson, Json& config);

}  // namespace course

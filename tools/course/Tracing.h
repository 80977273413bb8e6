// What a child traces with a finger.
#pragma once

#include "tools/course/Author.h"

namespace course {

// The keys of a word's record for "trace: A COLOUR", which names a "letter:" with a row for each
// stroke.
Json TracingMembers(Author& author, const Outline& trace);

}  // namespace course

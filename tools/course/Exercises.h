#pragma once

#include "tools/course/Author.h"

namespace course {

// "ask: TEXT | DRAWING" with its options, the lines "right:" and "wrong:" of the same form. She
// reads the question; a drawing may be left out.
Json Exercise(Author& author, const Outline& entry);

}  // namespace course

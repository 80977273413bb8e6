#pragma once

#include "tools/course/Author.h"

namespace course {

// "ask: TEXT | EMOJI" with its options, the lines "right:" and "wrong:" of the same form. She reads
// the question; an emoji may be left out.
Json Exercise(Author& author, const Outline& entry);

}  // namespace course

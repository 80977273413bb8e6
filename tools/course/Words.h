// A word's record: its readings, sounds, pictures and animations.
#pragma once

#include "tools/course/Author.h"

namespace course {

// The course's "words", and the "phonemes" in them.
void AddWords(Author& author, Json& config);
// What a user record holds of the words below "review:".
Json ReviewData(Author& author, const Outline& table, Json& config);

}  // namespace course

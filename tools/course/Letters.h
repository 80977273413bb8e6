// What the games about letters and sounds read of a word.
#pragma once

#include "tools/course/Author.h"

namespace course {

// How she says a letter's name.
std::string LetterName(char letter);
// What she reads for a word: itself, the letter's name for "b", "B" and "Bb", or the sounds of a
// card such as 'sh'.
std::string Spoken(const Word& word);

// From "parts: sun [flow] er": the root stands in brackets. `groups` are the word's letters with
// their sounds; each part is read by the sounds of its own.
Json EtymonConfig(Author& author, const Outline& parts, const Json& groups);
// From "begins: ant, apple": the words that begin with this letter.
Json LetterWords(Author& author, const Word& letter, const Outline& words);

}  // namespace course

#pragma once

#include <string>

namespace nimbra {

// With one character changed to another of a to `last`, and never ruder; a capital alone is no
// mistake. A text of nothing but gaps stays as it is.
std::string Misspell(const std::string& word, char last);

// Whether there is something rude in a spelling that isn't in the lesson's own word.
bool IsRuder(const std::string& spelling, const std::string& word);

}  // namespace nimbra

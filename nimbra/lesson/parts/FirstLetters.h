#pragma once

#include <string>
#include <string_view>

namespace nimbra {

// What may be offered beside a word's first letter: the small letters but for itself and those that
// a child could hear in its place, as the k in "cat" and the n in "knee".
std::string OtherFirstLetters(std::string_view word);

}  // namespace nimbra

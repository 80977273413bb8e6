#pragma once

#include <string>
#include <string_view>

namespace nimbra {

// What may be offered beside a word's first letter: all others but those that a child could hear in
// its place, as the k in "cat", the n in "knee" and the i in "eleven", and those that would make
// it rude. Beside a capital they are capitals, too, or it would stand out.
std::string OtherFirstLetters(std::string_view word);

}  // namespace nimbra

#pragma once

#include <string>

namespace nimbra {

// The sound of a word that the child is to practise.
struct RepeatPhoneme {
  std::string Phoneme;  // in capitals; empty when there is none
  int Index = 0;        // which of its occurrences in the word, from 0

  bool operator==(const RepeatPhoneme&) const = default;
};

}  // namespace nimbra

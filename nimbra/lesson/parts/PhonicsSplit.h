#pragma once

#include <array>
#include <string>

#include "nimbra/schema/Messages.h"

namespace nimbra {

// A word as its root and up to two side parts, from its "etymon_config".
struct PhonicsSplit {
  enum Place { Left, Root, Right };

  struct Part {
    std::string letters;  // empty: the word has no such part
    std::string animoji;  // the id of the utterance that reads it
  };

  static PhonicsSplit Of(const Lecture::Word& word);

  bool Has(int place) const { return !parts[place].letters.empty(); }
  int Count() const { return Has(Left) + Has(Root) + Has(Right); }

  std::array<Part, 3> parts;  // by place
};

}  // namespace nimbra

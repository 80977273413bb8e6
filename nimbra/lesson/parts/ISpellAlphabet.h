#pragma once

#include <string>
#include <string_view>

#include "nimbra/Engine.h"

namespace nimbra {

// A word's label that can light up the letters that are being spoken.
class ISpellAlphabet : public Component {
 public:
  // Counts characters, not bytes. A length below 1 is one letter.
  virtual void SetWordColor(int index, int length) = 0;
  virtual void ResetWordColor() = 0;

 protected:
  static std::string WithLitLetters(std::string_view word, int index, int length);  // as rich text
};

}  // namespace nimbra

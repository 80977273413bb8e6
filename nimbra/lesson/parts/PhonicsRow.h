#pragma once

#include "nimbra/Engine.h"
#include "nimbra/lesson/parts/PhonicsSplit.h"

namespace nimbra {

class PhonicsText;

// Lays the labels of a word's parts side by side, around the middle of its own object.
class PhonicsRow final : public Component {
 public:
  void Describe(Fields& fields) override;

  float Gap = 40;  // between two labels

  // Only the labels of the parts that the word has are shown, at scale 1 and at the root's height.
  // The row shrinks if it would take more than four fifths of `room`.
  void Show(const PhonicsSplit& split, float room);
  PhonicsText& Label(int place) const;

 private:
  Ref<PhonicsText> _leftText, _middleText, _rightText;
};

}  // namespace nimbra

#pragma once

#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/InTurn.h"
#include "engine/draw/Image.h"
#include "nimbra/Engine.h"

namespace nimbra {

// On a part of a book's binding: what it looks like in each of the colours that books come in.
class BindingDye final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Colors", Colors); }

  void Apply(int binding) { object->Get<Image>()->color = InTurn(Colors, binding); }

 private:
  std::vector<Color> Colors;
};

}  // namespace nimbra

#pragma once

#include "engine/core/Fields.h"
#include "engine/ui/Text.h"
#include "nimbra/props/DropTarget.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {

// Where a letter belongs. It shows that letter faintly, and can blink to call for it.
class LetterPlace final : public DropTarget {
 public:
  void Describe(Fields& fields) override {
    DropTarget::Describe(fields);
    fields("text", text)("BlinkImage", BlinkImage);
  }

  Ref<Text> text;
  Ref<Pulse> BlinkImage;
};

}  // namespace nimbra

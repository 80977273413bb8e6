#pragma once

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Text.h"
#include "nimbra/Engine.h"

namespace nimbra {

// The parts of the screen "UI/FlashCard", for whoever fills it.
class FlashCard : public Component {
 public:
  void Describe(Fields& fields) override { fields("CardPic", CardPic)("Word", Word); }

  Ref<RawImage> CardPic;
  Ref<Text> Word;
};

}  // namespace nimbra

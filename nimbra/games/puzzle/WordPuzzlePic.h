#pragma once

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"

namespace nimbra {

// A word's picture with its shadow and its hint, for a screen that wants them together.
class WordPuzzlePic final : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override {
    fields("WordPic", WordPic)("ShadowPic", ShadowPic)("HintPic", HintPic);
  }

  engine::Ref<engine::RawImage> WordPic, ShadowPic, HintPic;
};

}  // namespace nimbra

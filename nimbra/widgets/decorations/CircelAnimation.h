#pragma once

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Keeps the round hole in an image at a radius.
class CircelAnimation : public Component {
 public:
  void Describe(Fields& fields) override { fields("Image", Optional(Image))("raduis", raduis); }

  Ref<engine::Image> Image;
  float raduis = 0;

 private:
  void OnUpdate() override {
    if (Image) Image->material.holeRadius = raduis;
  }
};

}  // namespace nimbra

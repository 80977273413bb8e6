#pragma once

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Lets the picture of its object's image run through it, up or down.
class UVAnim : public Component {
 public:
  void Describe(Fields& fields) override { fields("offset", offset); }

  Vec2 offset{0};  // pictures a second; only y counts

 private:
  void OnCreate() override { image = object->Get<Image>(); }
  void OnUpdate() override {
    offsety += Now().delta * offset.y;
    if (image) image->material.uvOffset.y = offsety;
  }

  Ref<Image> image;
  float offsety = 0;
};

}  // namespace nimbra

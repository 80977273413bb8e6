// Components that a screen may name, and that do nothing.
#pragma once

#include <vector>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

class CustomEmptyPostProcessing : public Component {};

class ExampleCam : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("mouseOrbit", mouseOrbit)("ImageEffectsList", ImageEffectsList);
  }

  Ref<Component> mouseOrbit;
  Refs<Component> ImageEffectsList;
};

}  // namespace nimbra

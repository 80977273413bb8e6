#pragma once

#include <vector>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Scales things with the width of its object, so that they span the same share of every screen.
class ScaleToWidth final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Parts", Parts)("DrawnFor", DrawnFor); }

  Refs<SceneObject> Parts;
  float DrawnFor = 1440;  // the width at which their scale is 1

 private:
  void OnLayout() override {
    for (const auto& part : Parts)
      if (part) part->SetLocalScale(object->Size().x / DrawnFor);
  }
};

}  // namespace nimbra

#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Scales things with the width of its object, so that they span the same share of every screen, but
// for the widest, where they would outgrow its height.
class ScaleToWidth final : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("Parts", Parts)("DrawnFor", DrawnFor)("Most", Most);
  }

  Refs<SceneObject> Parts;
  float DrawnFor = 1440;  // the width at which their scale is 1
  float Most = 10;        // no larger than that

 private:
  void OnLayout() override {
    for (const auto& part : Parts)
      if (part) part->SetLocalScale(std::min(object->Size().x / DrawnFor, Most));
  }
};

}  // namespace nimbra

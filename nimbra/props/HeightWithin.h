#pragma once

#include <algorithm>
#include <limits>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Keeps its object as high as the one around it, but within limits, where its pivot has its place.
// So what lies on a drawing stays there on a screen that is held upright, and is no higher than on
// a pad:
//
//   <Object name="Hull" anchor="fill" pivot="bottom"><HeightWithin Most="1440"/> ...
class HeightWithin final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Least", Least)("Most", Most); }

  float Least = 0, Most = std::numeric_limits<float>::max();

 private:
  void OnLayout() override {
    const float around = object->Parent()->Size().y;
    object->SetSizeDelta({object->SizeDelta().x, std::clamp(around, Least, Most) - around});
  }
};

}  // namespace nimbra

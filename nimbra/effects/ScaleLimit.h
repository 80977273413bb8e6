#pragma once

#include <algorithm>

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// An effect is played at any scale. This keeps a part of it from growing beyond `Most`, so that it
// stays with what it is for.
class ScaleLimit final : public Component {
 public:
  void Describe(Fields& fields) override { fields("Most", Most); }

  float Most = 1;

 private:
  void OnEnable() override {
    const float scale = object->Parent()->LocalScale().x;
    object->SetLocalScale(scale > Most ? Most / scale : 1);
  }
};

}  // namespace nimbra

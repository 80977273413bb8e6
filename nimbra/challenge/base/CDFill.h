#pragma once

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A bar that shrinks from both ends as time runs out.
class CDFill final : public Component {
 public:
  void Describe(Fields& fields) override { fields("fill", Optional(fill))("Value", Value); }

  Ref<SceneObject> fill;
  float Value = 0;  // 0 is all the time left, 1 is none

 private:
  void OnUpdate() override {
    if (!fill) return;
    target = Clamp01(Lerp(target, Value, 10 * Now().delta));
    fill->SetAnchors({target / 2, fill->AnchorMin().y}, {1 - target / 2, fill->AnchorMax().y});
  }

  float target = 0;  // as it is shown
};

}  // namespace nimbra

#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

class BrushStrokes;

// Points from the painter's hand to where a picture is being painted. Its object reaches from one
// to the other and grows upwards.
class LongBrush final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> Hand;
  Ref<BrushStrokes> Strokes;

 private:
  void OnLateUpdate() override;
};

}  // namespace nimbra

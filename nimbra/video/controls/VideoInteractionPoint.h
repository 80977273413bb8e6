#pragma once

#include "engine/core/Fields.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Marks the place of a question on the time line.
class VideoInteractionPoint : public Component {
 public:
  void Describe(Fields& fields) override { fields("DonePoint", DonePoint); }

  void FinishInteraction() {
    if (DonePoint) DonePoint->SetActive(true);
  }

  Ref<SceneObject> DonePoint;
};

}  // namespace nimbra

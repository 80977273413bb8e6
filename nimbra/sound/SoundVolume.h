#pragma once

#include <array>

#include "nimbra/Engine.h"

namespace nimbra {

// Three bars that swing the higher, the louder the child speaks.
class SoundVolume final : public Component {
 public:
  void Describe(Fields& fields) override;

  RefArray<SceneObject, 3> dots;
  float Value = 0;  // the voice level that the host reports

 private:
  void OnUpdate() override;
};

}  // namespace nimbra

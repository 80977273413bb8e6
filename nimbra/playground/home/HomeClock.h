#pragma once

#include "nimbra/Engine.h"

namespace nimbra {

// A wall clock that shows the device's time. It faces +z, and each hand lies along its own z axis.
class HomeClock final : public Component {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnable() override { StartRoutine(Tick()); }
  Routine Tick();

  Ref<SceneObject> HourTransform, MinuteTransform;
};

}  // namespace nimbra

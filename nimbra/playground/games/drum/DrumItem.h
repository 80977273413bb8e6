#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// A drum sounds when it is hit, not when the finger leaves it.
class DrumItem final : public Component, public PressHandler {
 public:
  Callback<> DownAction;

 private:
  void OnPointerDown(PointerEvent&) override { DownAction(); }
};

}  // namespace nimbra

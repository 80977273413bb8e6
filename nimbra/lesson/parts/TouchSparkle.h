#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Sparkles wherever the child presses its rectangle and nothing else answers. A game's screen puts
// it on the content, or the story adds it: `object->Add<TouchSparkle>();`
class TouchSparkle final : public Component, public PressHandler {
 private:
  void OnCreate() override;
  void OnPointerDown(PointerEvent& event) override;
};

}  // namespace nimbra

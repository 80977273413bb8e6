#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Control.h"

namespace engine {

// Each click switches it on or off.
class Toggle : public Control {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> mark;       // shown while it is on
  Event<bool> onValueChanged;  // by a click or by code

  bool IsOn() const { return on_; }
  void SetOn(bool on);

 private:
  void OnCreate() override { ShowMark(); }
  void OnPointerClick(PointerEvent&) override;
  void ShowMark();

  bool on_ = false;
};

}  // namespace engine

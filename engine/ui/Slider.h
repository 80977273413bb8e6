#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Control.h"

namespace engine {

// A value from 0 at the left edge of its rectangle to 1 at the right. Handlers that come after it
// on its object already read the new value when they hear of the press or the drag.
class Slider : public Control, public DragHandler {
 public:
  Slider();
  void Describe(Fields& fields) override;

  Ref<SceneObject> fill;        // a filled image is filled up to the value; else it is stretched
  Ref<SceneObject> handle;      // is anchored at the value
  Event<float> onValueChanged;  // by the pointer or by code

  float Value() const { return value_; }
  void SetValue(float value);  // what is no number counts as 0

 private:
  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override { Follow(event); }
  void OnLayout() override { ShowValue(); }
  void Follow(const PointerEvent& event);
  void ShowValue();

  float value_ = 0;
};

}  // namespace engine

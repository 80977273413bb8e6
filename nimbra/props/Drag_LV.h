#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// An item that stays wholly within an area, wherever that moves. A lost focus drops it where it is.
class Drag_LV : public TouchItem {
 public:
  Drag_LV() { DropsWhenCutOff = true; }

  Ref<SceneObject> LesonTran;  // the area
  bool ControlPos = false;     // false: it goes anywhere
  float theScale = 1;          // at which it is shown, in the area's units

  void SetRang();  // measures the item; the area only the first time, and with the screen
  void KeepWithin(SceneObject* area, float scale = 1);  // all of the above

 protected:
  std::optional<Rect> Bounds() const override;

 private:
  std::optional<Rect> area_;
  Vec2 inset_{0};
};

}  // namespace nimbra

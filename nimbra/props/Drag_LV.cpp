/*
 * Keeps an item's limits in its area's own coordinates and turns them into world points at each
 * query, so that they follow the area.
 */
#include "nimbra/props/Drag_LV.h"

#include "nimbra/framework/FitToScreen.h"

namespace nimbra {

void Drag_LV::SetRang() {
  if (!ControlPos) return;
  if (!area_) FitToScreen(this, [this] { area_ = LesonTran->LocalRect(); });
  // 100 wide at a scale of 2 keeps 100 from the sides.
  inset_ = Moving().Size() * theScale / 2.0f;
}

void Drag_LV::KeepWithin(SceneObject* area, float scale) {
  LesonTran = area;
  ControlPos = true;
  theScale = scale;
  SetRang();
}

std::optional<Rect> Drag_LV::Bounds() const {
  if (!ControlPos || !area_ || !LesonTran) return {};
  return Rect{LesonTran->ToWorld(Vec3(area_->min + inset_, 0)),
              LesonTran->ToWorld(Vec3(area_->max - inset_, 0))};
}

}  // namespace nimbra

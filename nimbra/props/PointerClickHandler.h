#pragma once

#include "nimbra/props/TouchItem.h"

namespace nimbra {

// An item that follows the finger anywhere.
class PointerClickHandler : public TouchItem {
 public:
  bool& CanMove = CanDrag;
  Callback<> PointDownAc;
  Callback<> PointUpAc;  // also when the press is cut off; the item is back in its place by then

 protected:
  void OnPressed(PointerEvent&) override { PointDownAc(); }
  void OnReleased() override { PointUpAc(); }
  void OnCutOff() override { PointUpAc(); }
};

}  // namespace nimbra

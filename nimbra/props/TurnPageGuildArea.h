#pragma once

#include <array>

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// An area that takes a tap or a swipe; it needs a graphic that takes presses.
class TurnPageGuildArea final : public Component, public PressHandler, public DragHandler {
 public:
  Callback<> OnPointerUpAction;
  Callback<> OnPointerDownAction;
  Callback<PointerEvent&> OnDragAction;
  // With the swipe's speed in pixels a step: negative to the left, 0 if the drag was cut off.
  Callback<PointerEvent&, float> OnDragEndAction;
  Callback<> OnTouchAction;  // at the press, and at the end of a drag
  Callback<> OnClickAction;  // not after a drag

  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override { OnPointerUpAction(); }
  void OnPointerClick(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  int count = 0;                // of the drag's steps
  std::array<float, 15> sum{};  // the last of them
  int64_t stepFrame_ = -1;      // of the last one
};

}  // namespace nimbra

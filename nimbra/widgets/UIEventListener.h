#pragma once

#include "engine/ui/Pointer.h"
#include "nimbra/Engine.h"

namespace nimbra {

// Passes the clicks on its object, and the pointer's coming and going, on to listeners.
class UIEventListener : public Component, public PressHandler, public HoverHandler {
 public:
  using UIEventProxy = Event<PointerEvent&>;

  UIEventProxy OnClick, OnMouseEnter, OnMouseExit;

 private:
  void OnPointerClick(PointerEvent& event) override { OnClick(event); }
  void OnPointerEnter(PointerEvent& event) override { OnMouseEnter(event); }
  void OnPointerExit(PointerEvent& event) override { OnMouseExit(event); }
};

}  // namespace nimbra

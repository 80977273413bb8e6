#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"

namespace engine {

// Tells listeners what the pointer does on its object. Presses and drags that nobody listens for
// pass on to the objects above.
class PointerTrigger : public Component,
                       public PressHandler,
                       public DragHandler,
                       public HoverHandler {
 public:
  Event<PointerEvent&> onDown, onUp, onClick;
  Event<PointerEvent&> onBeginDrag, onDrag, onEndDrag;
  Event<PointerEvent&> onEnter, onExit;

  void Describe(Fields& fields) override;

 private:
  bool TakesPresses() const override;
  bool TakesDrags() const override;
  void OnPointerDown(PointerEvent& event) override { onDown(event); }
  void OnPointerUp(PointerEvent& event) override { onUp(event); }
  void OnPointerClick(PointerEvent& event) override { onClick(event); }
  void OnBeginDrag(PointerEvent& event) override { onBeginDrag(event); }
  void OnDrag(PointerEvent& event) override { onDrag(event); }
  void OnEndDrag(PointerEvent& event) override { onEndDrag(event); }
  void OnPointerEnter(PointerEvent& event) override { onEnter(event); }
  void OnPointerExit(PointerEvent& event) override { onExit(event); }
};

}  // namespace engine

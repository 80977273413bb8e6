/*
 * Takes presses or drags only while one of the three events of that kind has a listener. Otherwise
 * the search for a taker goes on to the parent.
 */
#include "engine/ui/PointerTrigger.h"

#include "engine/core/Fields.h"

namespace engine {

void PointerTrigger::Describe(Fields& fields) {
  fields("onDown", onDown)("onUp", onUp)("onClick", onClick);
  fields("onBeginDrag", onBeginDrag)("onDrag", onDrag)("onEndDrag", onEndDrag);
  fields("onEnter", onEnter)("onExit", onExit);
}

bool PointerTrigger::TakesPresses() const {
  return onDown.HasListeners() || onUp.HasListeners() || onClick.HasListeners();
}

bool PointerTrigger::TakesDrags() const {
  return onBeginDrag.HasListeners() || onDrag.HasListeners() || onEndDrag.HasListeners();
}

}  // namespace engine

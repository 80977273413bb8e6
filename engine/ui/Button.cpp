/*
 * Raises an event on a click, unless the control is locked at that moment.
 */
#include "engine/ui/Button.h"

#include "engine/core/Fields.h"

namespace engine {

void Button::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("onClick", onClick);
}

void Button::OnPointerClick(PointerEvent&) {
  if (IsInteractable()) onClick();
}

}  // namespace engine

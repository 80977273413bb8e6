/*
 * Keeps a flag that a click flips, and switches the mark's object with it. Listeners hear last,
 * when flag and mark already agree.
 */
#include "engine/ui/Toggle.h"

#include "engine/core/Fields.h"

namespace engine {

void Toggle::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("on", on_)("mark", Optional(mark))("onValueChanged", onValueChanged);
}

void Toggle::SetOn(bool on) {
  if (std::exchange(on_, on) == on) return;
  ShowMark();
  onValueChanged(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (IsInteractable()) SetOn(!on_);
}

void Toggle::ShowMark() {
  if (mark) mark->SetActive(on_);
}

}  // namespace engine

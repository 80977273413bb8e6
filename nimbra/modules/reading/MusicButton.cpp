/*
 * Keeps whether the music is on; a tap flips that, swaps the two marks and tells the module
 * through onSwitch, which does the rest.
 */
#include "nimbra/modules/reading/MusicButton.h"

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/ui/Button.h"
#include "nimbra/widgets/UIMouseClick.h"

namespace nimbra {

void MusicButton::Describe(Fields& fields) { fields("OnMark", OnMark)("OffMark", OffMark); }

void MusicButton::OnCreate() {
  OnMouseClick(this, {this, [this] { Switch(); }});
}

void MusicButton::Switch() {
  object->Get<Button>()->interactable = on_ = !on_;  // only its look: it takes taps all the same
  OnMark->SetActive(on_);
  OffMark->SetActive(!on_);
  onSwitch(on_);

  const Ref<Graphic> face = object->Get<Graphic>();
  // Full strength for a second after a tap, then half.
  face->SetAlpha(1);
  DelayReal(1, [face] { face->SetAlpha(0.5f); });
}

}  // namespace nimbra

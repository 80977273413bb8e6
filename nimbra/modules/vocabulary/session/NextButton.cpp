/*
 * Turns a tap or a run-out wait into one flag, which the owner polls and which stays set until it
 * is forgotten or the button is offered again.
 */
#include "nimbra/modules/vocabulary/session/NextButton.h"

#include "engine/ui/Button.h"

namespace nimbra {
namespace {

constexpr float kShortWait = 3;
constexpr float kLongWait = 20;

}  // namespace

void NextButton::OnCreate() {
  object->Get<Button>()->onClick.Add(this, [this] { pressed_ = true; });
}

void NextButton::Offer() {
  seconds_ = 0;
  patient_ = pressed_ = false;
  object->SetActive(true);
  Lock(false);
}

void NextButton::Tick() {
  if (!object->IsActive()) return;
  seconds_ += Now().delta;
  // Time also counts while the button is locked, so an overdue one presses itself in the first
  // tick after unlocking.
  if (seconds_ > (patient_ ? kLongWait : kShortWait) && object->Get<Button>()->interactable)
    pressed_ = true;
}

void NextButton::Lock(bool locked) { object->Get<Button>()->interactable = !locked; }

}  // namespace nimbra

/*
 * Puts a car's word on its plate, at once or with a spring, and clears the plate, the glow and the
 * effect again.
 */
#include "nimbra/props/railway/TrainCar.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {
namespace {

constexpr float kPopsFrom = 0.7f;  // so that it doesn't swing over the cars beside it

}  // namespace

void TrainCar::Describe(Fields& fields) {
  DropTarget::Describe(fields);
  fields("Slot", Slot)("Glow", Glow)("Plate", Plate)("WordText", WordText)("Effect", Effect);
}

void TrainCar::Empty() {
  Glow->Stop();
  Effect->SetActive(false);
  // A pop-up lasts half a second; still running, it would scale the plate up again after it was
  // set to 0.
  Tween::KillAll(Plate);
  Plate->SetLocalScale(0);
}

void TrainCar::Write(const std::string& word) {
  WordText->SetText(word);
  Plate->SetLocalScale(1);
}

void TrainCar::PopUp(const std::string& word) {
  WordText->SetText(word);
  Plate->SetLocalScale(kPopsFrom);
  Tween::Scale(Plate, 1.0f, 0.5f).With(Ease::OutElastic);
}

}  // namespace nimbra

/*
 * Turns a card by keeping one angle and deriving the rest from it in Show: the object's rotation
 * and which side is active. SetAngle, Lay and Turn all pass through Show, so the sides cannot
 * disagree with the angle.
 */
#include "nimbra/props/TurningCard.h"

#include "engine/core/Fields.h"

namespace nimbra {

void TurningCard::Describe(Fields& fields) {
  fields("Face", Optional(Face))("Back", Optional(Back))("RealTime", RealTime)("Angle", angle_);
}

// An angle of 200 becomes -160 and shows the face; 300 becomes -60 and shows the back.
bool TurningCard::ShowsFace() const { return std::abs(std::remainder(angle_, 360.0f)) >= 90; }

void TurningCard::SetAngle(float degrees) {
  turning_.Stop();
  Show(degrees);
}

RoutineHandle TurningCard::Turn(bool faceUp, float seconds) {
  // Lay also stops a turn under way; a card that is not shown starts none.
  Lay(faceUp);  // where a hidden card stays
  const auto step = [this, faceUp](float share) { Show(180 * (faceUp ? share : 1 - share)); };
  if (object->IsShown()) turning_ = StartRoutine((RealTime ? OverReal : Over)(seconds, step));
  return turning_;
}

void TurningCard::Show(float degrees) {
  angle_ = degrees;
  // At 120 degrees the object stands at -60, and at 180 it stands at 0, so the face is not
  // mirrored.
  object->SetLocalEuler({0, std::remainder(degrees, 180.0f), object->LocalEuler().z});
  if (Face) Face->SetActive(ShowsFace());
  if (Back) Back->SetActive(!ShowsFace());
}

}  // namespace nimbra

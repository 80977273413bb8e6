/*
 * Shows a wrong answer and, a little later, lets the right one pop up beside it; Hide switches the
 * whole object off again.
 */
#include "nimbra/lesson/parts/Correction.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/parts/WordAnim.h"

namespace nimbra {
namespace {

constexpr float kCrossSeconds = 0.45f;
constexpr float kPopSeconds = 0.3f;

}  // namespace

void Correction::Describe(Fields& fields) { fields("Wrong", Wrong)("Right", Right); }

void Correction::Show(const std::string& wrong) {
  object->SetActive(true);
  Wrong->SetAlpha(1);
  Wrong->SetText1(wrong);
  // The right one waits for kCrossSeconds and is fully there after 0.45 + 0.3 = 0.75 seconds.
  Tween::Scale(Right, 0, kPopSeconds).From().After(kCrossSeconds).With(Ease::OutBack);
}

void Correction::Hide() { object->SetActive(false); }

}  // namespace nimbra

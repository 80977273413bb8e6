/*
 * Closes a question in three awaited steps: what asked shrinks, the answer takes its place, and
 * the whole panel fades.
 */
#include "nimbra/lesson/dialogs/ReadAgainPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"

namespace nimbra {

void ReadAgainPanel::Describe(Fields& fields) {
  YesNoPanel::Describe(fields);
  fields("PanelCG", PanelCG);
}

void ReadAgainPanel::DropHint() {
  // A colour tween still running could write over the zero below.
  Tween::KillAll(HintCG->object, Tween::Property::Color);
  HintCG->alpha = 0;
}

Routine ReadAgainPanel::AnswerAndLeave() {
  // The buttons if they are shown, otherwise the hint.
  SceneObject* asking = (ButtonCG->object->IsActive() ? ButtonCG : HintCG)->object;
  co_await Tween::Scale(asking, 0.8f, 0.3f).With(Ease::InOutSine);
  RevealAnswer();
  co_await Tween::Scale(AnswerCG->object, 0.7f, 0.3f).From().With(Ease::InOutSine);
  co_await Tween::Fade(PanelCG, 0, 0.5f).With(Ease::Linear).After(1);
}

}  // namespace nimbra

/*
 * Supplies the motions of a yes-or-no question by overriding the steps of `YesNoPanel`. Its parts
 * come in from the sides and the hint pulses. Once answered, the hint goes, the answer bubble
 * appears and the whole panel moves left.
 */
#include "nimbra/lesson/dialogs/LearnAgainPanel.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Palette.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {

void LearnAgainPanel::Describe(Fields& fields) {
  YesNoPanel::Describe(fields);
  fields("CloudBG", CloudBG)("MicBG", MicBG)("Signs", Signs);
  fields.Operation("YseDeal", [this] { YseDeal(); }).Operation("NoDeal", [this] { NoDeal(); });
}

void LearnAgainPanel::ClearBGAndTextColor() {
  HintText->SetText(
      "<color=#ffffff>Say</color> <color=#00ACFF>'Yes'</color> "
      "<color=#ffffff>or</color> <color=#00ACFF>'No'</color>");
  object->Get<Image>()->color = COLOR_CONST::Transparent;
}

void LearnAgainPanel::ComeIn() {
  for (const auto& [piece, x] : {std::pair(CloudBG, 500), std::pair(MicBG, -500)}) {
    // `From` makes this the start and the present place the end: a cloud at x 20 comes in from
    // 520.
    const Vec3 start = piece->LocalPosition() + Vec3(x, 0, 0);
    Tween::MoveLocal(piece, start, kComeIn).From().With(Ease::InOutSine);
  }
}

void LearnAgainPanel::BringHint() {
  Signs->SetActive(true);
  HintCG->alpha = 0.5f;
  Tween::Fade(HintCG, 1, kComeIn).With(Ease::InOutSine).PingPong();
}

void LearnAgainPanel::DropHint() {
  ShowSoftly(*HintCG->object, false);
  ShowSoftly(*Signs, false);
}

Routine LearnAgainPanel::AnswerAndLeave() {
  DropHint();
  RevealAnswer();
  SceneObject* bubble = AnswerCG->object;
  // Also a `From`: the bubble shrinks from 1.4 times its size to its own.
  Tween::Scale(bubble, bubble->LocalScale() * 1.4f, kComeIn).From().With(Ease::InOutSine);
  Brighten(AnswerCG);

  const Vec3 here = object->Position();
  // Only this move is awaited, so the bubble has 1.5 seconds to be seen before the slide.
  co_await Tween::Move(object, {here.x - 50, here.y, 0}, 1).With(Ease::InOutSine).After(1.5f);
}

}  // namespace nimbra

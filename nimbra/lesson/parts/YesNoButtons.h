#pragma once

#include <array>

#include "engine/core/Decoration.h"
#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {

// The two buttons of a judgement module, which keeps them as a member.
class YesNoButtons {
 public:
  static constexpr float kUntilRevealed = 0.6f;  // seconds after a wrong answer

  void Describe(Fields& fields) {
    fields("Buttons", Buttons)("Signs", Signs)("Masks", Masks)("Hearts", Hearts);
  }

  // The one that was tapped gets its sign, and the other grows pale.
  void Mark(bool yes) const {
    Signs[yes]->SetActive(true);
    Buttons[!yes]->alpha = 0.5f;
  }

  void Praise() const { ShowAnew(*Hearts); }

  // Whatever was tapped, it is the right one that shines in the end.
  void Reveal(bool yes) const {
    for (const bool answer : {false, true}) {
      Signs[answer]->SetActive(answer == yes);
      Buttons[answer]->alpha = answer == yes ? 1 : 0.5f;
    }
  }

  void Reset() const {
    for (CanvasGroup* button : Buttons) button->alpha = 1;
    for (SceneObject* sign : Signs) sign->SetActive(false);
    for (Graphic* mask : Masks) mask->SetEnabled(true);
  }

  void ListAnswers(Answers& answers, bool yesIsRight) const {
    for (const bool yes : {false, true}) answers.Tap(Buttons[yes]->object, yes == yesIsRight);
  }

 private:
  // No, then yes.
  RefArray<CanvasGroup, 2> Buttons;
  RefArray<SceneObject, 2> Signs;
  RefArray<Graphic, 2> Masks;  // their faces
  Decoration<SceneObject> Hearts;
};

}  // namespace nimbra

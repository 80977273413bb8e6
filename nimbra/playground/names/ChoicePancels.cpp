/*
 * Lets the player pick one of several buttons, colours them to match, and writes the choice into
 * the wizard's shared answers. An empty answer means that nothing is chosen yet.
 */
#include "nimbra/playground/names/ChoicePancels.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/ui/Button.h"

namespace nimbra {

void ChoicePancel::Describe(Fields& fields) {
  MyPancel::Describe(fields);
  fields("Show", Show)("Hide", Hide);
  for (Option& option : options_) fields(option.field, option.button);
}

void ChoicePancel::OnStart() {
  MyPancel::OnStart();
  // The handlers hold references into `options_`, so the vector must not grow or be replaced after
  // this.
  for (const Option& option : options_)
    option.button->onClick.Add(this, [this, &option] { Choose(option); });
}

void ChoicePancel::Choose(const Option& chosen) {
  for (const Option& option : options_)
    option.button->object->Get<Image>()->color = &option == &chosen ? Show : Hide;
  Given().*answer_ = chosen.value;
}

void ChoicePancel::SureButtonClick() {
  // Without a choice the confirming tap is ignored.
  if (!(Given().*answer_).empty()) MyPancel::SureButtonClick();
}

void ChoicePancel::ListAnswers(Answers& answers) const {
  if (!(Given().*answer_).empty()) return;
  for (const Option& option : options_) answers.Tap(option.button->object);
}

}  // namespace nimbra

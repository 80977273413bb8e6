#include "nimbra/challenge/windows/UIChallengeChooseInitial.h"

#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/LinearLayout.h"

namespace nimbra {

void UIChallengeChooseInitial::Describe(Fields& fields) {
  ChoiceWindow::Describe(fields);
  fields("text", text);  // it is the question
}

void UIChallengeChooseInitial::ShowQuestion() {
  ChoiceWindow::ShowQuestion();
  Spell("_");
}

void UIChallengeChooseInitial::ShowResult(std::optional<int> selected) {
  ChoiceWindow::ShowResult(selected);
  Spell("<color=#22C0FF>" + question_.options[question_.target].text + "</color>");
}

void UIChallengeChooseInitial::Spell(std::string initial) {
  for (const char32_t letter : DecodeUtf8(Trim(question_.asked.text)).substr(1))
    initial += " " + EncodeUtf8(letter);
  text->SetText(std::move(initial));

  SceneObject* board = text->object->Parent();
  board->SetActive(true);
  // The board grows with the word, unless that is too long: then the letters shrink.
  const float window = object->Size().x;
  const float margins = -text->object->SizeDelta().x;
  const bool tooLong = text->PreferredWidth() > window / 2;
  text->SetBestFit(tooLong);
  board->SetWidth(tooLong ? window / 3 : text->PreferredWidth() + margins);
  // Beside the picture and the play button it may still be too much for the stage.
  const auto row = board->Parent()->Get<HorizontalLayout>();
  if (row)
    board->Parent()->SetLocalScale(std::min(1.0f, row->object->Size().x / row->PreferredSize().x));
}

}  // namespace nimbra

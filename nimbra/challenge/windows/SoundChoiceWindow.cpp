/*
 * Splits the answer into two steps: a tap on a row plays its sound and keeps it in Selected, and
 * Confirm hands Selected to OnSelected. Each new question starts with nothing selected.
 */
#include "nimbra/challenge/windows/SoundChoiceWindow.h"

#include "engine/draw/Dissolve.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/challenge/windows/QuizSpeakerRow.h"

namespace nimbra {

void SoundChoiceWindow::Describe(Fields& fields) {
  ChoiceWindow::Describe(fields);
  fields.Operation("Confirm", [this] {
    if (Selected) OnSelected(*Selected);
  });
}

void SoundChoiceWindow::InitModel() {
  ChoiceWindow::InitModel();
  Bind(bt_ok, "bt_ok");
  bt_ok->SetActive(false);
}

Routine SoundChoiceWindow::ShowSelected(bool first, Question question) {
  // Cleared before the base class waits for the slide out, so that Confirm can't give the old
  // choice meanwhile.
  Selected.reset();
  for (const auto& clue : {pictureFrame, textBoard})
    if (clue) Dissolve(clue);
  ShowClues(0);
  co_await ChoiceWindow::ShowSelected(first, std::move(question));
}

// A book breaks its lines for its own pages.
void SoundChoiceWindow::ShowQuestion() {
  ChoiceWindow::ShowQuestion();
  // The carriage return goes first, so that a Windows line break becomes one space.
  if (text) text->SetText(Replace(Replace(Trim(question_.asked.text), "\r", ""), "\n", " "));
}

void SoundChoiceWindow::OnRowTapped(int option) {
  if (!OnPlayOption) return;
  Selected = option;
  // Every row of this table must carry a QuizSpeakerRow.
  for (int i = 0; i < RowCount(); ++i) Row<QuizSpeakerRow>(i).ShowSelected(i == option);
  PlayAnim(option, OnPlayOption(option));
  bt_ok->SetActive(true);
}

void SoundChoiceWindow::PlayAnim(int option, float seconds) {
  // All rows rest first, so that a row still singing from an earlier tap stops.
  for (int i = 0; i < RowCount(); ++i) Row<QuizSpeakerRow>(i).Rest();
  Row<QuizSpeakerRow>(option).PlayAnim(seconds);
}

void SoundChoiceWindow::ShowResult(std::optional<int> selected) {
  bt_ok->SetActive(false);
  ChoiceWindow::ShowResult(selected);
}

void SoundChoiceWindow::ListAnswers(Answers& answers) const {
  if (!OnSelected) return;
  const bool selectedIsRight = Selected == question_.target;
  if (Selected) answers.Tap(bt_ok, selectedIsRight);
  for (int i = 0; i < RowCount(); ++i) {
    const bool right = i == question_.target;
    // With option 1 selected and target 2, OK is listed as wrong and row 2 as the right tap. Once
    // the target is selected, OK is right and the other rows are the wrong taps. With nothing
    // selected all rows are listed.
    if (!Selected || right != selectedIsRight) answers.Tap(Row(i).button, right);
  }
}

}  // namespace nimbra

/*
 * Runs one question at a time: ShowSelected slides the old one out, shows the clues, deals a table
 * row for each option, fits the table and grows the window in. The question stays in question_, so
 * that ShowResult and ListAnswers can compare rows with its target later. Subclasses step in
 * through ShowQuestion, OnRowsDealt and OnRowTapped.
 */
#include "nimbra/challenge/windows/ChoiceWindow.h"

#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/GridLayout.h"
#include "nimbra/challenge/windows/Quiz_Ani_Config.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {

void ChoiceWindow::Describe(Fields& fields) {
  fields("table", table)("playBeside", Optional(playBeside))("playAlone", Optional(playAlone));
  fields("pictureFrame", Optional(pictureFrame))("picture", Optional(picture))(
      "textBoard", Optional(textBoard))("text", Optional(text));
  fields.Operation("Hear", [this] { OnPlayTapped(); });
}

void ChoiceWindow::InitModel() {
  Bind(TimeOut, "TimeOut");
  TimeOut->SetActive(false);
  rows_.InitFromGrid(table);
  ShowClues(0);
}

void ChoiceWindow::OnOpen() {
  // MoveIn sets a scale of its own, so 0 hides the empty window just until the first question is
  // ready.
  if (dealing_.hiddenAtFirst) object->SetLocalScale(0);
}

// --- Dealing ---

Routine ChoiceWindow::ShowSelected(bool first, Question question) {
  if (!first) co_await Quiz_Ani_Config::MoveOut(object);
  question_ = std::move(question);
  TimeOut->SetActive(false);
  ShowQuestion();

  rows_.SetCount(std::ssize(question_.options));
  FitTable();
  for (int i = 0; i < RowCount(); ++i) {
    Option(i)->SetLocalScale(1);  // the last right one has left the window
    Row(i).SetData(question_.options[i]);
    // The index is captured by value, so each row still reports its own option after the loop has
    // ended.
    Row(i).OnItemClick = {this, [this, i] { OnRowTapped(i); }};
    if (dealing_.rowByRow) co_await NextFrame();
  }
  OnRowsDealt();
  if (dealing_.settle) co_await Seconds(*dealing_.settle);
  co_await Quiz_Ani_Config::MoveIn(object);
}

void ChoiceWindow::ShowQuestion() {
  ShowClues(question_.clues);
  if (text) text->SetText(Trim(question_.asked.text));
  if (picture && (question_.clues & kCluePicture))
    picture->texture = DownloadManager::S().GetDownloadedImage(question_.asked.picture);
}

void ChoiceWindow::ShowClues(unsigned clues) {
  if (pictureFrame) pictureFrame->SetActive(clues & kCluePicture);
  if (textBoard) textBoard->SetActive(clues & kClueText);
  // Voice alone (4) shows the lone button, picture and voice (1 + 4 = 5) the one beside, and a
  // picture alone (1) neither.
  if (playAlone) playAlone->object->SetActive(clues == kClueVoice);
  if (playBeside) playBeside->object->SetActive(clues != kClueVoice && (clues & kClueVoice));
}

void ChoiceWindow::FitTable() {
  // The tighter direction decides: 900 by 500 of room for a preferred 1000 by 400 gives 0.9 and
  // 1.25, so the scale is 0.9. The floor of 1 avoids dividing by zero when the table is empty.
  const Vec2 room = table->object->Size() / glm::max(table->PreferredSize(), Vec2(1));
  table->object->SetLocalScale(std::min({room.x, room.y, dealing_.mostScale}));
}

// --- The play button ---

void ChoiceWindow::OnPlayTapped() {
  // Taps are dropped until the last sound has run its length. Without OnPlay the length is 0, and
  // the next tap counts at once.
  if (Now().time < next) return;
  const float length = OnPlay ? OnPlay() : 0;
  next = Now().time + length;
  if (OnPlay || dealing_.eagerButton) PlaySoundAni(length);
}

void ChoiceWindow::PlaySoundAni(float) {
  if (playBeside && playBeside->IsLive()) playBeside->PlayThenLoop("3", "Idle3");
  if (playAlone && playAlone->IsLive()) playAlone->PlayThenLoop("4", "Idle4");
}

// --- The answer ---

void ChoiceWindow::ShowResult(std::optional<int> selected) {
  for (int i = 0; i < RowCount(); ++i) {
    // With option 2 selected and target 0, row 0 is marked right and row 2 wrong. Without a
    // selection only the target is marked, and all rows are dimmed.
    if (i == selected || i == question_.target) Row(i).ShowResult(i == question_.target);
    // This must follow ShowResult, which in a QuizButtonRow replaces the whole colour of the face
    // and its alpha with it.
    Row(i).SetAlpha(i == selected ? 1 : 0.5f);
  }
}

void ChoiceWindow::SetTimeOut() {
  TimeOut->SetActive(true);
  DelayReal(1, [this] { TimeOut->SetActive(false); });
}

void ChoiceWindow::ListAnswers(Answers& answers) const {
  if (!OnSelected) return;
  for (int i = 0; i < RowCount(); ++i) answers.Tap(Row(i).button, i == question_.target);
}

}  // namespace nimbra

/*
 * Reads the book once from front to back and lets the child step back a page. The way forward is
 * the loop of `EchoModule`, with the button brought up to date whenever a page is filled. A step
 * back hands `PrevPage` to `GoBack`; it tries the earlier page once and then joins the usual loop.
 */
#include "nimbra/modules/reading/echo/EchoReadingModule.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/modules/reading/PrevPageButton.h"

namespace nimbra {

void EchoReadingModule::Describe(Fields& fields) {
  EchoModule::Describe(fields);
  fields("PrevPageBtn", PrevPageBtn);
  fields.Operation("StartPrevPage", [this] { StartPrevPage(); });
}

void EchoReadingModule::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
  LabelByBusinessLine();
}

Routine EchoReadingModule::Story() {
  co_await ChooseRecordMode();
  co_await Round(ReadOn());
  PrevPageBtn->object->SetActive(false);
  co_await ShutBook();
}

void EchoReadingModule::BeforePage() {
  PrintProgress(Severity::Error, "----NextPage:{0}+1", _currentPage);
}

Turn EchoReadingModule::TeacherAnimojiSpeak() {
  PrintProgress(Severity::Error, "TeacherAnimojiSpeak");
  return EchoModule::TeacherAnimojiSpeak();
}

void EchoReadingModule::AfterFill() { PrevPageBtn->ShowPrevPageBtn(CurrentPageNum, PageCount); }

void EchoReadingModule::StartPrevPage() { GoBack(PrevPage()); }

// The range does not count on the way back, and failed tries stay counted.
Routine EchoReadingModule::PrevPage() {
  ReadAnewIfAway();
  co_await Seconds(0.1f);
  SetCurrentPage(_currentPage - 1);
  PrintProgress(Severity::Error, "====PrevPage:{0},CurrentPage:{1}", TurnIndexSet, _currentPage);
  // The page was left without `LeavePage`, which would have reset this.
  _repeatTurn = 0;
  // Calling `ReadPage` directly passes by `SkipToRange`; the -1 also takes the label from, say, 5
  // to 4.
  co_await ReadPage(-1);
  co_await ReadOn();
}

}  // namespace nimbra

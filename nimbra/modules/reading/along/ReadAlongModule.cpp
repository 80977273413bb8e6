/*
 * Leads through a book page by page, forwards in `ReadOn` and one step back in `PrevPage`, while
 * subclasses say how a page is read and left. `StepPage` moves `_currentPage`, the index in the
 * book, along with `CurrentPageNum`, the count of pages shown. `ShowPage` compares the index with
 * `TurnIndexSet`, so that a page already in the book is not filled twice.
 */
#include "nimbra/modules/reading/along/ReadAlongModule.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/modules/reading/PrevPageButton.h"

namespace nimbra {

void ReadAlongModule::Describe(Fields& fields) {
  BookModule::Describe(fields);
  fields("ImageS", ImageS)("PrevPageBtn", PrevPageBtn);
  fields.Operation("StartPrevPage", [this] { GoBack(PrevPage()); });
}

void ReadAlongModule::OnInit() {
  BookModule::OnInit();
  ImageS->SetActive(false);
  LoadAvailablePagesRange();
  RequirePage();
  PageUI->SetHandShowOrHide(true);
  FillFirstCover();
  _currentPage = FirstCover().value_or(FirstPage());
  // `FillFirstCover` has put the cover there already. Without a cover this stays -1, which is no
  // page, so the first page is filled when it is shown.
  if (FirstCover()) TurnIndexSet = _currentPage;
}

void ReadAlongModule::OnStartSentenceFinish() {
  BookModule::OnStartSentenceFinish();
  ReportPageStart(_currentPage);
}

Routine ReadAlongModule::ZibboSpeak() { return ZibboSays(mascotClip_); }

Routine ReadAlongModule::ReadOn() {
  while (!IsPastLastPage()) {
    // A cover needs no line to be read; another page without one is only looked at for a while.
    const bool isToRead = IsCover(_currentPage) || HasLine(_currentPage);
    co_await (isToRead ? ReadPage() : LookAtPage());
    co_await LeavePage();
    StepPage(1);
  }
  // The book is at its end, and there is no way back from there.
  PrevPageBtn->object->SetActive(false);
}

Routine ReadAlongModule::LookAtPage() {
  co_await ShowPage(E_Sub_CDMode::None);
  co_await Seconds(kLookSeconds);
}

Routine ReadAlongModule::PrevPage() {
  // The page is left as it would be on the way forward. The book is then read on from the earlier
  // page to its end.
  co_await LeavePage();
  StepPage(-1);
  co_await ReadOn();
}

void ReadAlongModule::StepPage(int direction) {
  CurrentPageNum += direction;
  SetCurrentPage(_currentPage + direction);
  // This may pass over pages, but `CurrentPageNum` still changes by one, as it counts only those
  // shown.
  SkipToRange(direction);
  PrevPageBtn->ShowPrevPageBtn(CurrentPageNum, PageCount);
}

Routine ReadAlongModule::ShowPage(E_Sub_CDMode mode) {
  ImageS->SetActive(true);
  PrintProgress(Severity::Error, "-ReadPage-TurnIndexSet:{0},CurrentPage:{1}", TurnIndexSet,
                _currentPage);
  // Compares and stores in one step: going from page 4 to 5 this gives false and leaves 5 behind,
  // so a second call for page 5 gives true.
  const bool isShown = std::exchange(TurnIndexSet, _currentPage) == _currentPage;
  if (IsCover(_currentPage)) {
    if (!isShown) FillCover(_currentPage);
  } else if (isShown) {
    PageUI->CurrentUIText()->SetText(LineOf(_currentPage), mode);
  } else {
    if (!PageUI->CurrentView().IsCover()) PageUI->CurrentUIText()->Reset();
    FillPage(CurrentPageNum, mode);
  }
  if (!IsCover(_currentPage)) LoadPagePictures();
  co_await PageUI->TurnPage();
}

std::optional<std::string> ReadAlongModule::PageCommand() const {
  const Ids commands = IdsOf(Member(CurrentJsonData, "command_sentence"));
  // A list with one entry thus has a command for covers and none for pages.
  const size_t entry = IsCover(_currentPage) ? 0 : 1;
  return entry < commands.size() ? std::optional(commands[entry]) : std::nullopt;
}

}  // namespace nimbra

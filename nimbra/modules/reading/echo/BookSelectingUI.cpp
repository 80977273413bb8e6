/*
 * Offers the books of a lesson in a row and waits until the child taps one. `InitBookInfo` gathers
 * and sorts the books, `InitBookList` makes an item for each, and then `Choose` can bring them in
 * and `FlyOut` send them away. One index stands for the same book in `_bookInfoList`, `_bookList`,
 * `_readList` and `_currentBookIndex`. `_canSelect` links the tap to the waiting routine: `Choose`
 * sets it, and `OnTitleClick` clears it.
 */
#include "nimbra/modules/reading/echo/BookSelectingUI.h"

#include <algorithm>

#include "engine/core/Fields.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/AskAgain.h"
#include "nimbra/modules/reading/echo/BookSelectingItem.h"

namespace nimbra {
namespace {

constexpr float kBooksInARow = 3;  // more of them get smaller covers
constexpr float kWaveEvery = 4, kBetweenHops = 0.25f;

}  // namespace

void BookSelectingUI::Describe(Fields& fields) { fields("startPos", startPos)("endPos", endPos); }

int BookSelectingUI::InitBookInfo(int totalPagesCount) {
  const LessonAssetsUrlManager& lesson = LessonContent();
  _readList.clear();
  for (int page = 0, order; page < totalPagesCount; ++page) {
    // A book is known by its cover; `order` is filled by the second call and read only if that
    // succeeds.
    if (!lesson.IsCoverPage(page) || !lesson.GetBookPageOrder(page, order)) continue;
    _bookInfoList.push_back({order, lesson.GetBookPageGroupID(page)});
    if (_bookInfoList.back().group_id.empty()) PrintError("group_id of page {0} is null.", page);
  }
  for (SelectBookInfo& book : _bookInfoList) {
    // The pages are gathered in rising order, the cover among them. `Choose` takes the first as
    // the cover, so a cover has to come before the other pages of its group.
    for (int page = 0; page < totalPagesCount; ++page)
      if (lesson.GetBookPageGroupID(page) == book.group_id) book.pageID.push_back(page);
  }
  // Books with the same order stay as their covers come in the lesson. The items are made from
  // this list, so it must be sorted before them.
  std::ranges::stable_sort(_bookInfoList, {}, &SelectBookInfo::order_in_week);
  return std::ssize(_bookInfoList);
}

void BookSelectingUI::InitBookList() {
  const int count = std::ssize(_bookInfoList);
  Vec3 place = startPos->LocalPosition();
  for (int i = 0; i < count; ++i) {
    const auto item = Instantiate("UI/BookSelectingItem", object);
    // Divided by the count, so the last book stops short of `endPos`. From -600 to 600 four books
    // stand at -600, -300, 0 and 300, and the row is then set at 150. `place` keeps the last spot
    // for that.
    item->SetLocalPosition(
        place = Lerp(startPos->LocalPosition(), endPos->LocalPosition(), float(i) / count));
    _bookList.push_back(item->Get<BookSelectingItem>());
    _bookList.back()->InitItem(i, {this, [this](int index) { OnTitleClick(index); }});
    // Up to three books keep their full size; four get 0.75 of it.
    _bookList.back()->Shrink(std::min(kBooksInARow / count, 1.0f));
  }
  // However many they are, the row stands in the middle.
  object->SetAnchoredPosition(
      {-(startPos->LocalPosition().x + place.x) / 2, object->AnchoredPosition().y});
}

Routine BookSelectingUI::Choose() {
  for (int i = 0; BookSelectingItem * item : _bookList) {
    item->SetCoverAndTitle(GetPageList(i).front());
    item->BookCoverTweenIn(IsRead(i++));
  }
  co_await Seconds(BookSelectingItem::kFlightSeconds);
  // Only now, as a tap during the flight would start the title's movement while the flight is
  // still going on.
  _canSelect = true;
  const RoutineHandle invitation = StartRoutine(HopInTurn());
  // Before the first choice the teacher has just asked.
  const RoutineHandle question =
      StartRoutine(AskAgain("MonsterSound/WhichBook", _readList.empty() ? 10 : 0));
  co_await Until([this] { return !_canSelect; });
  // `HopInTurn` never ends by itself, and the question should not be heard once a book is chosen.
  invitation.Stop();
  question.Stop();

  // Titles of books already read are left alone, since they are dimmed from the start.
  co_await Over(BookSelectingItem::kTitleSeconds, [this](float share) {
    for (int i = 0; i < std::ssize(_bookList); ++i)
      if (!IsRead(i)) _bookList[i]->TweenTitle(share, i == _currentBookIndex);
  });
}

Routine BookSelectingUI::FlyOut() {
  for (BookSelectingItem* item : _bookList) item->BookTweenIn();
  co_await Seconds(BookSelectingItem::kFlightSeconds);
  // Only after the flight, or the covers would lose their pictures while still in view.
  for (BookSelectingItem* item : _bookList) item->DropCover();
}

// All that can be chosen, so that a waiting child sees what that is.
Routine BookSelectingUI::HopInTurn() {
  for (;;) {
    co_await Seconds(kWaveEvery);
    for (int i = 0; i < std::ssize(_bookList); ++i) {
      // Passed over without a pause, so the wave has no gap where a read book stands.
      if (IsRead(i)) continue;
      _bookList[i]->Hop();
      co_await Seconds(kBetweenHops);
    }
  }
}

void BookSelectingUI::OnTitleClick(int index) {
  if (!_canSelect || IsRead(index)) return;
  if (index < 0 || index >= std::ssize(_bookList))
    return PrintError("Wrong Index of book : {0}", index);
  // Ends the wait in `Choose`, and further taps are ignored until the books are offered again.
  _canSelect = false;
  _currentBookIndex = index;
}

bool BookSelectingUI::IsRead(int index) const { return std::ranges::count(_readList, index) > 0; }

void BookSelectingUI::ListAnswers(Answers& answers) const {
  // Outside the choice no book is listed, just as no tap would count then.
  if (!_canSelect) return;
  for (int i = 0; i < std::ssize(_bookList); ++i)
    answers.Tap(_bookList[i]->BookCoverGO, !IsRead(i));
}

}  // namespace nimbra

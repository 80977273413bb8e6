/*
 * Brings books in one at a time, each read by the shared loop of `EchoModule`. `BringBook` takes
 * the chosen book's pages into `_pageList`, and from then on `position_` walks that list while
 * `_currentPage` follows it through `MoveTo`. In a review the child may go on to another book
 * until all are read. Once the choosing is over, the last book can be read again as often as the
 * child agrees to.
 */
#include "nimbra/modules/reading/echo/EchoReading_Review_L0.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "engine/io/Preferences.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/FitToScreen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/parts/YesNoQuestion.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/modules/reading/echo/BookSelectingUI.h"

namespace nimbra {
namespace {

constexpr int kFewestBooksToChoose = 3;
constexpr float kStallWaits = 0.1f, kStallSeconds = 1.5f;  // it has left as the book arrives
constexpr YesNoQuestion kAnotherBook{.look = YesNoQuestion::kLearnAgain,
                                     .text = "Read Another Book?",
                                     .teacherKey = "end_asking",
                                     .misheard = "Error .... Get Error Answer"};

void Swell(const Image& icon) {
  // Starts from the plain size, so a swell that begins during another does not build on it.
  icon.object->SetLocalScale(1);
  Tween::Scale(icon.object, 1.2f, 0.3f).PingPong(2);
}

}  // namespace

void EchoReading_Review_L0::Describe(Fields& fields) {
  EchoModule::Describe(fields);
  fields("IsReview", IsReview)("SelectUI", SelectUI)("bookSelectingUI", _bookSelectingUI);
  fields("TeacherIcon", TeacherIcon)("MicIcon", MicIcon)("ContentGO", ContentGO);
}

void EchoReading_Review_L0::OnInit() {
  EchoModule::OnInit();
  // The base has counted the stars of the whole lesson; here `BringBook` sets the total anew for
  // each book.
  TotalStar = 0;
  // Noted before `TeacherAnimojiSpeak` first moves the icon.
  xPos = TeacherIcon->object->LocalPosition().x;
  BeforePage();
  SelectUI->SetActive(false);
  FitToScreen(this, [this] { SelectUI->SetLocalScale(ScaleFromPad(1.3f)); });

  const int books = _bookSelectingUI->InitBookInfo(_totalPagesCount);
  if (!Require(IsReview ? kFewestBooksToChoose : 1, "book", books)) {
    PrintError("EchoReading_Review_L0 book number is less than 3 - :{0}", books);
    return RunningLesson::Current().SkipBrokenModule(*this);
  }
  _bookSelectingUI->InitBookList();
}

// The content comes with each book.
void EchoReading_Review_L0::ContentFadeIn() {
  HideTitles();
  if (IconObject) IconObject->SetActive(false);
  NextStep();
}

// --- The story ---

Routine EchoReading_Review_L0::Story() {
  for (;;) {
    co_await BringBook();
    co_await ReadBook();
    if (!IsReview || _bookSelectingUI->IsAllRead()) break;

    IfAway({.goesOn = true});
    const auto bringStall = [this] { SelectUI->SetActive(true); };
    // A "no" ends the whole story, so rereading is offered only after the last book, or when there
    // was no choice.
    if (!co_await AskYesOrNo(*this, kAnotherBook, {this, bringStall})) co_return;
    IfAway({});
    co_await PutBookAway();
  }
  while (co_await AskToReadAllPages()) {
    co_await ReopenBook();
    co_await ReadBook();
  }
}

Routine EchoReading_Review_L0::BringBook() {
  // The stall is carried off screen below and put back here once it is hidden, ready for the next
  // choice.
  const Vec3 stall = SelectUI->LocalPosition();
  Tween leaving;
  if (IsReview) {
    SelectUI->SetActive(true);
    co_await _bookSelectingUI->Choose();
    // The stall leaves with its books, so that it never stands empty.
    leaving = Tween::MoveBy(SelectUI, {-EntranceDistance, 0, 0}, kStallSeconds)
                  .With(Ease::InOutSine)
                  .After(kStallWaits);
    co_await _bookSelectingUI->FlyOut();
  }
  _pageList = _bookSelectingUI->GetPageList(_bookSelectingUI->CurrentBookIndex());
  // The first entry is the cover, which earns nothing: a list of 9 gives 8 pages and 24 stars.
  PageCount = std::ssize(_pageList) - 1;
  TotalStar = 3 * PageCount;
  // The position stays as it is, so no page start is reported; the call only looks up
  // `_currentPage` in the new list.
  MoveTo(position_);
  ShowCover();

  ContentGO->SetActive(true);
  co_await Tween::MoveBy(ContentGO, {EntranceDistance, 0, 0}, EntranceSeconds)
      .From()
      .With(Ease::InOutSine);
  co_await leaving;  // or its last step would carry the stall off again
  SelectUI->SetActive(false);
  SelectUI->SetLocalPosition(stall);
  co_await Seconds(1);
}

Routine EchoReading_Review_L0::ReadBook() {
  co_await Round(ReadOn());
  // A reread adds the same book again, so the count passed on below is one of readings, not of
  // different books.
  _bookSelectingUI->AddReadList();
  co_await PageUI->TurnOverBook(PageCount, _bookSelectingUI->GetReadCount(),
                                _bookSelectingUI->GetCurrentBookCoverIndex());
}

Routine EchoReading_Review_L0::PutBookAway() {
  const Vec3 home = ContentGO->LocalPosition();
  co_await Tween::MoveBy(ContentGO, {-EntranceDistance, 0, 0}, EntranceSeconds)
      .With(Ease::InOutSine);
  // Hidden before it is put back in its place, so that the old book is not seen to return.
  HideContentGO();
  ContentGO->SetLocalPosition(home);
  co_await PageUI->Grow(0);
  MoveTo(1);
  PageUI->ResetPages();
}

Routine EchoReading_Review_L0::ReopenBook() {
  // Going by way of the cover changes the position twice, so the starts of the cover and of the
  // first page are both reported.
  MoveTo(0);
  ShowCover();
  co_await PageUI->Grow(1);
  MoveTo(1);
}

void EchoReading_Review_L0::ShowCover() {
  PageUI->Bind(_bookSelectingUI->CurrentBookIndex());  // as it stood on the stall
  BeginBook(_pageList.front());
}

// --- A page ---

void EchoReading_Review_L0::MoveTo(int position) {
  const bool isInBook = position < std::ssize(_pageList);
  // Past the list's end the page becomes the lesson's page count, which no page has. With pages 4,
  // 5 and 6, position 1 gives 5 and position 3 gives that count.
  _currentPage = isInBook ? _pageList[position] : _totalPagesCount;
  // Staying at a position reports nothing, and neither does running off the end.
  if (std::exchange(position_, position) != position && isInBook) ReportPageStart(_currentPage);
}

bool EchoReading_Review_L0::ChildEchoes() const {
  // Asked anew at each call. Without the setting, a page outside the range counts as one without
  // an echo, so the teacher reads it and the loop goes on.
  const bool readsAll = Prefs().GetInt(Const::READ_WHOLE_BOOK_PLAYERPRF_STR) == 1;
  return (IsInRange(_currentPage) || readsAll) && EchoModule::ChildEchoes();
}

void EchoReading_Review_L0::BeforePage() {
  TeacherIcon->SetEnabled(false);
  MicIcon->SetEnabled(false);
}

Turn EchoReading_Review_L0::TeacherAnimojiSpeak() {
  SceneObject& icon = *TeacherIcon->object;
  // When the teacher reads alone, the icon moves to half its own width; otherwise it returns to
  // its place beside the microphone.
  icon.SetLocalPosition({ChildEchoes() ? xPos : icon.Size().x / 2, icon.LocalPosition().y, 0});
  TeacherIcon->SetEnabled(true);
  MicIcon->SetEnabled(ChildEchoes());
  Swell(*TeacherIcon);

  const Turn reading = EchoModule::TeacherAnimojiSpeak();
  reading.Then(this, [this] { Swell(*MicIcon); });
  return reading;
}

}  // namespace nimbra

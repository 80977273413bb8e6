/*
 * Reads two books that lie one behind the other in the lesson's pages. The first round stops at
 * the second cover, `ChangeBook` swaps the books on screen, and a second round reads on from
 * there.
 */
#include "nimbra/modules/reading/echo/EchoReading_Review.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/show/SlideOut.h"

namespace nimbra {
namespace {

constexpr float kLookAtCover = 1;  // second

}  // namespace

void EchoReading_Review::Describe(Fields& fields) {
  EchoModule::Describe(fields);
  fields("SecondBook", SecondBook);
}

void EchoReading_Review::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
}

Routine EchoReading_Review::Story() {
  co_await ChooseRecordMode();
  co_await Round(ReadOn());
  if (IsPastLastPage()) co_return co_await ShutBook();
  co_await ChangeBook();
  co_await Round(ReadOn());
  co_await PageUI->TurnOverBook(PageCount, 2, _secondStartIndex);
}

Routine EchoReading_Review::ChangeBook() {
  // Any value but 0 also switches `EndsBook` off. With covers at 0 and 8, the first round stops at
  // 8 and the second begins at 9.
  _secondStartIndex = _currentPage;
  Sentence("second_book_notice");
  co_await ShutBook();

  // Kept now, because `OpenSecondBook` points `TurnPageParent` at the other book.
  const Ref<SceneObject> first = TurnPageParent->Parent();
  const Tween leaving = SlideOut(first);
  OpenSecondBook();  // it follows at once, so that the room is never empty
  co_await Tween::MoveBy(SecondBook->Parent(), {EntranceDistance, 0, 0}, EntranceSeconds)
      .From()
      .With(Ease::InOutSine);
  co_await leaving;
  first->Destroy();
  co_await Seconds(kLookAtCover);

  co_await TeacherQuiet();
  Advance();
}

void EchoReading_Review::OpenSecondBook() {
  SecondBook->Parent()->SetActive(true);
  TurnPageParent = SecondBook;
  PageUI = TurnPageUI::Create(SecondBook);
  PageUI->Bind(1);
  if (!AvailablePages.empty()) PageUI->PageTextVisible(false);
  BeginBook(_currentPage);
}

}  // namespace nimbra

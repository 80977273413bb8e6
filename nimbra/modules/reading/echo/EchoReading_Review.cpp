#include "nimbra/modules/reading/echo/EchoReading_Review.h"

#include "engine/motion/Tween.h"
#include "nimbra/lesson/hud/SlideOut.h"

namespace nimbra {

void EchoReading_Review::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
  InitSpine(FirstCover().value_or(0));
}

Routine EchoReading_Review::Story() {
  co_await ChooseRecordMode();
  co_await Round(ReadOn());
  if (!IsPastLastPage()) {
    co_await ChangeBook();
    co_await Round(ReadOn());
  }
  co_await PageUI->TurnOverBook(PageCount, 2);
}

Routine EchoReading_Review::ChangeBook() {
  _secondStartIndex = _currentPage;
  Sentence("second_book_notice");
  co_await PageUI->TurnOverBook(PageCount, 1);

  const Vec3 home = ContentGO->Position();
  co_await SlideOut(ContentGO);
  co_await PageUI->Grow(0);
  BeginBook(_currentPage, LineOf(_currentPage), 1);
  InitSpine(_currentPage);
  ContentGO->SetPosition(home + Vec3(EntranceDistance, 0, 0));
  co_await Tween::Move(ContentGO, home, EntranceSeconds).With(Ease::InOutSine);

  co_await TeacherQuiet();
  Advance();
}

}  // namespace nimbra

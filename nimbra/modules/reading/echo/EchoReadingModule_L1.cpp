#include "nimbra/modules/reading/echo/EchoReadingModule_L1.h"

#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void EchoReadingModule_L1::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
  InitSpine(0);
}

Routine EchoReadingModule_L1::Story() {
  co_await ChooseRecordMode();
  for (;;) {
    co_await Round(ReadOn());
    co_await PageUI->TurnOverBook(PageCount);
    if (PageCount < 1 || !co_await AskToReadAllPages()) break;

    SetCurrentPage(0);  // this time the cover is read too
    BeginBook(0, LessonData->course_name(), 1);
    co_await PageUI->Grow(1);
  }
}

Turn EchoReadingModule_L1::TeacherAnimojiSpeak() {
  return _repeatTurn == 0 ? SayPageSlowly(_currentPage) : SayPage(_currentPage);
}

}  // namespace nimbra

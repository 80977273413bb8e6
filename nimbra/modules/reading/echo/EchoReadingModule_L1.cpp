/*
 * Reads the book in rounds until the child declines another. The turn alone picks the teacher's
 * pace, and `Pace` shows it twice over: first it crosses in the time of her reading, then it
 * follows the child along the same line.
 */
#include "nimbra/modules/reading/echo/EchoReadingModule_L1.h"

#include "engine/ui/Text.h"
#include "nimbra/modules/reading/echo/ReadingPace.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kLargePace = 1.5f;  // where a second row leaves its room

}  // namespace

void EchoReadingModule_L1::Describe(Fields& fields) {
  EchoModule::Describe(fields);
  fields("Pace", Pace);
}

void EchoReadingModule_L1::OnInit() {
  EchoModule::OnInit();
  FillFirstCover();
}

Routine EchoReadingModule_L1::Story() {
  co_await ChooseRecordMode();
  for (;;) {
    co_await Round(ReadOn());
    Pace->object->SetActive(false);
    co_await ShutBook();
    if (PageCount < 1 || !co_await AskToReadAllPages()) break;

    SetCurrentPage(FirstCover().value_or(0));  // this time the cover is read too
    BeginBook(_currentPage);
    co_await PageUI->Grow(1);
  }
}

Turn EchoReadingModule_L1::TeacherAnimojiSpeak() {
  // Goes by the turn and not by `Failures`, so a weak try is followed by a reading at the same
  // pace.
  const bool slowly = _repeatTurn == 0;
  const Turn reading = slowly ? SayPageSlowly(_currentPage) : SayPage(_currentPage);
  const bool oneRow = PageUI->CurrentUIText()->LineText->LineCount() == 1;
  const float size = oneRow ? kLargePace : 1;
  Pace->object->SetActive(HasLine(_currentPage));
  Pace->Cross(slowly, reading.seconds, size);
  reading.Then(this, [this] { Pace->Follow(PageUI->CurrentUIText()); });
  return reading;
}

}  // namespace nimbra

/*
 * Turns the pages of a book through `PageFlipper`, singly on request or in a routine that goes on
 * until a turn is refused.
 */
#include "nimbra/games/album/AutoFlip.h"

#include "engine/core/Fields.h"
#include "nimbra/games/album/PageFlipper.h"

namespace nimbra {

void AutoFlip::Describe(Fields& fields) {
  fields("ControledBook", Optional(ControledBook))("PageFlipTime", PageFlipTime);
  fields("DelayBeforeStart", DelayBeforeStart)("TimeBetweenPages", TimeBetweenPages);
  fields("AutoStartFlip", AutoStartFlip);
  // The names stand in the order of `FlipMode`'s values.
  fields.Choice("Mode", Mode, {"rightToLeft", "leftToRight"});
  fields.Operation("StartFlipping", [this] { StartFlipping(); });
  fields.Operation("FlipRightPage", [this] { FlipRightPage(); });
  fields.Operation("FlipLeftPage", [this] { FlipLeftPage(); });
}

BookPro& AutoFlip::Book() {
  // Looked up at first use and then kept. Without a `ControledBook` the object itself must carry a
  // `BookPro`.
  if (!ControledBook) ControledBook = object->Get<BookPro>();
  return *ControledBook;
}

void AutoFlip::StartFlipping() {
  // Otherwise two routines would turn the same book.
  flipping_.Stop();
  flipping_ = StartRoutine(FlipAll());
}

bool AutoFlip::FlipOne(FlipMode mode) { return PageFlipper::FlipPage(Book(), PageFlipTime, mode); }

Routine AutoFlip::FlipAll() {
  co_await Seconds(DelayBeforeStart);
  while (FlipOne(Mode)) {
    // The pause counts from the end of a turn, not from its beginning.
    co_await Until([this] { return !Book().IsTurning(); });
    co_await Seconds(TimeBetweenPages);
  }
}

}  // namespace nimbra

/*
 * Moves the book's drag point along a parabola for the given time, then completes the flip and
 * reports it.
 */
#include "nimbra/games/album/PageFlipper.h"

namespace nimbra {

bool PageFlipper::FlipPage(BookPro& book, float time, FlipMode mode, Callback<> onComplete) {
  const Vec2 corner = mode == FlipMode::RightToLeft ? book.EndBottomRight() : book.EndBottomLeft();
  // At x = 0.5 the point has half the corner's x and a quarter of its y.
  const auto arc = [corner](float x) { return corner * Vec2(x, x * x); };  // from 1 to -1
  if (!book.DragPageToPoint(mode, arc(0.99f))) return false;

  book.StartRoutine(Over(time, [&book, arc, onComplete](float share) {
    if (share < 1) return book.UpdateBookToPoint(arc(1 - 2 * share));
    book.Flip();
    onComplete();
  }));
  return true;
}

}  // namespace nimbra

#include "nimbra/props/TurnPageGuildArea.h"

#include <numeric>

namespace nimbra {

void TurnPageGuildArea::OnPointerDown(PointerEvent&) {
  OnPointerDownAction();
  OnTouchAction();
}

void TurnPageGuildArea::OnPointerClick(PointerEvent& event) {
  if (!event.dragging) OnClickAction();
}

void TurnPageGuildArea::OnBeginDrag(PointerEvent&) {
  count = 0;
  sum.fill(0);
  stepFrame_ = -1;
}

// A mouse, or a quick screen, tells of several movements a frame: together they are one step.
void TurnPageGuildArea::OnDrag(PointerEvent& event) {
  if (std::exchange(stepFrame_, Now().frame) != Now().frame) sum[++count % sum.size()] = 0;
  sum[count % sum.size()] += event.delta.x;
  OnDragAction(event);
}

void TurnPageGuildArea::OnEndDrag(PointerEvent& event) {
  OnTouchAction();
  const bool swiped = count > 0 && !event.interrupted;
  OnDragEndAction(event, swiped ? std::reduce(sum.begin(), sum.end()) / count : 0);
}

}  // namespace nimbra

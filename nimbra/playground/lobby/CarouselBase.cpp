/*
 * Moves a panel along with the finger and, when a horizontal one is let go, settles it on the
 * nearest item. Init stores the start from which moved_ is measured. Drags add to moved_ in canvas
 * units, and the end of a drag starts LastMoveDeal, which snaps the panel and then reports the
 * item through EndDrag.
 */
#include "nimbra/playground/lobby/CarouselBase.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

void CarouselBase::Describe(Fields& fields) {
  fields.Choice("theType", theType, {"horizontal", "vertical"});
  fields("MovePanelRect", MovePanelRect);
}

void CarouselBase::Init(const Refs<SceneObject>& childRect, float itemSize, bool loops) {
  startPos = MovePanelRect->LocalPosition();
  moved_ = {0, 0};
  ItemsList.insert(ItemsList.end(), childRect.begin(), childRect.end());
  ItemSize = itemSize;
  CanDrag = ItemsList.size() > 2;
  loop = loops && CanDrag;
}

int CarouselBase::CurrentIdnex() const {
  return ItemsList.empty() ? currentIndex : currentIndex % static_cast<int>(ItemsList.size());
}

void CarouselBase::OnBeginDrag(PointerEvent&) {
  IsDraging = true;
  BeginDrag();
}

void CarouselBase::OnDrag(PointerEvent& event) {
  if (CanDrag && IsDraging) MoveAlong(event);
}

void CarouselBase::OnEndDrag(PointerEvent& event) {
  if (!std::exchange(IsDraging, false)) return;
  if (!event.interrupted) MoveAlong(event);
  StartRoutine(LastMoveDeal());
}

void CarouselBase::MoveAlong(const PointerEvent& event) {
  ThePanelMove(event.delta / UIManager::S().GetCanvasScaleFactor());
}

void CarouselBase::ThePanelMove(Vec2 delta) {
  const int axis = static_cast<int>(theType);
  moved_[axis] += delta[axis];
  // Four items of size 100 can move from 0 to -300, where the last one is reached.
  if (!loop) moved_[axis] = std::clamp(moved_[axis], -ItemSize * (std::ssize(ItemsList) - 1), 0.0f);
  MovePanelRect->SetLocalPosition({startPos + moved_, 0});
}

// A vertical one stays where it was let go.
Routine CarouselBase::LastMoveDeal() {
  // Moved by -140 with size 100, this is ceil(1.4 - 0.5) = 1 step. Exactly half way stays with the
  // lower step.
  const int steps = static_cast<int>(std::ceil(-moved_.x / ItemSize - 0.5f));
  const int count = static_cast<int>(ItemsList.size());
  // Keeps the index from going negative in a loop: -1 with 3 items becomes 2.
  currentIndex = steps >= 0 ? steps : steps % count + count;
  co_await NextFrame();
  ThePanelMove({-steps * ItemSize - moved_.x, 0});
  co_await NextFrame();
  EndDrag(CurrentIdnex());
}

}  // namespace nimbra

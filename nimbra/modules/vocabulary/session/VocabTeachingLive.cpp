/*
 * Hands taps on the photo to its owner and shakes it when it is left alone.
 */
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"

namespace nimbra {

void VocabTeachingLive::Init(Callback<> clickAction, Callback<bool> dragAction) {
  ClickAction = std::move(clickAction);
  DragAction = std::move(dragAction);
}

void VocabTeachingLive::Shake() {
  if (hasDraged_ || isPressing_) return;
  ComeToRest();
  Tween::Shake(object, 15, 0.5f);
}

void VocabTeachingLive::OnPointerClick(PointerEvent&) {
  // A click that ends a drag is not a tap.
  if (!hasDraged_) ClickAction();
}

}  // namespace nimbra

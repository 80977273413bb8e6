#include "nimbra/lesson/parts/ColouringPicture.h"

#include "engine/core/Fields.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Ease.h"
#include "nimbra/lesson/parts/BrushStrokes.h"

namespace nimbra {
namespace {

constexpr float kNearlyAll = 0.93f;

}  // namespace

void ColouringPicture::Describe(Fields& fields) {
  fields("LineImage", LineImage)("CartoonImage", CartoonImage)("Colours", Colours);
  fields("Strokes", Optional(Strokes))("Glints", Glints);
}

void ColouringPicture::Clear() {
  LineImage->Clear();
  CartoonImage->Clear();
}

// The half that can't be seen is hidden, and so holds no texture.
void ColouringPicture::SetMask(float share) {
  share_ = std::clamp(share, 0.0f, 1.0f);
  if (Strokes) Strokes->Share = share_;
  Colours->alpha = Strokes ? 1 : share_;
  Colours->object->SetActive(share_ > 0);
  Glints->SetActive(share_ > 0);
  LineImage->object->SetActive(share_ < 1);
}

// Painting takes all that time. Else most of them come at once, so that the picture doesn't stay
// pale for long. Then its word moves.
Routine ColouringPicture::ColourIn(float seconds) {
  if (Strokes) co_return co_await Over(seconds, [this](float share) { SetMask(share); });
  bool moves = false;
  co_await Over(seconds, [this, &moves](float share) {
    SetMask(Eased(Ease::OutExpo, share));
    if (share_ >= kNearlyAll && !std::exchange(moves, true)) Wake();
  });
}

void ColouringPicture::Wake() {
  if (CartoonImage->Word() < 0) return;
  CartoonImage->Show(CartoonImage->Word());
  CartoonImage->Loop();
}

}  // namespace nimbra

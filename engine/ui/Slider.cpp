/*
 * Keeps a value from 0 to 1 and shows it through anchors or an image's fill. Press and drag reach
 * SetValue through Follow; it stores and shows a new value before the listeners hear of it.
 */
#include "engine/ui/Slider.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"

namespace engine {
namespace {

void AnchorBetween(SceneObject& object, float left, float right) {
  object.SetAnchors({left, object.AnchorMin().y}, {right, object.AnchorMax().y});
}

}  // namespace

Slider::Slider() {
  pressedScale = 1;
  lockedTint = kWhite;  // locked, it is a progress bar
}

void Slider::Describe(Fields& fields) {
  Control::Describe(fields);
  fields("value", value_)("fill", Optional(fill))("handle", Optional(handle))("onValueChanged",
                                                                              onValueChanged);
}

void Slider::SetValue(float value) {
  // A track without width can give 0 / 0. NaN also differs from itself, so it would pass the
  // comparison below each time.
  value = std::isnan(value) ? 0 : Clamp01(value);
  if (std::exchange(value_, value) == value) return;
  ShowValue();
  onValueChanged(value);
}

void Slider::OnPointerDown(PointerEvent& event) {
  Control::OnPointerDown(event);
  Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
  const std::optional<Vec2> point = event.LocalPoint(*object);
  const Rect track = object->LocalRect();
  // On a track from -100 to 100, a point at 50 gives 150 / 200 = 0.75.
  if (point && IsInteractable()) SetValue((point->x - track.min.x) / track.Size().x);
}

void Slider::ShowValue() {
  if (handle) AnchorBetween(*handle, value_, value_);
  if (!fill) return;
  if (Image* image = fill->Get<Image>(); image && image->fill != Image::Fill::None) {
    image->fillAmount = value_;
  } else {
    AnchorBetween(*fill, 0, value_);
  }
}

}  // namespace engine

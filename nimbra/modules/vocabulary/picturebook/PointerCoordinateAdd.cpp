/*
 * Takes the taps on a picture book page and places the finger that points at the word's thing.
 * SetMask decides whether presses reach it at all, and ClickAction passes them on as shares of the
 * page. GetPointInDis is a second way to find a tap, by its distance from the finger, and relies
 * on SetPos having placed it.
 */
#include "nimbra/modules/vocabulary/picturebook/PointerCoordinateAdd.h"

#include "engine/core/Fields.h"
#include "engine/draw/Image.h"
#include "nimbra/lesson/book/PageFinger.h"
#include "nimbra/lesson/book/PageWords.h"

namespace nimbra {
namespace {

constexpr float kReach = 150;

}  // namespace

void PointerCoordinateAdd::Describe(Fields& fields) { fields("Finger", Finger); }

void PointerCoordinateAdd::SetMask(std::shared_ptr<Texture> mask) {
  Image& image = *object->Get<Image>();
  image.hitThreshold = 0.5f;
  image.raycast = mask != nullptr;
  image.sprite = Sprite::Of(std::move(mask));
}

void PointerCoordinateAdd::OnPointerDown(PointerEvent& event) {
  if (const std::optional<Vec2> point = event.LocalPoint(*object))
    ClickAction(SharesOfPage(*object, *point));
}

Vec3 PointerCoordinateAdd::GetPosInPage(float xpercent, float ypercent) const {
  return PlaceOnPage(*object, {xpercent, ypercent});
}

void PointerCoordinateAdd::SetPos(Vec2 position, Vec2 pageSize) {
  Finger->object->SetLocalPosition(PlaceOnPage(*object, position / pageSize));
}

Vec3 PointerCoordinateAdd::PointPos() const { return Finger->object->LocalPosition(); }

void PointerCoordinateAdd::ShowFinger() { Finger->Blink(6); }

void PointerCoordinateAdd::HidFinger() { Finger->Hide(); }

bool PointerCoordinateAdd::GetPointInDis(Vec2 screenPoint) const {
  const PointerEvent touch{.position = screenPoint};
  const std::optional<Vec2> point = touch.LocalPoint(*object);
  // A touch exactly 150 away still counts: with the finger at (100, 0), a touch at (190, 120) is
  // 90 and 120 off, which makes 150.
  return point && glm::distance(Vec3(*point, 0), PointPos()) <= kReach;
}

}  // namespace nimbra

/*
 * Moves a draggable letter by itself: both flights take half a second in the parent's space and
 * keep CanDrag off until they end.
 */
#include "nimbra/games/letters/LetterTile.h"

#include "engine/core/Fields.h"
#include "engine/draw/Graphic.h"
#include "engine/ui/Text.h"
#include "nimbra/props/Hop.h"
#include "nimbra/props/Pulse.h"

namespace nimbra {
namespace {

constexpr float kMoveSeconds = 0.5f;

}  // namespace

void LetterTile::Describe(Fields& fields) {
  Drag_LV::Describe(fields);
  fields("text", Optional(text))("Halo", Halo);
}

void LetterTile::FindText() {
  if (!text) text = object->FindBelow<Text>();
}

void LetterTile::DyeHalo(Color color) const {
  if (Halo) Halo->object->Get<Graphic>()->color = color;
}

// The letter gets the inverse rotation, so the two cancel. Needs `text`: where the scene leaves it
// unset, FindText must run first.
void LetterTile::Turn(Quat rotation) {
  object->SetLocalRotation(rotation);
  text->object->SetLocalRotation(glm::inverse(rotation));
}

Routine LetterTile::FallTo(Vec3 place, float scale, Ease across, Ease down) {
  CanDrag = false;
  Turn(kNoRotation);
  const Vec3 start = object->LocalPosition(), size = object->LocalScale();
  // Each axis has its own easing, which bends the path: even across and ever faster down makes an
  // arc.
  co_await Over(kMoveSeconds, [&](float share) {
    object->SetLocalPosition({Lerp(start.x, place.x, Eased(across, share)),
                              Lerp(start.y, place.y, Eased(down, share)), 0});
    object->SetLocalScale(Lerp(size, Vec3(scale), share));
  });
  CanDrag = true;
}

Routine LetterTile::HopTo(Vec3 place) {
  CanDrag = false;
  const Vec3 start = object->LocalPosition();
  co_await Over(kMoveSeconds,
                [&](float share) { object->SetLocalPosition(OnHop(start, place, share)); });
  // Ends exactly on the place, whatever the curve gave last.
  object->SetLocalPosition(place);
  CanDrag = true;
}

}  // namespace nimbra

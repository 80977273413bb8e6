#include "nimbra/props/EndlessStrip.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/FitToScreen.h"

namespace nimbra {

void EndlessStrip::Describe(Fields& fields) {
  fields("Tiles", Tiles)("Vertical", Vertical)("Pitch", Pitch)("Speed", Speed);
  fields("Repeats", Repeats);
}

void EndlessStrip::OnStart() {
  if (Repeats) FitToScreen(this, [this] { Repeat(); });
}

float EndlessStrip::PitchOf(const SceneObject& tile) const {
  return Pitch > 0 ? Pitch : tile.Size()[Vertical];
}

// Once more on either side, which is enough for any screen.
void EndlessStrip::Repeat() {
  const std::vector<SceneObject*> tiles = object->Children();
  const float pitch = PitchOf(*tiles.at(0)), length = pitch * tiles.size();
  if (object->Parent()->Size()[Vertical] <= length - pitch) return;
  const Vec3 step = Vertical ? Vec3(0, length, 0) : Vec3(length, 0, 0);
  for (const SceneObject* tile : tiles)
    for (const float side : {-1, 1})
      tile->Clone(object)->SetLocalPosition(tile->LocalPosition() + side * step);
}

void EndlessStrip::Advance(float distance) {
  if (distance == 0) return;
  const int axis = Vertical ? 1 : 0;
  const Vec3 along = Vertical ? Vec3(0, 1, 0) : Vec3(1, 0, 0);
  Shift(object, along * distance * object->LocalScale());

  const std::vector<SceneObject*> tiles =
      Tiles.empty() ? object->Children() : std::vector<SceneObject*>(Tiles.begin(), Tiles.end());
  if (tiles.empty()) return;
  const float pitch = PitchOf(*tiles[0]);
  scrolled_ += distance;
  while (pitch > 0 && std::abs(scrolled_) >= pitch) {
    const float step = std::copysign(pitch, scrolled_);
    scrolled_ -= step;
    SceneObject* foremost = std::ranges::max(
        tiles, {}, [&](const SceneObject* tile) { return tile->LocalPosition()[axis] * step; });
    foremost->SetLocalPosition(foremost->LocalPosition() - along * step * float(tiles.size()));
    Wrapped(foremost);
  }
}

}  // namespace nimbra

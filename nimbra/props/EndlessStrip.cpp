#include "nimbra/props/EndlessStrip.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {

void EndlessStrip::Describe(Fields& fields) {
  fields("Tiles", Tiles)("Vertical", Vertical)("Pitch", Pitch)("Speed", Speed);
}

void EndlessStrip::Advance(float distance) {
  if (distance == 0) return;
  const int axis = Vertical ? 1 : 0;
  const Vec3 along = Vertical ? Vec3(0, 1, 0) : Vec3(1, 0, 0);
  Shift(object, along * distance * object->LocalScale());

  const std::vector<SceneObject*> tiles =
      Tiles.empty() ? object->Children() : std::vector<SceneObject*>(Tiles.begin(), Tiles.end());
  if (tiles.empty()) return;
  const float pitch = Pitch > 0 ? Pitch : tiles[0]->Size()[axis];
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

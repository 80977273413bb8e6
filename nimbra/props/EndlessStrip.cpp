#include "nimbra/props/EndlessStrip.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/FitToScreen.h"

namespace nimbra {
namespace {

// Gives what rounding has swallowed of the way.
float Push(SceneObject& object, int axis, float way) {
  Vec3 place = object.LocalPosition();
  const float from = place[axis];
  place[axis] += way;
  object.SetLocalPosition(place);
  return way - (object.LocalPosition()[axis] - from);
}

}  // namespace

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

// The strip may run for hours, and the farther it has come, the more each step is rounded. What
// that swallows goes into the next one.
void EndlessStrip::Advance(float distance) {
  if (distance == 0) return;
  const int axis = Vertical ? 1 : 0;
  const float scale = object->LocalScale()[axis];
  swallowed_ = Push(*object, axis, distance * scale + swallowed_);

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
    const float count = tiles.size();  // each tile swallows the same in its turn
    swallowed_ += Push(*foremost, axis, -step * count) * scale / count;
    Wrapped(foremost);
  }
}

}  // namespace nimbra

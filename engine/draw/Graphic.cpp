/*
 * Gives graphics their common fields, a press test by rectangle, and a way to fit a shape into the
 * object.
 */
#include "engine/draw/Graphic.h"

#include "engine/core/Fields.h"
#include "engine/draw/Texture.h"

namespace engine {

void Graphic::Describe(Fields& fields) {
  fields("color", color)("raycast", raycast);
  fields.Choice("blend", material.blend, {"normal", "additive", "multiply", "screen"});
  fields("uvOffset", material.uvOffset);
  fields("holeCenter", material.holeCenter)("holeRadius", material.holeRadius);
  fields("holeSoftness", material.holeSoftness);
  fields("highlight", material.highlight)("dimming", material.dimming);
}

bool Graphic::Covers(Vec2 point) const { return object->LocalRect().Contains(point); }

Rect Graphic::RectShapedLike(Vec2 size) const {
  if (size.x <= 0 || size.y <= 0) return object->LocalRect();
  // An object of 200 by 100 and a shape of 50 by 50 give 4 and 2. The smaller one fits both ways:
  // 100 by 100, from -50 to 50 around a central pivot.
  const Vec2 scale = object->Size() / size;
  size *= std::min(scale.x, scale.y);
  return {-size * object->Pivot(), size * (1.0f - object->Pivot())};
}

}  // namespace engine

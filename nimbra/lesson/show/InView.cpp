/*
 * Filters a module's shown graphics by opacity, size and sideways position, and returns them as
 * upright rectangles in the area's units. Height on the screen plays no part in the choice.
 */
#include "nimbra/lesson/show/InView.h"

#include "engine/draw/Graphic.h"

namespace nimbra {
namespace {

constexpr float kSmall = 100;
constexpr float kScenery = 0.9f;  // of the area's width

}  // namespace

std::vector<Rect> ThingsInView(SceneObject& module, const SceneObject& area, float beyond,
                               const SceneObject* except) {
  const float width = area.Size().x;
  std::vector<Rect> things;
  for (const Graphic* graphic : module.FindAllBelow<Graphic>(Among::Shown)) {
    const SceneObject& thing = *graphic->object;
    if (except && thing.IsWithin(except)) continue;
    const Vec2 size = thing.Size() * Vec2(thing.WorldScale() / area.WorldScale());
    // In an area 1280 wide, whatever is wider than 1152 is scenery.
    if (graphic->color.a < 0.1f || std::min(size.x, size.y) < kSmall || size.x > kScenery * width)
      continue;
    // Taken from the rectangle's centre, as the object's own position depends on its pivot.
    const Vec2 middle = Vec2(area.ToLocal(thing.ToWorld(Vec3(thing.LocalRect().Center(), 0))));
    if (std::abs(middle.x) < width / 2 + beyond)
      things.push_back({middle - size / 2.0f, middle + size / 2.0f});
  }
  return things;
}

}  // namespace nimbra

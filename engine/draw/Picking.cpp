/*
 * Finds what a press hits by walking the gathered scenery backwards, since what is drawn last lies
 * on top. For a canvas the screen point becomes a ray, which is brought into a graphic's plane
 * and, if the graphic covers that point, checked against its masks.
 */
#include "engine/draw/Picking.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Graphic.h"

namespace engine {
namespace {

// Where a ray meets an object's plane, in its own space; nothing if it is flattened or edge on.
std::optional<Vec2> Pierce(const Ray& ray, const Mat4& toWorld) {
  // Solves origin + t * direction = position + x * X axis + y * Y axis for x, y and t, and drops
  // t.
  const glm::mat3 axes(Vec3(toWorld[0]), Vec3(toWorld[1]), -ray.direction);
  if (!std::isnormal(glm::determinant(axes))) return {};
  return Vec2(glm::inverse(axes) * (ray.origin - Vec3(toWorld[3])));
}

bool PassesMasks(const Scenery& scenery, int index, const Ray& ray) {
  if (index == Scenery::kUnmasked) return true;
  // Goes from the innermost mask outwards; one miss is enough to fail.
  const Scenery::MaskItem& mask = scenery.masks[index];
  const std::optional<Vec2> point = Pierce(ray, mask.placing.toWorld);
  return point && mask.object->LocalRect().Contains(*point) &&
         PassesMasks(scenery, mask.placing.mask, ray);
}

}  // namespace

Graphic* GraphicAt(Vec2 screen, const Scenery& scenery) {
  for (auto sheet = scenery.sheets.rbegin(); sheet != scenery.sheets.rend(); ++sheet) {
    const View view = sheet->canvas->GetView();
    if ((sheet->camera && sheet->camera->target) || !view.pixels.Contains(screen)) continue;
    const Ray ray = view.ScreenRay(screen);
    for (auto item = sheet->items.rbegin(); item != sheet->items.rend(); ++item) {
      const auto& [graphic, placing] = *item;
      if (!graphic->raycast || !placing.raycast) continue;
      const std::optional<Vec2> point = Pierce(ray, placing.toWorld);
      if (point && graphic->Covers(*point) && PassesMasks(scenery, placing.mask, ray)) {
        return graphic;
      }
    }
  }
  return nullptr;
}

}  // namespace engine

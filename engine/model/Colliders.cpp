/*
 * Finds where rays enter boxes, and through which points of the screen a box can be hit.
 * PointsInSight sends rays through candidate points with Raycast, which asks the Distance of each
 * shown, live box and keeps the nearest. Poses are settled before matrices are read.
 */
#include "engine/model/Colliders.h"

#include <limits>

#include "engine/core/Fields.h"
#include "engine/core/World.h"
#include "engine/model/Poser.h"

namespace engine {

void BoxCollider::Describe(Fields& fields) { fields("center", center)("extent", extent); }

void SphereCollider::Describe(Fields& fields) { fields("radius", radius); }

std::optional<float> BoxCollider::Distance(const Ray& ray) const {
  const Mat4 toWorld = object->WorldMatrix();
  if (glm::determinant(toWorld) == 0) return {};
  // The direction is not brought back to unit length in the box's space, so distances still count
  // in lengths of the world's direction, whatever the object's scale.
  const Mat4 toLocal = glm::inverse(toWorld);
  const Vec3 origin = Vec3(toLocal * Vec4(ray.origin, 1)) - center;
  const Vec3 direction = toLocal * Vec4(ray.direction, 0);

  // The stretch of the ray that lies between each pair of sides.
  float enters = std::numeric_limits<float>::lowest();
  float leaves = std::numeric_limits<float>::max();
  for (int axis = 0; axis < 3; ++axis) {
    const float half = std::abs(extent[axis]) / 2;
    // Such a ray never crosses these two sides, and has no stretch to divide out.
    if (direction[axis] == 0) {
      if (std::abs(origin[axis]) > half) return {};
      continue;
    }
    // With half 1, origin -5 and direction 1 the middle is at 5, and the stretch runs from 4 to 6.
    const float middle = -origin[axis] / direction[axis];
    enters = std::max(enters, middle - half / std::abs(direction[axis]));
    leaves = std::min(leaves, middle + half / std::abs(direction[axis]));
  }
  return enters >= 0 && enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::optional<RayHit> Raycast(const Ray& ray, float reach) {
  SettlePoses();
  std::optional<RayHit> nearest;
  for (SceneObject* root : World::Current().Roots()) {
    for (BoxCollider* box : root->FindAllBelow<BoxCollider>(Among::Shown)) {
      const std::optional<float> distance = box->IsLive() ? box->Distance(ray) : std::nullopt;
      if (!distance || *distance > reach) continue;
      // From here on only a box as near or nearer can win.
      reach = *distance;
      nearest = {box, reach, ray.origin + ray.direction * reach};
    }
  }
  return nearest;
}

std::vector<Vec2> PointsInSight(const BoxCollider& box) {
  // Zero stands first so that the middle is tried first.
  constexpr float kProbes[] = {0, -0.4f, 0.4f};  // in shares of the box, from its middle
  SettlePoses();
  const View view = ViewOf(*box.object);
  std::vector<Vec2> points;
  for (const float z : kProbes) {
    for (const float y : kProbes) {
      for (const float x : kProbes) {
        const Vec2 point =
            view.WorldToScreen(box.object->ToWorld(box.center + box.extent * Vec3(x, y, z)));
        if (!view.pixels.Contains(point)) continue;
        const auto hit = Raycast(view.ScreenRay(point), std::numeric_limits<float>::max());
        if (hit && hit->collider == &box) points.push_back(point);
      }
    }
  }
  return points;
}

}  // namespace engine

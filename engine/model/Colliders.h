#pragma once

#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/draw/View.h"

namespace engine {

// A box that rays can hit, in its object's units.
class BoxCollider final : public Component {
 public:
  void Describe(Fields& fields) override;

  Vec3 center{0};
  Vec3 extent{1};  // from side to side

  // How far along the ray it is entered; a ray that starts inside does not hit it.
  std::optional<float> Distance(const Ray& ray) const;
};

// A ball that spring bones stay out of, in its object's units.
class SphereCollider final : public Component {
 public:
  void Describe(Fields& fields) override;

  float radius = 0.5f;
};

struct RayHit {
  Ref<BoxCollider> collider;
  float distance = 0;
  Vec3 point{0};
};

// The nearest live box on the ray, within `reach` world units.
std::optional<RayHit> Raycast(const Ray& ray, float reach);
// The points of the screen at which that box is the nearest; a few of them, its middle first.
std::vector<Vec2> PointsInSight(const BoxCollider& box);

}  // namespace engine

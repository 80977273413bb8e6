/*
 * Converts points between world, viewport and screen, and finds the view that shows an object. The
 * screen methods build on the viewport ones, and `ScreenToLocal` goes through `ScreenToPlane` and
 * `ScreenRay`. Depth is passed along as eye distance, which lets a point be turned back into the
 * world.
 */
#include "engine/draw/View.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Scenery.h"

namespace engine {
namespace {

constexpr float kOverlayHeight = 10;
constexpr float kOverlayDistance = 100;
constexpr float kEdgeOn = 1e-5f;

}  // namespace

Vec3 View::WorldToViewport(Vec3 world) const {
  const Vec4 eye = worldToEye * Vec4(world, 1);
  const Vec4 clip = projection * eye;
  // Maps -1..1 to 0..1. The guard avoids dividing by a zero `w`.
  return {Vec2(clip) / (clip.w != 0 ? clip.w : 1) * 0.5f + 0.5f, eye.z};
}

Vec3 View::WorldToScreen(Vec3 world) const {
  const Vec3 viewport = WorldToViewport(world);
  return {pixels.min + Vec2(viewport) * pixels.Size(), viewport.z};
}

Vec3 View::ViewportToWorld(Vec3 viewport) const {
  // Undoes the perspective division with the `w` of that depth. With `w` 10 and a projection scale
  // of 2, viewport x 0.75 becomes 0.5 and then 2.5. Only the scales are undone, so the projection
  // must be centred on the eye's axis.
  const float w = (projection * Vec4(0, 0, viewport.z, 1)).w;
  const Vec2 eye = (Vec2(viewport) * 2.0f - 1.0f) * w / Vec2(projection[0].x, projection[1].y);
  return glm::inverse(worldToEye) * Vec4(eye, viewport.z, 1);
}

Vec3 View::ScreenToWorld(Vec3 screen) const {
  return ViewportToWorld({(Vec2(screen) - pixels.min) / glm::max(pixels.Size(), 1.0f), screen.z});
}

Ray View::ScreenRay(Vec2 screen) const {
  const Vec3 origin = ScreenToWorld({screen, 0});
  return {origin, glm::normalize(ScreenToWorld({screen, 1}) - origin)};
}

std::optional<Vec3> View::ScreenToPlane(const SceneObject& object, Vec2 screen) const {
  const Ray ray = ScreenRay(screen);
  const Vec3 normal = object.Rotation() * Vec3(0, 0, 1);
  const float approach = glm::dot(ray.direction, normal);
  if (std::abs(approach) < kEdgeOn) return {};
  // The distance along the ray may be negative, so the point can lie behind the ray's origin.
  return ray.origin + ray.direction * (glm::dot(object.Position() - ray.origin, normal) / approach);
}

std::optional<Vec2> View::ScreenToLocal(const SceneObject& object, Vec2 screen) const {
  const std::optional<Vec3> world = ScreenToPlane(object, screen);
  if (!world) return {};
  return Vec2(object.ToLocal(*world));
}

View OverlayView() {
  const Vec2 screen = Stage::Current().ScreenSize();
  // The width follows the screen's shape: 1920 x 1080 gives half extents of about 8.9 and 5.
  const Vec2 half = screen / screen.y * (kOverlayHeight / 2);
  // The eye stands 100 before the origin and sees depths 0 to 200, so world z from -100 to 100
  // fits.
  return {glm::translate(Mat4(1), {0, 0, kOverlayDistance}),
          glm::orthoLH(-half.x, half.x, -half.y, half.y, 0.0f, 2 * kOverlayDistance),
          {Vec2(0), screen}};
}

View ViewOf(const SceneObject& object) {
  if (const Canvas* canvas = object.FindAbove<Canvas>()) return canvas->GetView();
  const Camera* topmost = nullptr;
  // Cameras come in rising depth, so the last match is the topmost. This gathers the whole scene
  // anew at each call.
  for (const Scenery scenery; const Camera* camera : scenery.cameras) {
    if (camera->layers.Has(object.layer)) topmost = camera;
  }
  return topmost ? topmost->GetView() : OverlayView();
}

}  // namespace engine

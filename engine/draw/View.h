#pragma once

#include <optional>

#include "engine/core/Math.h"

namespace engine {

class SceneObject;

struct Ray {
  Vec3 origin{0};
  Vec3 direction{0, 0, 1};  // of length 1
};

// How the world falls onto the screen at one moment. Screen points are pixels from the bottom left,
// viewport points are shares of `pixels`; the z of both is the distance in front of the viewer.
struct View {
  Mat4 worldToEye{1};  // the eye looks along +z
  Mat4 projection{1};
  Rect pixels;

  Vec3 WorldToViewport(Vec3 world) const;
  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ViewportToWorld(Vec3 viewport) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Ray ScreenRay(Vec2 screen) const;

  // Where a screen point lies on the plane of an object's rectangle, inside it or not; nothing
  // when the plane is seen edge on.
  std::optional<Vec3> ScreenToPlane(const SceneObject& object, Vec2 screen) const;  // world
  std::optional<Vec2> ScreenToLocal(const SceneObject& object, Vec2 screen) const;
};

// The whole screen, 10 world units high around the origin: for what has no camera.
View OverlayView();

// The view that shows an object: its canvas's, else that of the topmost camera for its layer.
View ViewOf(const SceneObject& object);

}  // namespace engine

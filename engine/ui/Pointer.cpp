/*
 * Finds where the pointer's screen position falls on an object's plane, asking the view that
 * belongs to that object.
 */
#include "engine/ui/Pointer.h"

#include "engine/draw/View.h"

namespace engine {

std::optional<Vec3> PointerEvent::WorldPoint(const SceneObject& plane) const {
  return ViewOf(plane).ScreenToPlane(plane, position);
}

std::optional<Vec2> PointerEvent::LocalPoint(const SceneObject& plane) const {
  return ViewOf(plane).ScreenToLocal(plane, position);
}

}  // namespace engine

/*
 * Turns a camera's settings into a view: `GetView` joins the placement of its object with
 * `Projection`, which needs `Aspect`, which in turn needs `PixelRect`. Nothing is stored between
 * calls, so a changed field, target or screen size counts from the next call on.
 */
#include "engine/draw/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/RenderTexture.h"
#include "engine/screen/Screen.h"

namespace engine {

void ReadField(LayerMask& value, std::string_view text, const FieldContext&) {
  value = {};
  if (text == "all") return;
  value.bits = 0;
  for (std::string_view name : SplitList(text)) {
    const int layer = LayerNamed(std::string(name));
    if (layer < 0) throw std::runtime_error("there is no layer " + std::string(name));
    value.bits |= LayerMask::Only(layer).bits;
  }
}

void Camera::Describe(Fields& fields) {
  fields("orthographic", orthographic)("height", height)("fieldOfView", fieldOfView);
  fields("narrowestAspect", narrowestAspect)("nearPlane", nearPlane)("farPlane", farPlane);
  fields("depth", depth)("viewport", viewport)("layers", layers);
  fields("background", background)("oversampling", oversampling);
}

Rect Camera::PixelRect() const {
  const Vec2 whole = target ? target->Size() : Stage::Current().ScreenSize();
  const Vec2 min = glm::clamp(Vec2(viewport), 0.0f, 1.0f);
  // The width is added to the left edge before that is clamped: a viewport from -0.25 with a width
  // of 0.5 ends at 0.25. The lower bound `min` keeps a negative width from turning the rectangle
  // inside out.
  const Vec2 max = glm::clamp(Vec2(viewport) + Vec2(viewport.z, viewport.w), min, Vec2(1));
  return {glm::round(min * whole), glm::round(max * whole)};
}

float Camera::Aspect() const {
  const Vec2 size = glm::max(PixelRect().Size(), 1.0f);
  return size.x / size.y;
}

Mat4 Camera::Projection() const {
  const float aspect = Aspect();
  // With a `narrowestAspect` of 1.6, an aspect of 0.8 gives 2: a height of 10 becomes 20, and the
  // width stays 16.
  const float taller = std::max(narrowestAspect / aspect, 1.0f);
  if (orthographic) {
    const Vec2 half = Vec2(aspect, 1) * (taller * height / 2);
    return glm::orthoLH(-half.x, half.x, -half.y, half.y, nearPlane, farPlane);
  }
  // What is seen grows with the tangent of half the angle, not with the angle.
  const float angle = 2 * std::atan(taller * std::tan(glm::radians(fieldOfView) / 2));
  return glm::perspectiveLH(angle, aspect, nearPlane, farPlane);
}

View Camera::GetView() const {
  return {glm::translate(glm::mat4_cast(glm::conjugate(object->Rotation())), -object->Position()),
          Projection(), PixelRect()};
}

}  // namespace engine

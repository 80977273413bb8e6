/*
 * Draws a texture, or the part of it that `uvRect` names, as a single quad tinted by `color`.
 */
#include "engine/draw/RawImage.h"

#include "engine/core/Fields.h"

namespace engine {

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("texture", texture)("uvRect", uvRect)("preserveAspect", preserveAspect);
}

// A mirroring `uvRect` has a negative extent, so the absolute value counts: 200 pixels at width
// -0.5 give 100.
Vec2 RawImage::NativeSize() const {
  return texture ? Vec2(texture->Size()) * glm::abs(Vec2(uvRect.z, uvRect.w)) : object->Size();
}

void RawImage::BuildMesh(Mesh& mesh) {
  const Vec2 topLeft(uvRect);
  mesh.Use(texture);
  mesh.AddQuad(preserveAspect ? RectShapedLike(NativeSize()) : object->LocalRect(),
               {topLeft, topLeft + Vec2(uvRect.z, uvRect.w)}, color);
}

}  // namespace engine

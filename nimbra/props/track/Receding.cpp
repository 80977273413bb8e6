/*
 * Shrinks each picture of a mesh towards the middle of its lower edge, so that its top stays at or
 * below the horizon while its foot is below it.
 */
#include "nimbra/props/track/Receding.h"

#include <algorithm>
#include <span>

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr size_t kCorners = 4;  // of a picture

}  // namespace

void Receding::Describe(Fields& fields) { fields("Horizon", Horizon); }

void Receding::Modify(Mesh& mesh) {
  const float horizon = object->ToLocal(Horizon->Position()).y;
  for (size_t first = 0; first + kCorners <= mesh.vertices.size(); first += kCorners) {
    const std::span picture = std::span(mesh.vertices).subspan(first, kCorners);
    Rect box{Vec2(picture[0].position), Vec2(picture[0].position)};
    for (const Vertex& corner : picture) {
      box.min = glm::min(box.min, Vec2(corner.position));
      box.max = glm::max(box.max, Vec2(corner.position));
    }
    const Vec3 foot{box.Center().x, box.min.y, 0};
    // A picture from y = 0 to 100 under a horizon at 60 gets a share of 0.6, so its top lands on
    // 60. Wholly below, it keeps its size; with its foot at the horizon or beyond, it shrinks to a
    // point.
    const float share = std::clamp((horizon - foot.y) / box.Size().y, 0.0f, 1.0f);
    for (Vertex& corner : picture) corner.position = Lerp(foot, corner.position, share);
  }
}

}  // namespace nimbra

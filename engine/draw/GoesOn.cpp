/*
 * Replaces the single quad of a picture with a grid of quads that reaches the edges of the parent.
 * `Modify` takes the area from `Reach`, has each axis split into strips, and crosses the columns
 * with the rows.
 */
#include "engine/draw/GoesOn.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/SceneObject.h"

namespace engine {
namespace {

constexpr float kSlack = 0.5f;      // a narrower gap is none
constexpr size_t kMostStrips = 32;  // nobody sees more of them

// A part of the picture along one axis: where its ends lie, and what they show.
struct Strip {
  float from, to;
  float uvFrom, uvTo;
};

// Adds what lies between the end of the last strip and an edge, which may be on either side.
void GoOn(std::vector<Strip>& strips, Strip last, float edge, GoesOn::Way way) {
  while (std::abs(edge - last.to) > kSlack && strips.size() < kMostStrips) {
    // A picture from 0 to 100 with uv 0 to 1 and an edge at 250: mirrored, it adds 100 to 200 with
    // uv 1 to 0, then 200 to 250 with uv 0 to 0.5, so the uv never jumps at a seam. Plain, one
    // strip from 100 to 250 repeats uv 1 and ends the loop.
    const float length = last.to - last.from, share = std::min((edge - last.to) / length, 1.0f);
    last = way == GoesOn::Way::Plain ? Strip{last.to, edge, last.uvTo, last.uvTo}
                                     : Strip{last.to, last.to + share * length, last.uvTo,
                                             Lerp(last.uvTo, last.uvFrom, share)};
    strips.push_back(last);
  }
}

std::vector<Strip> StripsBetween(float low, float high, Strip picture, GoesOn::Way below,
                                 GoesOn::Way above) {
  std::vector<Strip> strips{picture};
  GoOn(strips, picture, high, above);
  // With its ends swapped, the picture goes on downwards in the same loop: length and distance are
  // both negative, so the share stays positive.
  GoOn(strips, {picture.to, picture.from, picture.uvTo, picture.uvFrom}, low, below);
  return strips;
}

}  // namespace

void GoesOn::Describe(Fields& fields) {
  fields.Choice("above", above, {"plain", "mirrored"});
  fields.Choice("below", below, {"plain", "mirrored"});
}

Rect GoesOn::Reach() const {
  const SceneObject& around = *object->Parent();
  const Rect room = around.LocalRect(), own = object->LocalRect();
  const Vec2 a = object->ToLocal(around.ToWorld(Vec3(room.min, 0)));
  const Vec2 b = object->ToLocal(around.ToWorld(Vec3(room.max, 0)));
  // The corners may have changed sides, as under a negative scale, hence the minimum and maximum
  // of both. With `own` included, a picture larger than its parent is not cut. The object must
  // have a parent.
  return {glm::min(own.min, glm::min(a, b)), glm::max(own.max, glm::max(a, b))};
}

void GoesOn::Modify(Mesh& mesh) {
  constexpr size_t kCorners = 4;
  // Only a single quad can go on. A mesh of several, such as a sliced image, stays as it is.
  if (mesh.vertices.size() != kCorners) return;
  // Opposite corners, copied because the vertices are cleared before these are used.
  const Vertex low = mesh.vertices[0], high = mesh.vertices[2];
  const Rect reach = Reach();
  const auto columns = StripsBetween(reach.min.x, reach.max.x,
                                     {low.position.x, high.position.x, low.uv.x, high.uv.x},
                                     Way::Mirrored, Way::Mirrored);
  const auto rows =
      StripsBetween(reach.min.y, reach.max.y,
                    {low.position.y, high.position.y, low.uv.y, high.uv.y}, below, above);
  mesh.vertices.clear();
  mesh.indices.clear();
  for (const Strip& y : rows) {
    for (const Strip& x : columns) {
      mesh.AddQuad({{x.from, y.from, 0}, {x.uvFrom, y.uvFrom}, low.color},
                   {{x.to, y.from, 0}, {x.uvTo, y.uvFrom}, low.color},
                   {{x.to, y.to, 0}, {x.uvTo, y.uvTo}, low.color},
                   {{x.from, y.to, 0}, {x.uvFrom, y.uvTo}, low.color});
    }
  }
}

}  // namespace engine

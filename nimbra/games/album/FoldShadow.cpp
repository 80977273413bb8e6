/*
 * Cuts the object's rectangle down to a strip 70 units wide beside the line, and shades its
 * corners by their distance.
 */
#include "nimbra/games/album/FoldShadow.h"

namespace nimbra {
namespace {

constexpr float kReach = 70;
constexpr Color kShade{0.17f, 0.2f, 0.3f, 0.24f};

}  // namespace

void FoldShadow::BuildMesh(Mesh& mesh) {
  const Rect page = object->LocalRect();
  std::vector<Vertex> band;
  for (const Vec2 corner : {page.min, {page.max.x, page.min.y}, page.max, {page.min.x, page.max.y}})
    band.push_back({.position = Vec3(corner, 0)});
  CutAlong(band, point, away);
  CutAlong(band, point + away * kReach, -away);

  for (Vertex& corner : band) {
    // A true distance only while `away` has length 1; at 35 the alpha is half, 0.12.
    const float distance = glm::dot(Vec2(corner.position) - point, away);
    corner.color = Lerp(kShade, kShade.WithAlpha(0), distance / kReach);
  }
  if (band.size() >= 3) mesh.AddPolygon(band);
}

}  // namespace nimbra

/*
 * Splits every triangle of the mesh along the fold, keeps what lies inside it and draws the last
 * pixel before the edge as a separate, fading rim.
 */
#include "nimbra/games/album/FoldCut.h"

namespace nimbra {

void FoldCut::Modify(Mesh& mesh) {
  if (!Fold || !object->IsWithin(Fold)) return;
  const auto own = [this](Vec3 point) { return Vec2(object->ToLocal(Fold->ToWorld(point))); };
  const Vec2 edge = own(Vec3(0));
  const Vec2 inward = glm::normalize(own({-100, 0, 0}) - edge);
  // At 2 pixels a unit the solid part begins half a unit inside the edge.
  const Vec2 solid = edge + inward / mesh.pixelsPerUnit;

  const Mesh whole = mesh;
  mesh.Clear();
  mesh.pixelsPerUnit = whole.pixelsPerUnit;
  auto part = whole.parts.begin();
  for (size_t first = 0; first + 3 <= whole.indices.size(); first += 3) {
    // Reopens the old parts as their first triangle comes, so that texture and blend stay with it.
    for (; part != whole.parts.end() && part->firstIndex <= first; ++part)
      mesh.Use(part->texture, part->blend);

    std::vector<Vertex> inner;
    for (size_t i = first; i < first + 3; ++i) inner.push_back(whole.vertices[whole.indices[i]]);
    std::vector<Vertex> rim = inner;
    CutAlong(inner, solid, inward);
    CutAlong(rim, solid, -inward);
    CutAlong(rim, edge, inward);
    for (Vertex& corner : rim)
      corner.color.a *= glm::dot(Vec2(corner.position) - edge, inward) * whole.pixelsPerUnit;

    if (inner.size() >= 3) mesh.AddPolygon(inner);
    if (rim.size() >= 3) mesh.AddPolygon(rim);
  }
}

}  // namespace nimbra

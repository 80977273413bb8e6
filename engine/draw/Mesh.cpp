/*
 * Builds lists of triangles: vertices and indices grow together, and parts note from which index
 * on a texture and a blend apply. The shape helpers come down to AddTriangle, with indices counted
 * from where their own vertices begin. CutAlong works apart from the mesh, on corners that
 * AddPolygon can then take.
 */
#include "engine/draw/Mesh.h"

namespace engine {

void Mesh::Use(const std::shared_ptr<Texture>& texture, Blend blend) {
  // Equal settings in a row go on with the same part.
  if (!parts.empty() && parts.back().texture == texture && parts.back().blend == blend) return;
  parts.push_back({indices.size(), texture, blend});
}

uint32_t Mesh::AddVertex(const Vertex& vertex) {
  vertices.push_back(vertex);
  return static_cast<uint32_t>(vertices.size() - 1);
}

void Mesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
  indices.insert(indices.end(), {a, b, c});
}

void Mesh::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
  const auto first = static_cast<uint32_t>(vertices.size());
  vertices.insert(vertices.end(), {a, b, c, d});
  AddTriangle(first, first + 1, first + 2);
  AddTriangle(first, first + 2, first + 3);
}

// Positions grow upwards but `uv` grows downwards, so the bottom corners take `uv.max.y`.
void Mesh::AddQuad(const Rect& rect, const Rect& uv, Color color) {
  AddQuad({{rect.min.x, rect.min.y, 0}, {uv.min.x, uv.max.y}, color},
          {{rect.max.x, rect.min.y, 0}, {uv.max.x, uv.max.y}, color},
          {{rect.max.x, rect.max.y, 0}, {uv.max.x, uv.min.y}, color},
          {{rect.min.x, rect.max.y, 0}, {uv.min.x, uv.min.y}, color});
}

void Mesh::AddPolygon(const std::vector<Vertex>& corners) {
  const auto first = static_cast<uint32_t>(vertices.size());
  vertices.insert(vertices.end(), corners.begin(), corners.end());
  // A fan around the first corner: five corners give (0, 1, 2), (0, 2, 3) and (0, 3, 4); fewer
  // than three give nothing.
  for (uint32_t i = 2; i < corners.size(); ++i) AddTriangle(first, first + i - 1, first + i);
}

void Mesh::Clear() {
  vertices.clear();
  indices.clear();
  parts.clear();
}

void CutAlong(std::vector<Vertex>& polygon, Vec2 point, Vec2 inward) {
  const auto depth = [&](const Vertex& vertex) {
    return glm::dot(Vec2(vertex.position) - point, inward);
  };
  // What stays is put behind what was there, which then goes.
  const size_t count = polygon.size();
  for (size_t i = 0; i < count; ++i) {
    // Copies, since push_back may move the vector's storage.
    const Vertex from = polygon[i], to = polygon[(i + 1) % count];
    const float here = depth(from), there = depth(to);
    if (here > 0) polygon.push_back(from);
    if ((here > 0) == (there > 0)) continue;
    // Depths of 3 and -1 put the cut at 3 / 4 of the way. One depth is above zero and the other is
    // not, so the divisor can't be zero.
    const float share = here / (here - there);
    polygon.push_back(
        {Lerp(from.position, to.position, share), Lerp(from.uv, to.uv, share), from.color});
  }
  polygon.erase(polygon.begin(), polygon.begin() + count);
}

}  // namespace engine

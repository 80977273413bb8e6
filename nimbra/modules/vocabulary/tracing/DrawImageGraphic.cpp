/*
 * Turns a finger's track into a mesh whose border fades out. The raw points stay in `points`; each
 * build rounds a copy of them, then lays down a strip between the two sides and a fan for each
 * cap. Strip and fan both take their vertices from AddEdge, which adds them in pairs, and the
 * index arithmetic relies on that.
 */
#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"

#include "engine/draw/Mesh.h"

namespace nimbra {
namespace {

constexpr float kSoftRim = 2.5f;  // in the picture's units

// The corners come in zigzag order: b and c are the diagonal that both triangles share.
void AddQuad(Mesh& mesh, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  mesh.AddTriangle(a, b, c);
  mesh.AddTriangle(b, c, d);
}

}  // namespace

void DrawImageGraphic::InitDate(float lineWidth, int cornerVertices, Color col) {
  points = ImagePoint(lineWidth, cornerVertices);
  color = col;
}

// Two sides and their soft rims: four vertices for each point of the line.
void DrawImageGraphic::BuildMesh(Mesh& mesh) {
  const ImagePoint line = points.Rounded();
  const std::vector<Vec2>& sides = line.LinePoints;
  for (size_t i = 0; i + 1 < sides.size(); i += 2) {
    const Vec2 middle = (sides[i] + sides[i + 1]) / 2.0f;
    const uint32_t right = AddEdge(mesh, sides[i], middle);
    const uint32_t left = AddEdge(mesh, sides[i + 1], middle);
    // Each pass adds right, right + 1, left = right + 2 and left + 1, so the same corner of the
    // pass before lies four indices back. The first pass has nothing to join.
    if (i == 0) continue;
    AddQuad(mesh, right - 4, left - 4, right, left);
    AddQuad(mesh, right - 4, right - 3, right, right + 1);
    AddQuad(mesh, left - 4, left - 3, left, left + 1);
  }
  for (const ImagePoint::Cap& cap : line.Caps) AddCap(mesh, cap);
}

void DrawImageGraphic::AddCap(Mesh& mesh, const ImagePoint::Cap& cap) const {
  const uint32_t center = mesh.AddVertex({.position = {cap.center, 0}, .color = color});
  for (const Vec2 point : cap.rim) {
    const uint32_t last = AddEdge(mesh, point, cap.center);
    if (last == center + 1) continue;
    mesh.AddTriangle(last - 2, last, center);
    AddQuad(mesh, last - 2, last - 1, last, last + 1);
  }
}

// A vertex near the edge, and one on it, where the colour has faded away.
uint32_t DrawImageGraphic::AddEdge(Mesh& mesh, Vec2 point, Vec2 inside) const {
  // The lower bound avoids a division by zero where the line has no width and both points
  // coincide.
  const Vec2 inward = (inside - point) / std::max(glm::distance(point, inside), 1e-3f);
  const uint32_t full =
      mesh.AddVertex({.position = {point + kSoftRim * inward, 0}, .color = color});
  mesh.AddVertex({.position = {point, 0}, .color = color.WithAlpha(0)});
  return full;
}

}  // namespace nimbra

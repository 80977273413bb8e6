#include "nimbra/modules/vocabulary/tracing/DrawImageGraphic.h"

#include "engine/draw/Mesh.h"

namespace nimbra {

void DrawImageGraphic::InitDate(float lineWidth, int cornerVertices, Color col) {
  points = ImagePoint(lineWidth, cornerVertices);
  color = col;
}

void DrawImageGraphic::BuildMesh(Mesh& mesh) {
  for (size_t i = 0; i < points.LinePoints.size(); ++i) {
    const uint32_t last = AddVertex(mesh, points.LinePoints[i]);
    if (i >= 2) mesh.AddTriangle(last - 2, last - 1, last);
  }
  for (const ImagePoint::Cap& cap : points.Caps) AddCap(mesh, cap);
}

void DrawImageGraphic::AddCap(Mesh& mesh, const ImagePoint::Cap& cap) const {
  const uint32_t center = AddVertex(mesh, cap.center);
  for (const Vec2 point : cap.rim) {
    const uint32_t last = AddVertex(mesh, point);
    if (last > center + 1) mesh.AddTriangle(last - 1, last, center);
  }
}

uint32_t DrawImageGraphic::AddVertex(Mesh& mesh, Vec2 point) const {
  return mesh.AddVertex({.position = {point, 0}, .color = color});
}

}  // namespace nimbra

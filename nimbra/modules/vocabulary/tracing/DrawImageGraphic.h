#pragma once

#include "engine/draw/Graphic.h"
#include "nimbra/modules/vocabulary/tracing/ImagePoint.h"

namespace nimbra {

// A finger's track, as a thick line with round ends and joints. Points are in its object's space.
class DrawImageGraphic : public Graphic {
 public:
  DrawImageGraphic() { raycast = false; }

  void InitDate(float lineWidth, int cornerVertices, Color col);
  void add(Vec2 Pos) { points.AddPoint(Pos); }
  void ClearImage() { points.ClearnPoint(); }

  void BuildMesh(Mesh& mesh) override;

  ImagePoint points;

 private:
  void AddCap(Mesh& mesh, const ImagePoint::Cap& cap) const;
  uint32_t AddEdge(Mesh& mesh, Vec2 point, Vec2 inside) const;
};

}  // namespace nimbra

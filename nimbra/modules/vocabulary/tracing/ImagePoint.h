#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// The outline of a thick line through a growing list of points: its two sides, and a half circle at
// its start and at every further point, which rounds the joints and the end.
class ImagePoint {
 public:
  struct Cap {
    Vec2 center;
    std::vector<Vec2> rim;
  };

  explicit ImagePoint(float lineWidth = 50, int cornerVertices = 5);

  void AddPoint(Vec2 point);
  void ClearnPoint();
  ImagePoint Rounded() const;  // the same line, with its bends made curves

  std::vector<Vec2> Points;
  // Both stay empty until there are two points.
  std::vector<Vec2> LinePoints;  // two for each point
  std::vector<Cap> Caps;         // one for each point

 private:
  void CornerDeal(bool isUp);
  void LineDeal();
  Vec2 SideOf(Vec2 direction) const;  // half the width to its right

  float LineWidth;
  int CornerVertices;
};

}  // namespace nimbra

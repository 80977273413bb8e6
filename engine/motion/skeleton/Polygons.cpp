#include "engine/motion/skeleton/Polygons.h"

#include <numeric>

namespace engine {
namespace {

// Above 0 when `point` lies to the left of the way from a to b.
float Side(Vec2 a, Vec2 b, Vec2 point) {
  return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
}

}  // namespace

std::vector<int> Triangulate(std::span<const Vec2> outline) {
  std::vector<int> left(outline.size());
  std::iota(left.begin(), left.end(), 0);
  float area = 0;
  for (size_t i = 2; i < outline.size(); ++i) area += Side(outline[0], outline[i - 1], outline[i]);
  if (area < 0) std::ranges::reverse(left);

  // Takes off corner after corner that has no other within it, until a whole round finds none.
  std::vector<int> triangles;
  for (size_t at = 0, tried = 0; left.size() >= 3 && tried < left.size(); ++tried) {
    at = (at + 1) % left.size();
    const int ear[] = {left[(at + left.size() - 1) % left.size()], left[at],
                       left[(at + 1) % left.size()]};
    const Vec2 a = outline[ear[0]], b = outline[ear[1]], c = outline[ear[2]];
    const auto within = [&](int corner) {
      const Vec2 p = outline[corner];
      return p != a && p != b && p != c && Side(a, b, p) >= 0 && Side(b, c, p) >= 0 &&
             Side(c, a, p) >= 0;
    };
    if (Side(a, b, c) < 0 || std::ranges::any_of(left, within)) continue;
    triangles.insert(triangles.end(), std::begin(ear), std::end(ear));
    left.erase(left.begin() + at);
    tried = -1;
  }
  return triangles;
}

void CutToTriangle(std::vector<Vertex>& polygon, const std::array<Vec2, 3>& triangle) {
  const float winding = Side(triangle[0], triangle[1], triangle[2]);
  for (int edge = 0; edge < 3; ++edge) {
    const Vec2 along = triangle[(edge + 1) % 3] - triangle[edge];
    CutAlong(polygon, triangle[edge], winding * Vec2(-along.y, along.x));
  }
}

}  // namespace engine

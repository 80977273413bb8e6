/*
 * Builds the outline of a thick line while its points arrive. AddPoint extends the sides and caps
 * by the newest segment alone and leaves the earlier outline as it is. Rounded cuts the bends of
 * the bare points and feeds the result through AddPoint into a new line, so the original keeps its
 * raw track.
 */
#include "nimbra/modules/vocabulary/tracing/ImagePoint.h"

namespace nimbra {
namespace {

constexpr float kNoLength = 1e-5f;
constexpr int kCuts = 2;       // of each bend
constexpr float kBend = 0.6f;  // the cosine of the sharpest; what turns more is a letter's corner

}  // namespace

// At least two rim vertices, because CornerDeal divides by one less than their number.
ImagePoint::ImagePoint(float lineWidth, int cornerVertices)
    : LineWidth(lineWidth), CornerVertices(std::max(cornerVertices, 2)) {}

void ImagePoint::AddPoint(Vec2 point) {
  Points.push_back(point);
  if (Points.size() < 2) return;
  if (Caps.empty()) CornerDeal(true);
  CornerDeal(false);
  LineDeal();
}

void ImagePoint::ClearnPoint() { *this = ImagePoint(LineWidth, CornerVertices); }

ImagePoint ImagePoint::Rounded() const {
  std::vector<Vec2> path = Points;
  for (int cut = 0; cut < kCuts && path.size() > 2; ++cut) {
    std::vector<Vec2> rounder{path.front()};
    for (size_t i = 1; i + 1 < path.size(); ++i) {
      const Vec2 before = path[i] - path[i - 1], after = path[i + 1] - path[i];
      // Turns below about 53 degrees are cut: in (0,0), (100,0), (200,50) the middle point gives
      // way to (75,0) and (125,12.5). A repeated point makes both sides zero and is kept.
      if (glm::dot(before, after) > kBend * glm::length(before) * glm::length(after)) {
        rounder.insert(rounder.end(), {path[i] - before / 4.0f, path[i] + after / 4.0f});
      } else {
        rounder.push_back(path[i]);
      }
    }
    rounder.push_back(path.back());
    path = std::move(rounder);
  }
  ImagePoint line(LineWidth, CornerVertices);
  for (const Vec2 point : path) line.AddPoint(point);
  return line;
}

void ImagePoint::CornerDeal(bool isUp) {
  Cap cap{isUp ? Points.front() : Points.back()};
  const Vec2 side = SideOf(cap.center - (isUp ? Points[1] : Points.end()[-2]));
  const Vec2 outward(-side.y, side.x);
  // Five vertices give steps of 45 degrees: one side at 0, the tip at 90, the other side at 180.
  const int step = 180 / (CornerVertices - 1);
  for (int i = 0; i < CornerVertices; ++i) {
    const float angle = glm::radians(float(i * step));
    cap.rim.push_back(cap.center + side * std::cos(angle) + outward * std::sin(angle));
  }
  Caps.push_back(std::move(cap));
}

void ImagePoint::LineDeal() {
  const Vec2 from = Points.end()[-2], to = Points.back();
  // From (0,0) to (100,0) at width 50, side is (0,25) and the pairs are (0,25), (0,-25) and
  // (100,25), (100,-25). The order within a pair must stay the same, or the strip would cross
  // itself.
  const Vec2 side = SideOf(from - to);
  if (LinePoints.empty()) LinePoints = {from + side, from - side};
  LinePoints.insert(LinePoints.end(), {to + side, to - side});
}

Vec2 ImagePoint::SideOf(Vec2 direction) const {
  const float length = glm::length(direction);
  return length > kNoLength ? Vec2(direction.y, -direction.x) * (LineWidth / 2 / length) : Vec2(0);
}

}  // namespace nimbra

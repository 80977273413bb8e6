#include "nimbra/modules/vocabulary/tracing/ImagePoint.h"

namespace nimbra {
namespace {

constexpr float kNoLength = 1e-5f;

}  // namespace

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

void ImagePoint::CornerDeal(bool isUp) {
  Cap cap{isUp ? Points.front() : Points.back()};
  const Vec2 side = SideOf(cap.center - (isUp ? Points[1] : Points.end()[-2]));
  const Vec2 outward(-side.y, side.x);
  const int step = 180 / (CornerVertices - 1);
  for (int i = 0; i < CornerVertices; ++i) {
    const float angle = glm::radians(float(i * step));
    cap.rim.push_back(cap.center + side * std::cos(angle) + outward * std::sin(angle));
  }
  Caps.push_back(std::move(cap));
}

void ImagePoint::LineDeal() {
  const Vec2 from = Points.end()[-2], to = Points.back();
  const Vec2 side = SideOf(from - to);
  if (LinePoints.empty()) LinePoints = {from + side, from - side};
  LinePoints.insert(LinePoints.end(), {to + side, to - side});
}

Vec2 ImagePoint::SideOf(Vec2 direction) const {
  const float length = glm::length(direction);
  return length > kNoLength ? Vec2(direction.y, -direction.x) * (LineWidth / 2 / length) : Vec2(0);
}

}  // namespace nimbra

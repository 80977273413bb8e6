#include "nimbra/props/LineAnimationCurve.h"

#include <numeric>

#include "engine/core/Fields.h"

namespace nimbra {
namespace {

constexpr Vec3 kUp{0, 1, 0};
constexpr float kTiny = 1e-6f;

// Turns z to `forward`, and y as near to `up` as it can be.
Quat LookRotation(Vec3 forward, Vec3 up) {
  if (glm::length(forward) < kTiny) return kNoRotation;
  forward = glm::normalize(forward);
  if (glm::length(glm::cross(forward, up)) < 1e-3f) up = {up.y, up.z, up.x};
  return glm::quatLookAtLH(forward, up);
}

Quat Heading(const SceneObject* from, const SceneObject* to, const SceneObject* upOf) {
  return LookRotation(to->LocalPosition() - from->LocalPosition(), upOf->LocalRotation() * kUp);
}

}  // namespace

void LineAnimationCurve::Describe(Fields& fields) {
  fields("WayRoot", WayRoot)("Loop", Loop)("CanMove", CanMove)("MoveItem", MoveItem);
  fields("Speed", Speed)("LookAtForward", LookAtForward);
}

bool LineAnimationCurve::ResetWayState() {
  _positionCurve.ResetCurveState();
  _rotationCurve.ResetCurveState();
  RoadLength = 0;
  const std::vector<SceneObject*> points = WayRoot->Children();
  if (points.size() <= 2) return false;

  std::vector<float> lengths;
  for (size_t i = 0; i < points.size() - (Loop ? 0 : 1); ++i) {
    const SceneObject* next = points[(i + 1) % points.size()];
    lengths.push_back(glm::distance(points[i]->LocalPosition(), next->LocalPosition()));
  }
  RoadLength = std::reduce(lengths.begin(), lengths.end());
  if (RoadLength > 0) AddKeys(points, lengths);
  return RoadLength > 0;
}

void LineAnimationCurve::AddKeys(const std::vector<SceneObject*>& points,
                                 const std::vector<float>& lengths) {
  const size_t last = points.size() - 1;
  _positionCurve.AddKey(0, points[0]->LocalPosition());
  float way = 0;
  for (size_t i = 1; i <= last; ++i) {
    way += lengths[i - 1];
    const size_t from = std::min(i, last - 1);
    _positionCurve.AddKey(way / RoadLength, points[i]->LocalPosition());
    _rotationCurve.AddKey(way / RoadLength, Heading(points[from], points[from + 1], points[i]));
  }
  if (!Loop) return;

  // A short curve over the seam says how fast the heading changes at the first point.
  const Quat start = Heading(points[0], points[1], points[0]);
  const float around = lengths[0] + lengths[1] + lengths[last] + lengths[last - 1];
  RotateCurve seam;
  seam.AddKey(0, Heading(points[last], points[0], points[last]));
  seam.AddKey(lengths[last] / around, start);
  seam.AddKey(1, Heading(points[0], points[1], points[1]));
  _rotationCurve.AddKey(0, start, seam.GetTangent());
  _positionCurve.AddKey(1, points[0]->LocalPosition());
  _positionCurve.SetModule(Curve::Wrap::Loop);
  _rotationCurve.SetModule(Curve::Wrap::Loop);
}

void LineAnimationCurve::ResetLoop() {
  ResetState();
  Loop = true;
  LookAtForward = false;
  ResetWayState();
}

void LineAnimationCurve::ResetState() {
  Loop = CanMove = false;
  LookAtForward = true;
  _wayDis = 0;
}

Vec3 LineAnimationCurve::GetPosition(float time) const {
  return RoadLength > 0 ? WayRoot->ToWorld(_positionCurve.GetValue(time)) : Vec3(0);
}

void LineAnimationCurve::OnUpdate() {
  if (!CanMove || !MoveItem || RoadLength <= 0) return;
  _wayDis += Speed * Now().delta;
  const float time = _wayDis / RoadLength;
  MoveItem->SetPosition(GetPosition(time));
  if (!LookAtForward) return;

  const Vec3 ahead = _positionCurve.GetValue(time + 1 / RoadLength) - _positionCurve.GetValue(time);
  if (glm::length(ahead) < kTiny) return;  // it has arrived
  const Vec3 up = glm::normalize(_rotationCurve.GetValue(time)) * kUp;
  MoveItem->SetRotation(WayRoot->Rotation() * LookRotation(ahead, up));
}

}  // namespace nimbra

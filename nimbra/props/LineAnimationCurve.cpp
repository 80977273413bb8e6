/*
 * Builds curves for position and heading from the children of WayRoot, keyed by the share of the
 * way, and moves an item along them. ResetWayState runs the steps in order: ComputeRoad measures
 * the stretches, and AddKey turns them into keys, which for a closed path needs the seam curves
 * first. The points are read only then, so it must be called again after they move. A RoadLength
 * of 0 marks an empty path, which GetPosition and OnUpdate check for.
 */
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
  // An `up` parallel to `forward` leaves the turn around it open, so another direction is taken:
  // {0, 1, 0} becomes {1, 0, 0}.
  if (glm::length(glm::cross(forward, up)) < 1e-3f) up = {up.y, up.z, up.x};
  return glm::quatLookAtLH(forward, up);
}

Quat Heading(const SceneObject* from, const SceneObject* to, const SceneObject* upOf) {
  return LookRotation(to->LocalPosition() - from->LocalPosition(), upOf->LocalRotation() * kUp);
}

}  // namespace

void LineAnimationCurve::Describe(Fields& fields) {
  fields("WayRoot", WayRoot)("Loop", Loop)("CanMove", CanMove)("MoveItem", Optional(MoveItem));
  fields("Speed", Speed)("LookAtForward", LookAtForward);
}

bool LineAnimationCurve::ResetWayState() {
  for (PositionCurve* curve : {&_positionCurve, &_positionLoopCurve}) curve->ResetCurveState();
  for (RotateCurve* curve : {&_rotationCurve, &_rotationloopCurve}) curve->ResetCurveState();
  RoadLength = _loopRoadLength = 0;
  const std::vector<SceneObject*> points = WayRoot->Children();
  pointsList.assign(points.begin(), points.end());
  if (points.size() <= 2) return false;

  ComputeRoad();
  // Points that all lie on one spot give a length of 0, by which AddKey would divide.
  if (RoadLength > 0) AddKey();
  return RoadLength > 0;
}

void LineAnimationCurve::ComputeRoad() {
  const size_t count = pointsList.size();
  disList.clear();
  // A closed path also has the stretch from the last point back to the first: four points give
  // four stretches, or three if open.
  for (size_t i = 0; i < count - (Loop ? 0 : 1); ++i) {
    const SceneObject* next = pointsList[(i + 1) % count];
    disList.push_back(glm::distance(pointsList[i]->LocalPosition(), next->LocalPosition()));
  }
  RoadLength = std::reduce(disList.begin(), disList.end());
  if (Loop) _loopRoadLength = disList[0] + disList[1] + disList[count - 1] + disList[count - 2];
}

void LineAnimationCurve::AddKey() {
  const auto& points = pointsList;
  const size_t last = points.size() - 1;
  _positionCurve.SetKey(0, points[0]->LocalPosition());
  float way = 0;
  for (size_t i = 1; i <= last; ++i) {
    way += disList[i - 1];
    // The last point borrows the heading of the stretch before it: of four points, index 3 uses
    // the one from 2 to 3.
    const size_t from = std::min(i, last - 1);
    _positionCurve.SetKey(way / RoadLength, points[i]->LocalPosition());
    _rotationCurve.AddKey(way / RoadLength, Heading(points[from], points[from + 1], points[i]));
  }
  if (!Loop) return;

  // The curve over the seam says how fast the heading changes at the first point.
  AddLoopKeys();
  _rotationCurve.AddKey(0, Heading(points[0], points[1], points[0]),
                        _rotationloopCurve.GetTangent());
  // Ends where it began, so that the wrap makes no jump: with four stretches of 100, the last
  // point lies at 0.75 and the first again at 1.
  _positionCurve.SetKey(1, points[0]->LocalPosition());
  _positionCurve.SetModule(Curve::Wrap::Loop);
  _rotationCurve.SetModule(Curve::Wrap::Loop);
}

void LineAnimationCurve::AddLoopKeys() {
  const auto& points = pointsList;
  const size_t last = points.size() - 1;
  const float seam = disList[last] / _loopRoadLength;
  _positionLoopCurve.SetKey(0, points[last - 1]->LocalPosition());
  _positionLoopCurve.SetKey(disList[last - 1] / _loopRoadLength, points[last]->LocalPosition());
  _positionLoopCurve.SetKey(seam, points[0]->LocalPosition());
  _positionLoopCurve.SetKey(1, points[1]->LocalPosition());

  _rotationloopCurve.AddKey(0, Heading(points[last], points[0], points[last]));
  _rotationloopCurve.AddKey(seam, Heading(points[0], points[1], points[0]));
  _rotationloopCurve.AddKey(1, Heading(points[0], points[1], points[1]));
}

void LineAnimationCurve::ResetLoop() {
  // This clears `Loop`, so it has to come before the flag is set, and the build, which reads the
  // flag, comes last.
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
  // Goes beyond 1 on later laps: 500 units on a closed path of 400 give 1.25, which the looping
  // curves take as 0.25.
  const float time = _wayDis / RoadLength;
  MoveItem->SetPosition(GetPosition(time));
  if (!LookAtForward) return;

  const Vec3 ahead = _positionCurve.GetValue(time + 1 / RoadLength) - _positionCurve.GetValue(time);
  if (glm::length(ahead) < kTiny) return;  // it has arrived
  const Vec3 up = glm::normalize(_rotationCurve.GetValue(time)) * kUp;
  // The curves hold directions in the space of WayRoot, so its rotation is applied on top to reach
  // the world.
  MoveItem->SetRotation(WayRoot->Rotation() * LookRotation(ahead, up));
}

}  // namespace nimbra

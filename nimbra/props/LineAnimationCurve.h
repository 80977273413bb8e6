#pragma once

#include <vector>

#include "nimbra/Engine.h"
#include "nimbra/props/PathCurves.h"

namespace nimbra {

// A smooth path through way points, which may also move one object along. It is measured in the
// units of `WayRoot`, and goes wherever that goes.
//
//   <LineAnimationCurve WayRoot="Points" Loop="true" CanMove="true" MoveItem="Bee" Speed="200"/>
class LineAnimationCurve final : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> WayRoot;  // its children are the way points
  bool Loop = false;
  bool CanMove = false;
  Ref<SceneObject> MoveItem;
  float Speed = 0;
  bool LookAtForward = true;  // the item's z points along the path
  float RoadLength = 0;       // from point to point
  // Of a closed path: the four stretches around its first point, and short curves over them.
  float _loopRoadLength = 0;
  PositionCurve _positionLoopCurve;
  RotateCurve _rotationloopCurve;

  bool ResetWayState();  // builds it anew; false with two points or fewer, which leave it empty
  void ResetLoop();      // closed, without a mover, and built anew
  void ResetState();     // open, without a mover; for the next time it is built

  // In the world, at that share of the way. An empty path lies at the origin.
  Vec3 GetPosition(float time) const;

 private:
  void OnStart() override { ResetWayState(); }
  void OnUpdate() override;
  void ComputeRoad();
  void AddKey();
  void AddLoopKeys();

  Refs<SceneObject> pointsList;
  std::vector<float> disList;  // from each to the next
  PositionCurve _positionCurve;
  RotateCurve _rotationCurve;
  float _wayDis = 0;
};

}  // namespace nimbra

#pragma once

#include <vector>

#include "nimbra/Engine.h"

namespace nimbra {

// Moves objects sideways, each at its speed, and wraps them from one marker to the other. It
// begins paused. New screens take `DriftingClouds`.
class GameObjectsLoop final : public Component {
 public:
  void Describe(Fields& fields) override;

  void SetPause(bool pause) { _isPause = pause; }
  void SetLoop(bool loop) { _loop = loop; }
  SceneObject* StartTran() const { return _start; }

 private:
  void OnUpdate() override;
  Vec3 Wrapped(Vec3 place) const;

  Refs<SceneObject> _loopList;
  Ref<SceneObject> _start, _end;
  std::vector<int> _speedList;
  bool _isPause = true;
  bool _forward = true;
  bool _vertical = false;  // changes only the wrap
  bool _loop = true;
  float Scale_speed = 30;
};

}  // namespace nimbra

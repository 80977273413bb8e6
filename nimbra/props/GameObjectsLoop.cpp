/*
 * While not paused, this moves each listed object along x every frame and, if looping, wraps it
 * between two markers.
 */
#include "nimbra/props/GameObjectsLoop.h"

#include "engine/core/Fields.h"

namespace nimbra {

void GameObjectsLoop::Describe(Fields& fields) {
  fields("loopList", _loopList)("start", _start)("end", _end)("speedList", _speedList);
  fields("isPause", _isPause)("forward", _forward)("vertical", _vertical)("loop", _loop);
  fields("Scale_speed", Scale_speed);
}

void GameObjectsLoop::OnUpdate() {
  if (_isPause) return;
  for (size_t i = 0; i < _loopList.size(); ++i) {
    // An object without an entry stands still. A speed of 2 at the default scale of 30 makes 60
    // units a second.
    const int speed = i < _speedList.size() ? _speedList[i] : 0;
    Vec3 place = _loopList[i]->LocalPosition();
    place.x += (_forward ? speed : -speed) * Now().delta * Scale_speed;
    _loopList[i]->SetLocalPosition(_loop ? Wrapped(place) : place);
  }
}

Vec3 GameObjectsLoop::Wrapped(Vec3 place) const {
  const Vec3 start = _start->LocalPosition();
  const Vec3 end = _end->LocalPosition();
  const int axis = _vertical ? 1 : 0;
  // The overshoot is dropped: past an end of 500, 507 becomes exactly the start.
  if (_forward && place.x > end.x) place[axis] = start[axis];
  if (!_forward && place[axis] < start[axis]) place[axis] = end[axis];
  return place;
}

}  // namespace nimbra

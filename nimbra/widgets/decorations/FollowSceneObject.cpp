/*
 * Stores the offset to a target at the start and adds it to the stored target position when a move
 * is noticed.
 */
#include "nimbra/widgets/decorations/FollowSceneObject.h"

#include "engine/core/Fields.h"
#include "nimbra/widgets/HasMoved.h"

namespace nimbra {

void FollowSceneObject::Describe(Fields& fields) { fields("Target", Optional(Target)); }

void FollowSceneObject::OnStart() {
  if (!Target) return;
  _targetPos = Target->LocalPosition();
  // At 5 with the target at 3, the offset is 2.
  _deltaPos = object->LocalPosition() - _targetPos;
}

void FollowSceneObject::OnUpdate() {
  if (Target && HasMoved(_targetPos, Target->LocalPosition())) {
    object->SetLocalPosition(_targetPos + _deltaPos);
  }
}

}  // namespace nimbra

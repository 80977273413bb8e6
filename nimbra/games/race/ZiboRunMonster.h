#pragma once

#include <string_view>

#include "nimbra/Engine.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// A runner of the race: the mascot, or one of the others. It stands on its pivot.
class ZiboRunMonster final : public Component {
 public:
  void Describe(Fields& fields) override;

  float MoveDelayTime = 0;  // before its next move into a lane

  void ResetMes(SceneObject* point);  // for a new game; the first formation point stays its own
  void HalfTime() { halfTime = true; }
  const SkeletonView& Figure() const { return *Skeleton; }
  void SetAnimation(std::string_view animName, bool loop);

  // Each replaces the move before.
  RoutineHandle TurnPos(SceneObject* parent, Vec2 place);
  RoutineHandle MoveToStartpos();
  RoutineHandle DieDeal(float groundSpeed);  // it lies flat, and is gone after a second
  RoutineHandle RunOut(float speed, const SceneObject& end);

 private:
  void OnUpdate() override;
  RoutineHandle Begin(Routine move);
  Routine MoveToPos(Vec3 to, float delay);
  Routine Die(float speed);

  float _moveTime = 2;
  Ref<SkeletonView> Skeleton;
  Ref<SceneObject> Effect;  // may be missing

  Ref<SceneObject> StartPos;
  bool halfTime = false;  // a third, in fact
  bool DieMove = false;
  float recordEf = 0;
  RoutineHandle move_;
};

}  // namespace nimbra

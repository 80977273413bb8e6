/*
 * Moves one runner and switches its animation. The moves go through Begin, which stops the routine
 * in move_ before it starts another, so that two of them don't pull at the same position. ResetMes
 * has to come first, as it looks up a missing Skeleton and clears the flags of the last game.
 */
#include "nimbra/games/race/ZiboRunMonster.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/props/track/RunAt.h"

namespace nimbra {
namespace {

constexpr float kFlatSeconds = 1;
constexpr float kEffectEvery = 3;

}  // namespace

void ZiboRunMonster::Describe(Fields& fields) {
  fields("_moveTime", _moveTime)("Skeleton", Optional(Skeleton))("Effect", Optional(Effect));
}

void ZiboRunMonster::ResetMes(SceneObject* point) {
  if (!StartPos) StartPos = point;
  if (!Skeleton) Skeleton = object->FindBelow<SkeletonView>();
  move_.Stop();
  halfTime = DieMove = false;
  Skeleton->object->SetActive(true);
  SetAnimation("run", true);
}

void ZiboRunMonster::SetAnimation(std::string_view animName, bool loop) {
  Skeleton->Play(animName, loop);
}

void ZiboRunMonster::OnUpdate() {
  // The order counts: time adds up only while there is an Effect and the runner isn't flattened.
  if (!Effect || DieMove || (recordEf += Now().delta) < kEffectEvery) return;
  recordEf = 0;
  ShowAnew(*Effect);
}

RoutineHandle ZiboRunMonster::Begin(Routine move) {
  move_.Stop();
  return move_ = StartRoutine(std::move(move));
}

RoutineHandle ZiboRunMonster::TurnPos(SceneObject* parent, Vec2 place) {
  // Keeping the world position lets the move start where the runner is seen, though its local
  // position changes with the parent.
  object->SetParent(parent, Keep::World);
  // The delay is used up by this move; the next has none unless it is set again.
  return Begin(MoveToPos({place, 0}, std::exchange(MoveDelayTime, 0)));
}

RoutineHandle ZiboRunMonster::MoveToStartpos() {
  object->SetParent(StartPos, Keep::World);
  return Begin(MoveToPos(Vec3(0), 0));
}

Routine ZiboRunMonster::MoveToPos(Vec3 to, float delay) {
  if (delay > 0) co_await Seconds(delay);
  const Vec3 from = object->LocalPosition();
  // With the default of 2 seconds, a hurried move takes about 0.67.
  co_await Over(halfTime ? _moveTime / 3 : _moveTime,
                [&](float share) { object->SetLocalPosition(Lerp(from, to, share)); });
}

RoutineHandle ZiboRunMonster::DieDeal(float groundSpeed) { return Begin(Die(groundSpeed)); }

Routine ZiboRunMonster::Die(float speed) {
  DieMove = true;
  SetAnimation("squash", false);
  co_await RunToHeight(speed, object, object->LocalPosition().y + speed * kFlatSeconds);
  Skeleton->object->SetActive(false);
}

RoutineHandle ZiboRunMonster::RunOut(float speed, const SceneObject& end) {
  return Begin(RunAt(speed, object, object->Parent()->ToLocal(end.Position())));
}

}  // namespace nimbra

// What the mascot can be doing.
#pragma once

#include <optional>

#include "nimbra/Engine.h"
#include "nimbra/lesson/mascot/MonsterStateType.h"

namespace nimbra {

// What a state may ask of the mascot. The handles end with the animation.
class IStateManager {
 public:
  virtual RoutineHandle ChangeState(MonsterStateType state) = 0;
  virtual void ClearEffect() = 0;
  virtual float PlayAni(const std::string& state, const std::string& audio) = 0;
  virtual RoutineHandle PlayIdle() = 0;

 protected:
  ~IStateManager() = default;
};

class LittleMonsterState {
 public:
  LittleMonsterState(IStateManager& manager, MonsterStateType state)
      : State(state), Manager(manager) {}
  virtual ~LittleMonsterState() = default;

  const MonsterStateType State;
  Callback<> Finished;  // when the mascot leaves this state

  virtual Routine Ticking() = 0;
  virtual Routine Breaking();
  virtual bool Holds() const = 0;  // after its `Ticking`, until another state is asked for

 protected:
  IStateManager& Manager;
};

class NormalState final : public LittleMonsterState {
 public:
  NormalState(IStateManager& manager, MonsterStateType state, bool isLoop)
      : LittleMonsterState(manager, state), IsLoop(isLoop) {}

  Routine Ticking() override;
  bool Holds() const override { return IsLoop; }

 private:
  bool IsLoop;
};

class HideState final : public LittleMonsterState {
 public:
  HideState(IStateManager& manager, bool needPlayHide)
      : LittleMonsterState(manager, MonsterStateType::MAGIC_GO), NeedPlayHide(needPlayHide) {}

  Routine Ticking() override;
  bool Holds() const override { return true; }

 private:
  bool NeedPlayHide;
};

// Pauses the lesson and says why, five times at most; resumes it when it is broken.
class InterruptState final : public LittleMonsterState {
 public:
  InterruptState(IStateManager& manager, MonsterStateType state,
                 std::optional<MonsterStateType> target, bool ui)
      : LittleMonsterState(manager, state), Target(target), ui(ui) {}

  Routine Ticking() override;
  Routine Breaking() override;
  bool Holds() const override { return true; }

 private:
  std::optional<MonsterStateType> Target;  // how it takes its leave
  bool ui;
};

}  // namespace nimbra

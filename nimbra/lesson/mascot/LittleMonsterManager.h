#pragma once

#include <memory>
#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/lesson/mascot/LittleMonster.h"
#include "nimbra/lesson/mascot/LittleMonsterState.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// The mascot's states in a lesson, with whose scene it goes; `Mascot()` gives it.
class LittleMonsterManager : public XSingleton<LittleMonsterManager>, public IStateManager {
 public:
  static constexpr char LITTLE_MONSTER_TAG[] = "LittleMonster3D_SKIN";

  LittleMonsterManager();
  void Describe(Fields& fields) override;

  Ref<LittleMonster> ZibboMonster;
  Ref<Camera> monsterCamera;
  bool showsItself;     // `ApplicationManager::MonsterOpen`; otherwise the states play nothing
  bool IsWord = false;  // a lesson of words, not of reading: for the opening line
  int StarGet = 3;      // three-star results in a row; the first of a lesson is already praised
  MonsterStateType MonsterState = MonsterStateType::IDLE;  // the last one asked for or played

  Routine LoadSkin();  // and stays hidden
  void Show(bool show);
  void ChangeToPauseDepth(bool isPause);

  // While an interruption holds the mascot, these two do nothing and the first gives null.
  LittleMonsterState* SetMonsterState(MonsterStateType state);
  void SetMonsterInterruptState(MonsterStateType state, bool ui);
  void SetMonsterExitInterrupt(bool force);  // it takes its leave, then resumes the lesson
  void DropInterrupt();                      // the lesson has been resumed without it
  const LittleMonsterState* CurrentState() const { return current_.get(); }

  void AddStarGet();
  void ResetStarGet(int count) { StarGet = count; }
  float PlayLessonStartEndAudio(const Lecture::Lesson& data);  // gives its length
  RoutineHandle SetMonsterAnimation(const std::string& anim, ZibboAncherType type);

  RoutineHandle ChangeState(MonsterStateType state) override;
  void ClearEffect() override;
  float PlayAni(const std::string& state, const std::string& audio) override;
  RoutineHandle PlayIdle() override;

 private:
  using StatePointer = std::shared_ptr<LittleMonsterState>;

  bool IsInterrupted() const;
  void DoChangeState(StatePointer state);
  Routine TickingState(StatePointer state);
  Routine BreakingState(StatePointer state);
  void GoToHide();
  Routine Play(std::string anim, ZibboAncherType type);

  StatePointer current_;
  RoutineHandle currentTick;
  RoutineHandle playing_;
  bool Interrupt = false;  // an interruption has begun and is not yet taking its leave
};

}  // namespace nimbra

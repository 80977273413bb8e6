#pragma once

#include <functional>

#include "nimbra/Engine.h"
#include "nimbra/lesson/module/AwayRule.h"

namespace nimbra {

// How a module tells its story in rounds, and waits for a child who has gone away; see `AwayRule`.
class PatientModule : public Component {
 public:
  // A thread beside the story. Unlike with `StartRoutine`, the lesson goes on if it throws.
  RoutineHandle Tell(Routine story) { return StartRoutine(Attempt(std::move(story))); }

  void Attempt(const std::function<void()>& work);  // the lesson goes on if it throws
  bool IsAbandoned() const { return abandoned_; }   // it keeps still until it is gone

  // Runs a stretch of the story, which others may break off: `co_await Round(Ask());`
  // Without a rule of its own, the one at hand holds in it.
  Wait Round(Routine round);
  Wait Round(Routine round, AwayRule rule);
  void BreakOffRound();             // with its turn and its recording; whoever awaits it goes on
  void ReplaceRound(Routine rest);  // likewise, but whoever awaits it awaits this from now on
  // From here to the end of the round. What the teacher has begun to say before it stops nothing.
  void IfAway(AwayRule rule);
  // A stop of the module's own choice, as while it waits for a tap. True if it has stopped.
  bool StopIfAway(std::function<void()> goOn = {});

  bool IsInPause = false;  // it waits for the child to come back
  void SetIsInPause(bool b) { IsInPause = b; }
  bool GetIsInPause() const { return IsInPause; }
  virtual void OnUserBack();
  virtual void FaceHasLostSentence() = 0;
  virtual Routine FaceHasFindSentence() = 0;

 protected:
  // In `OnInit`. Others go on without the child, as do those that no attention check stops
  // (`kNoInterrupt`).
  void WaitWhileAway() { waitsWhileAway_ = true; }
  bool StopsAfterTurns() const { return !rule_.goesOn; }
  int Stretch() const { return stretch_; }  // another one after each change of the rule

  Routine Attempt(Routine work);

  bool abandoned_ = false;
  Completion heldTurn_;  // its end is held back until the child returns
  Completion silence_;   // the end of a turn without a clip

 private:
  Routine ThenLeaveRound(Routine round);
  Routine UserBackAction();

  bool waitsWhileAway_ = false;
  AwayRule rule_, ruleAround_;  // ruleAround_: of what the round is a part of
  int stretch_ = 0;
  std::function<void()> heldBack_;
  RoutineHandle round_, welcome_;
};

}  // namespace nimbra

#pragma once

#include "nimbra/course/ExitCodes.h"
#include "nimbra/framework/Seam.h"

namespace nimbra {

// What modules and panels may ask of the lesson that runs them. Outside a lesson nothing follows.
class RunningLesson : public Seam<RunningLesson> {
 public:
  virtual ~RunningLesson() = default;

  virtual float GetInitProgress() const { return 0; }  // of its preparation

  // --- Its modules ---

  virtual void NextModule() {}
  virtual void SkipBrokenModule(const Component& /*module*/) {}
  virtual void ForceNextModule() {}  // for a child who has done the course before
  virtual void ForceLastModule() {}
  virtual void CancelCurrentStep() {}  // ends the pause, the teacher's clip and the recording

  // --- Its pauses ---

  virtual void OnPauseBtnClick() {}
  virtual void PauseLesson(bool /*openUI*/) {}  // with a panel, or for an interruption
  virtual void ResumeLesson() {}
  virtual void CallUserBack() {}  // the child is away
  // Before a recording: calls back once the way to record has been chosen, as a rule at once.
  virtual void ShowRecord(Callback<> callBack) { callBack(); }

  // --- Its end ---

  virtual void FinishLesson(RetryType /*type*/) {}  // tells the host, once
  virtual void RetryLesson(RetryType /*type*/) {}   // leaves
  virtual void RetryLesson2(RetryType /*type*/) {}  // leaves as the closing module does
};

}  // namespace nimbra

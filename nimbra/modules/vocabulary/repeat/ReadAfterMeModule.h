#pragma once

#include "nimbra/modules/vocabulary/repeat/RepeatingModule.h"

namespace nimbra {

// The child says each word after the teacher. If that fails, she spells it sound by sound and says
// it slowly for a second try; if it passes with a weak sound, that sound is practised.
class ReadAfterMeModule : public RepeatingModule {
 protected:
  // Its steps, which the review numbers otherwise.
  struct ModuleStep {
    int NormalRepeat, Perfect, Aho, NormalRepeatFail, SlowRepeat, SlowRepeatFail, EndSentence;
  };

  void OnInit() override;
  Routine Story() override;
  Routine RepeatWords();

  virtual void ChooseWords();
  virtual Routine HelpAfterFailure();
  virtual RoutineHandle PlayWordSound();

  ModuleStep steps_{3, 4, 5, 6, 10, 11, 13};
  std::vector<int> order_;
  bool reviewCards_ = false;

 private:
  RoutineOf<float> Listen(bool slowly);
  Routine TryNormally();
  Routine AfterFailure();
  Routine TrySlowly();
  Routine Praise();
  Routine ThenFlyAway(Routine practice);
};

}  // namespace nimbra

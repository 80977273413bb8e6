#pragma once

#include "nimbra/modules/vocabulary/repeat/RepeatingModule.h"

namespace nimbra {

// The child says each word after the teacher. If that fails, she spells it sound by sound and says
// it slowly for a second try; if it passes with a weak sound, that sound is practised.
class ReadAfterMeModule : public RepeatingModule {
 protected:
  void OnInit() override;
  Routine Story() override;
  Routine RepeatWords();

  virtual void ChooseWords();
  virtual Routine HelpAfterFailure();
  virtual RoutineHandle PlayWordSound();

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

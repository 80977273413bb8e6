#pragma once

#include "nimbra/Engine.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/SoundHandle.h"

namespace nimbra {

class WeeklyQuizBase;

using WeeklyChallengeModule = Lecture::WeeklyChallenge::Config::WeeklyChallengeModule;

// One quiz of a challenge. Its runner awaits the three routines in turn, and may cut `OnUpdate`
// short at any moment.
class Challenge : public Object {
 public:
  // Null for a session type that has no quiz. In kinds/SessionTypes.cpp.
  static std::unique_ptr<Challenge> Create(WeeklyQuizBase* scene,
                                           const WeeklyChallengeModule& module);

  Ref<WeeklyQuizBase> Scene;
  WeeklyChallengeModule ModuleData;
  const std::string& QuizType() const { return ModuleData.sessiontype(); }

  virtual Routine OnEnter() = 0;   // opens the window
  virtual Routine OnUpdate() = 0;  // asks the questions
  virtual Routine OnExit() = 0;    // takes the window away, if there is one

 protected:
  // The mascot explains each session type once on a device.
  SoundHandle PlayZibboGuide(const std::string& sound);
  Wait ReportResult(bool tf, bool timeOut);
  void ResetBG();
};

}  // namespace nimbra

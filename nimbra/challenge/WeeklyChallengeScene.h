#pragma once

#include "nimbra/challenge/base/WeeklyQuizBase.h"

namespace nimbra {

// Every quiz of the challenge once, in its order; then the share of right answers.
class WeeklyChallengeScene final : public WeeklyQuizBase {
 public:
  WeeklyChallengeScene() : WeeklyQuizBase(CourseKind::WeeklyChallenge) {}

  Words ShuffleWord() const override;  // those that have not been asked come first
  void ShowProgress() override;

 private:
  Routine RunQuiz() override;
  Routine ShowReport(Proto::RecordLessonArgs message) override;
};

}  // namespace nimbra

#pragma once

#include "nimbra/challenge/base/WeeklyQuizBase.h"

namespace nimbra {

// One question of a random quiz after another until the time is up. Streaks score more, and every
// third right answer is a star.
class WeeklyQuizRank final : public WeeklyQuizBase {
 public:
  WeeklyQuizRank() : WeeklyQuizBase(CourseKind::Other) {}

  Words ShuffleWord() const override;
  void ShowReportResult(bool tf, bool timeOut) override;

 private:
  Routine RunQuiz() override;
  Routine ShowReport(Proto::RecordLessonArgs message) override;
  std::string WhyNothingIsAsked() const override;

  int right_total = 0;  // in a row
  int right_three = 0;  // since the last star
  int scord = 0;
  int star = 0;
};

}  // namespace nimbra

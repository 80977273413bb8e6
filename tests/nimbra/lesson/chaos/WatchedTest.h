#pragma once

#include "engine/core/Random.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {

// The first so many, or those of the environment variable NIMBRA_SEEDS: "first,count".
std::vector<int> Seeds(int count);

inline constexpr int kSeedsForAllSamples = 24;
inline constexpr int kSeedsForAllModules = 96;

// Plays samples, and fails at the first frame in which one stands still or contradicts
// itself. The seed picks the sample or the module, and the child.
class WatchedTest : public LessonTest, public testing::WithParamInterface<int> {
 protected:
  WatchedTest();

  void RestartApp();
  // Which of so many things this seed plays. It seats the child whose turn it is with that one.
  int TakeTurns(size_t things);
  static Json Sample(int number);
  static Json OneModuleTwice(int number);  // with the content of the first sample that has it
  void Begin(const Json& course, bool haveLearned = false, const std::string& type = "1");
  bool Over() const { return standIn->exitCode.has_value() || HasFailure(); }
  // These end early when the lesson is over.
  void Watch(int frames);
  void WatchUntil(const std::function<bool()>& test);
  // Plays to the end, checks what the host has heard of this lesson, and gives the exit code.
  std::string Finish();

  // Up to so many blows at random places of a course or another tree. Gives a list of them.
  std::string Damage(Json& tree, int mostBlows);

  static LessonManager* Lesson();  // null unless one is under way
  int Pick(size_t count) { return dice.Int(0, static_cast<int>(count)); }
  void Note(const std::string& event);  // for the log that a failure shows
  void SignOfLife();

  // Those of a lesson; another type of course has its own.
  virtual void CheckReports() const;

  RandomSource dice;
  ChildKind childKind;
  int signsOfLife = 0;  // clips of the teacher, and modules

 private:
  void CheckFrame();
  void CheckSessions() const;
  void CheckStars() const;

  int pointsBefore_ = 0;  // that the videos of earlier lessons showed

  // In frames.
  int silentFor_ = 0;
  bool waitsForTouch_ = false;
  int pausedFor_ = 0;
  int64_t begunAt_ = 0;
};

}  // namespace nimbra

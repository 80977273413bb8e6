#include "nimbra/challenge/WeeklyQuizRank.h"

#include "engine/io/Json.h"
#include "nimbra/challenge/UIChallengeReportRank.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/schema/MapOrder.h"

namespace nimbra {
namespace {

constexpr int kPoints = 100;
constexpr int kStreakBonus = 25;  // for each right answer just before
constexpr int kAnswersForAStar = 3;

void SendWrapEvent(const char* key, int value) {
  UserDataManager::S().SendWrapEvent(WriteJson({{"key", key}, {"value", std::to_string(value)}}));
}

}  // namespace

WeeklyQuizBase::Words WeeklyQuizRank::ShuffleWord() const {
  Words pool;
  for (const auto& [key, word] : InOrder(WeeklyChallenge.config().words())) pool.push_back(&word);
  return Shuffle(std::move(pool));
}

Routine WeeklyQuizRank::RunQuiz() {
  co_await OpenFrame();
  BgUI->ShowTimeLimit(WeeklyChallenge.time_limit());  // it runs once the stage is free
  co_await BgUI->ShowRank(this);
  BgUI->ShowScord(0);
  BgUI->PlayShowType(UIChallengeBG::ShowType::Rank);

  // A question that has begun is played to its end.
  std::vector<const WeeklyChallengeModule*> left;
  for (const auto& module : WeeklyChallenge.config().module()) left.push_back(&module);
  const double end = Now().time + WeeklyChallenge.time_limit();
  while (Now().time < end && !left.empty()) {
    const WeeklyChallengeModule* drawn = RandomItem(left);
    WeeklyChallengeModule module = *drawn;
    module.set_challengetimes(1);
    const size_t asked = Result.size();
    const int skipped = Skipped();
    if (std::unique_ptr<Challenge> quiz = CreateQuiz(module)) co_await PlayRuner(std::move(quiz));
    // What can't be asked isn't tried again: the child would look at an empty frame.
    if (Result.size() == asked && Skipped() == skipped) std::erase(left, drawn);
  }
  SendWrapEvent("score", scord);
  SendWrapEvent("star", star);
}

std::string WeeklyQuizRank::WhyNothingIsAsked() const {
  if (WeeklyChallenge.time_limit() > 0) return WeeklyQuizBase::WhyNothingIsAsked();
  return R"(The ranking has no "time_limit", so it ends before its first question)";
}

void WeeklyQuizRank::ShowReportResult(bool tf, bool timeOut) {
  if (tf) {
    scord += kPoints + kStreakBonus * right_total++;
    BgUI->StarGetReach(static_cast<float>(++right_three) / kAnswersForAStar,
                       star > UserDataManager::S().DayRemainStar);
    if (right_three == kAnswersForAStar) {
      right_three = 0;
      ++star;
    }
  } else {
    right_total = 0;
  }
  BgUI->ShowScord(scord);
  WeeklyQuizBase::ShowReportResult(tf, timeOut);
}

Routine WeeklyQuizRank::ShowReport(Proto::RecordLessonArgs message) {
  BgUI->PlayShowType(UIChallengeBG::ShowType::NONE);
  co_await PresentReport<UIChallengeReportRank>(
      "quiz_weekend_end", [&](UIChallengeReportRank& report) {
        report.ShowResult(Result, message.earned_star(), scord);
      });
}

}  // namespace nimbra

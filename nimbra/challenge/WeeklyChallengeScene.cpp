#include "nimbra/challenge/WeeklyChallengeScene.h"

#include "nimbra/challenge/UIChallengeReport.h"
#include "nimbra/challenge/base/UIChallengeBG.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/schema/MapOrder.h"

namespace nimbra {

WeeklyQuizBase::Words WeeklyChallengeScene::ShuffleWord() const {
  Words pool;
  for (const auto& [key, word] : InOrder(WeeklyChallenge.config().words()))
    pool.insert(IsUsed(word.id()) ? pool.end() : pool.begin(), &word);

  Words distinct;
  std::set<std::string> ids;
  for (const Lecture::Word* word : pool)
    if (ids.insert(word->id()).second) distinct.push_back(word);
  return distinct;
}

void WeeklyChallengeScene::ShowProgress() { BgUI->CompletedOne(); }

Routine WeeklyChallengeScene::RunQuiz() {
  co_await OpenFrame();
  co_await BgUI->ShowBegin(this, UIChallengeBG::ShowType::Quiz);
  BgUI->PlayShowType(UIChallengeBG::ShowType::Quiz);

  for (const WeeklyChallengeModule& module : WeeklyChallenge.config().module()) {
    std::unique_ptr<Challenge> quiz = CreateQuiz(module);
    if (!quiz) continue;
    RestoreMusicLevel();
    co_await PlayRuner(std::move(quiz));
  }
}

Routine WeeklyChallengeScene::ShowReport(Proto::RecordLessonArgs message) {
  co_await PresentReport<UIChallengeReport>("finish_challenge", [&](UIChallengeReport& report) {
    report.ShowResult(Result, message.earned_playground_ticket(), message.earned_star(),
                      ApplicationManager::S().CourseURL->havenext());
  });
}

}  // namespace nimbra

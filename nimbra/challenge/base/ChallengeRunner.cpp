#include "nimbra/challenge/base/ChallengeRunner.h"

#include "nimbra/challenge/base/WeeklyQuizBase.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void ChallengeRunner::StartRun(std::unique_ptr<Challenge> ch) {
  challenge = std::move(ch);
  StartRoutine(Worker());
}

void ChallengeRunner::Stop() {
  if (!needExit) return;
  StopAllRoutines();
  challenge->Scene->AbandonQuestion();
  StartRoutine(Exit());
}

Routine ChallengeRunner::Worker() {
  UserDataManager::S().SendModuleStart(challenge->QuizType());
  try {
    co_await challenge->OnEnter();
    needExit = true;
    co_await challenge->OnUpdate();
  } catch (const std::exception& error) {
    LogException(error);
    Guarded([this] { challenge->Scene->AbandonQuestion(); });
  }
  co_await Exit();
}

Routine ChallengeRunner::Exit() {
  needExit = false;
  UserDataManager::S().SendModuleEnd(challenge->QuizType());
  try {
    co_await challenge->OnExit();
  } catch (const std::exception& error) {
    LogException(error);
  }
  Destroy();
}

}  // namespace nimbra

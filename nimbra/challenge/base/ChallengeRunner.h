#pragma once

#include "nimbra/challenge/base/Challenge.h"

namespace nimbra {

// Takes one quiz from its entrance to its exit, whatever happens in between, and then leaves.
class ChallengeRunner final : public Component {
 public:
  void StartRun(std::unique_ptr<Challenge> ch);
  void Stop();  // skips the remaining questions; nothing while the quiz enters or exits

 private:
  Routine Worker();
  Routine Exit();

  std::unique_ptr<Challenge> challenge;
  bool needExit = false;
};

}  // namespace nimbra

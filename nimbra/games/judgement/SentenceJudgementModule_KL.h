#pragma once

#include "nimbra/games/judgement/SentenceJudgementModule.h"

namespace nimbra {

// The plain form: it answers with "feedback_postive" or "feedback_negative", and goes on.
class SentenceJudgementModule_KL final : public SentenceJudgementModule {
 public:
  SentenceJudgementModule_KL() : SentenceJudgementModule(true) {}
};

}  // namespace nimbra

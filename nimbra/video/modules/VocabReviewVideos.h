#pragma once

#include "nimbra/props/Confetti.h"
#include "nimbra/video/modules/PlainVideoModule.h"

namespace nimbra {

// A video that looks back on the words, and ends in confetti.
class VocabReviewVideos : public PlainVideoModule {
 public:
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }

 private:
  void SayStartSentence() override { ModuleBuilder::Play(*ModuleData, "StartSentence", *this); }
  void SayEndSentence() override { ModuleBuilder::Play(*ModuleData, "EndSentence", *this); }

  void Celebrate() override {
    ThrowConfetti(object);
    LetWordsBow();
  }
};

}  // namespace nimbra

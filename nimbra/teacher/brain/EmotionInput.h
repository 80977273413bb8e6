#pragma once

#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// Triggers the dynamic brain when the child has shown one emotion for a while.
class EmotionInput final : public XSingleton<EmotionInput>, public IBrainInput {
 public:
  void SetCurrentEmotion(const std::string& emotion, float score);  // the score is its confidence

  FeatureMap GetFeatureMap() override { return Take(FeatureName::Emotion, triggeredEmotion_); }

 private:
  std::string currentEmotion_;
  std::string triggeredEmotion_;
  int duration_ = 0;
};

}  // namespace nimbra

#pragma once

#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// Triggers the dynamic brain when the child's mind has been elsewhere for a while.
class EngagementInput final : public XSingleton<EngagementInput>, public IBrainInput {
 public:
  void SetCurrentEngagement(float score);

  FeatureMap GetFeatureMap() override { return Take(FeatureName::Engaged, triggeredEngaged_); }

 private:
  std::string triggeredEngaged_;
  int duration_ = 0;  // reports in a row that were not engaged
};

}  // namespace nimbra

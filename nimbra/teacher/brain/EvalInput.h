#pragma once

#include <optional>
#include <string>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// The last evaluation, until the brain is next triggered.
class EvalInput final : public XSingleton<EvalInput>, public IBrainInput {
 public:
  std::optional<std::string> EvalResult;  // as the host gave it: even an empty one is reacted to

  FeatureMap GetFeatureMap() override {
    if (!EvalResult) return {};
    return {{FeatureName::EvalScore, *std::exchange(EvalResult, {})}};
  }
};

}  // namespace nimbra

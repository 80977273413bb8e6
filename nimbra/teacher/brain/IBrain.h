// The shape that both brains share.
#pragma once

#include <map>
#include <string>

#include "nimbra/schema/Messages.h"

namespace nimbra {

enum class FeatureName {
  EvalScore,
  Engaged,
  FacePresent,
  BoolGameResult,
  Emotion,
  EmotionDuration
};
using FeatureMap = std::map<FeatureName, std::string>;

class IBrainInput {
 public:
  virtual ~IBrainInput() = default;
  virtual FeatureMap GetFeatureMap() = 0;  // what was pending is given only once

 protected:
  static FeatureMap Take(FeatureName name, std::string& pending) {
    if (pending.empty()) return {};
    return {{name, std::exchange(pending, {})}};
  }
};

class IBrainOutput {
 public:
  virtual ~IBrainOutput() = default;
  virtual void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) = 0;
};

class IBrain {
 public:
  virtual ~IBrain() = default;
  virtual void Trigger(const Proto::BrainConfig& config) = 0;
  virtual void Trigger() = 0;
};

}  // namespace nimbra

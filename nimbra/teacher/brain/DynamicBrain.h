#pragma once

#include "nimbra/teacher/brain/ConfigurableBrain.h"

namespace nimbra {

// Watches the child between answers. Its inputs trigger it when they have seen enough.
class DynamicBrain final : public ConfigurableBrain {
 public:
  DynamicBrain();
  static DynamicBrain& S();

  using ConfigurableBrain::Trigger;
  void Trigger(const Proto::BrainConfig& config) override;

 private:
  struct EmotionReactionOutput final : IBrainOutput {
    void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) override;
  } emotion_;
  struct EngagementReactionOutput final : IBrainOutput {  // a bored child gets no reaction yet
    void Fulfill(const FeatureMap&, Proto::BrainConfig&) override {}
  } engagement_;
  struct FaceDetectOutput final : IBrainOutput {
    void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) override;
  } face_;
};

}  // namespace nimbra

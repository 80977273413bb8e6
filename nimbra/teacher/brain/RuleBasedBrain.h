#pragma once

#include "nimbra/teacher/brain/ConfigurableBrain.h"

namespace nimbra {

// Reacts to the child's answers: a score, or a right or wrong move.
class RuleBasedBrain final : public ConfigurableBrain {
 public:
  RuleBasedBrain();

  using ConfigurableBrain::Trigger;
  void Trigger(const Proto::BrainConfig& config) override;

 private:
  struct EvalResultOutput final : IBrainOutput {  // the reaction to a score
    void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) override;
  } evalResult_;
  struct EffectOutput final : IBrainOutput {  // a sticker for a low one
    void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) override;
  } effect_;
  struct GameResultOutput final : IBrainOutput {  // both for a move
    void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) override;
  } gameResult_;
};

}  // namespace nimbra

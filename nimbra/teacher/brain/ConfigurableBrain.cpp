/*
 * Runs one round of a brain: gathers the features of its inputs into one map, then hands map and
 * config to each output in turn. Outputs share the config, so a change by one is seen by the next.
 */
#include "nimbra/teacher/brain/ConfigurableBrain.h"

namespace nimbra {

const FeatureMap& BrainInputFactory::GetAllFeatures(bool update) {
  if (!update && !allFeatures_.empty()) return allFeatures_;
  allFeatures_.clear();
  // When two inputs give the same feature, merge keeps the earlier one's value.
  for (const Input& input : inputs_) allFeatures_.merge(input().GetFeatureMap());
  return allFeatures_;
}

std::optional<std::string> BrainInputFactory::GetFeature(FeatureName featureName, bool update) {
  const FeatureMap& features = GetAllFeatures(update);
  if (!features.contains(featureName)) return {};
  return features.at(featureName);
}

void BrainOutputFactroy::Fulfill(const FeatureMap& features, Proto::BrainConfig& config) const {
  for (IBrainOutput* output : outputs) output->Fulfill(features, config);
}

void ConfigurableBrain::Think(Proto::BrainConfig config) {
  const FeatureMap features = inputs_.GetAllFeatures(true);  // an output may trigger us again
  outputs_.Fulfill(features, config);
}

}  // namespace nimbra

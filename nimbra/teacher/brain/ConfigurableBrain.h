#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/brain/IBrain.h"

namespace nimbra {

// A brain's inputs. Each is looked up when it is read, as a manager may be made anew.
class BrainInputFactory {
 public:
  using Input = std::function<IBrainInput&()>;
  explicit BrainInputFactory(std::vector<Input> inputs) : inputs_(std::move(inputs)) {}

  // Without `update`, what was read last, if that was anything.
  const FeatureMap& GetAllFeatures(bool update);
  std::optional<std::string> GetFeature(FeatureName featureName, bool update);

 private:
  std::vector<Input> inputs_;
  FeatureMap allFeatures_;
};

// A brain's outputs, in the order in which they act.
struct BrainOutputFactroy {
  std::vector<IBrainOutput*> outputs;

  void Fulfill(const FeatureMap& features, Proto::BrainConfig& config) const;
};

class ConfigurableBrain : public IBrain {
 public:
  Proto::BrainConfig DefaultConfig;

  void UpdateConfig(const Proto::BrainConfig& config) { DefaultConfig = config; }
  using IBrain::Trigger;
  void Trigger() override { Trigger(DefaultConfig); }

 protected:
  ConfigurableBrain(BrainInputFactory inputs, BrainOutputFactroy outputs)
      : inputs_(std::move(inputs)), outputs_(std::move(outputs)) {}

  void Think(Proto::BrainConfig config);  // on a copy: the outputs may change it

 private:
  BrainInputFactory inputs_;
  BrainOutputFactroy outputs_;
};

}  // namespace nimbra

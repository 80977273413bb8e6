#pragma once

#include <memory>

#include "nimbra/framework/XSingleton.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class RuleBasedBrain;

// The modules' way to the teacher's reaction:
//
//   GameResultInput::S().RightMove();  // or a score has come from `RecordManager`
//   BrainProxy::S().Trigger(BrainConfig);
//
// The reaction's end ends the teacher's turn; without a reaction to play the turn ends at once.
// With no answer pending nothing happens at all.
class BrainProxy final : public XSingleton<BrainProxy> {
 public:
  BrainProxy();
  ~BrainProxy() override;

  void Trigger(const Proto::BrainConfig& config);
  void UpdateConfig(const Proto::BrainConfig& config);

 private:
  std::unique_ptr<RuleBasedBrain> brain_;
};

}  // namespace nimbra

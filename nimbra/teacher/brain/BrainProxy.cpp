/*
 * Forwards the modules' calls to the one rule-based brain it owns.
 */
#include "nimbra/teacher/brain/BrainProxy.h"

#include "nimbra/teacher/brain/RuleBasedBrain.h"

namespace nimbra {

BrainProxy::BrainProxy() : brain_(std::make_unique<RuleBasedBrain>()) {}
// Defined here because unique_ptr needs the complete brain type to delete it.
BrainProxy::~BrainProxy() = default;

void BrainProxy::Trigger(const Proto::BrainConfig& config) { brain_->Trigger(config); }

void BrainProxy::UpdateConfig(const Proto::BrainConfig& config) { brain_->UpdateConfig(config); }

}  // namespace nimbra

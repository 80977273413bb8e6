/*
 * Triggers the brain after 50 reports in a row without engagement, then counts afresh; a single
 * engaged report starts the count over.
 */
#include "nimbra/teacher/brain/EngagementInput.h"

#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/DynamicBrain.h"

namespace nimbra {

void EngagementInput::SetCurrentEngagement(float score) {
  constexpr float kEngagedAbove = 0.47f;
  // A score of exactly 0.47 counts as not engaged.
  duration_ = score > kEngagedAbove ? 0 : duration_ + 1;
  if (duration_ < BrainConst::ENGAGEMENT_MIN_DURATION) return;
  triggeredEngaged_ = BrainConst::ENGAGED_NO;
  duration_ = 0;
  DynamicBrain::S().Trigger();
}

}  // namespace nimbra

/*
 * Counts reports of one emotion and triggers the brain on the fifth. A different emotion takes
 * over only with a score of at least 0.7; a weaker one neither counts nor resets.
 */
#include "nimbra/teacher/brain/EmotionInput.h"

#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/DynamicBrain.h"

namespace nimbra {

void EmotionInput::SetCurrentEmotion(const std::string& emotion, float score) {
  if (emotion == currentEmotion_) {
    ++duration_;
  } else if (score >= BrainConst::EMOTION_MIN_SCORE) {
    currentEmotion_ = emotion;
    duration_ = 1;
  }
  if (duration_ < BrainConst::EMOTION_MIN_DURATION) return;
  // Set before the trigger, because the brain reads it during that call.
  triggeredEmotion_ = currentEmotion_;
  duration_ = 0;
  DynamicBrain::S().Trigger();
}

}  // namespace nimbra

/*
 * Counts reports with and without a face in a row and triggers the brain once a change has lasted.
 * Each report resets the opposite count, so one stray report restarts the wait.
 */
#include "nimbra/teacher/brain/FaceDetectInput.h"

#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/DynamicBrain.h"

namespace nimbra {

void FaceDetectInput::SetFacePresent(bool present) {
  facePresent_ = present;
  PresentDuration = present ? PresentDuration + 1 : 0;
  NotPresentduration = present ? 0 : NotPresentduration + 1;
  // This holds for every further report too, until IsPresentStatus changes or the run is broken.
  if (HasLeft() || HasReturned()) DynamicBrain::S().Trigger();
}

bool FaceDetectInput::HasLeft() const {
  return IsPresentStatus && NotPresentduration > BrainConst::FACE_NOT_PRESENT_DURATION;
}

bool FaceDetectInput::HasReturned() const {
  return !IsPresentStatus && PresentDuration > BrainConst::FACE_PRESENT_DURATION;
}

FeatureMap FaceDetectInput::GetFeatureMap() {
  return {{FeatureName::FacePresent, facePresent_ ? "True" : "False"}};
}

}  // namespace nimbra

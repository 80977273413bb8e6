/*
 * Reacts to what the emotion, engagement and face inputs have seen. A trigger from one input reads
 * all three and runs all outputs, so each output checks for its own feature before it acts.
 */
#include "nimbra/teacher/brain/DynamicBrain.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/brain/BrainConst.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/EmotionInput.h"
#include "nimbra/teacher/brain/EngagementInput.h"
#include "nimbra/teacher/brain/FaceDetectInput.h"

namespace nimbra {

DynamicBrain::DynamicBrain()
    : ConfigurableBrain(
          BrainInputFactory({EmotionInput::S, EngagementInput::S, FaceDetectInput::S}),
          {{&emotion_, &engagement_, &face_}}) {
  UpdateConfig(BrainExtends::CreateConfig());
}

DynamicBrain& DynamicBrain::S() { return Service<DynamicBrain>(); }

void DynamicBrain::Trigger(const Proto::BrainConfig& config) {
  if (!config.enabled()) Print("DynamicBrain Disabled.");
  Think(config);
}

void DynamicBrain::EmotionReactionOutput::Fulfill(const FeatureMap& features,
                                                  Proto::BrainConfig& config) {
  if (!config.behavior_config().enablemotionreact()) return;
  if (!features.contains(FeatureName::Emotion)) return;
  if (features.at(FeatureName::Emotion) == BrainConst::EMOTION_HAPPY) {
    Classroom::Current().CaptureHappyFace();
  }
}

void DynamicBrain::FaceDetectOutput::Fulfill(const FeatureMap& features, Proto::BrainConfig&) {
  if (!features.contains(FeatureName::FacePresent)) return Print("脸KEy出错");
  // The feature only has to be there: its value tells the latest report, while leaving and
  // returning are judged by the input's counters.
  if (FaceDetectInput::S().HasLeft()) {
    Classroom::Current().FaceLose();
  } else if (FaceDetectInput::S().HasReturned()) {
    Classroom::Current().FaceFound();
  }
}

}  // namespace nimbra

#include "nimbra/teacher/brain/RuleBasedBrain.h"

#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/DynamicBrain.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/brain/GameResultInput.h"
#include "nimbra/teacher/camera/StickEffect.h"

namespace nimbra {
namespace {

using BrainExtends::Animoji;

Classroom& Room() { return Classroom::Current(); }

// Whoever waits for a reaction must not wait for ever.
void PlayOrEndTurn(const Animoji* reaction, const char* output) {
  Teacher* teacher = Room().IsLessonScene() ? Room().GetTeacher() : nullptr;
  if (reaction && teacher) return teacher->PlayAnimoji(*reaction);
  PrintWarnning("Get no animoji in {0}", output);
  Room().StopAnimationAndAnimojiFinish();
}

void ShowNegativeFaceEffect(const Proto::BrainConfig& config) {
  const auto& effects = config.action_config().negativefaceeffects();
  if (!effects.empty()) StickEffect::AddStickerEffect(RandomItem(effects).stickername(), 3);
}

}  // namespace

RuleBasedBrain::RuleBasedBrain()
    : ConfigurableBrain(BrainInputFactory({EvalInput::S, GameResultInput::S}),
                        {{&evalResult_, &effect_, &gameResult_}}) {}

void RuleBasedBrain::Trigger(const Proto::BrainConfig& config) {
  if (!config.enabled()) Print("RuleBasedBrain Disabled.");
  DynamicBrain::S().DefaultConfig.set_enabled(false);
  Print("RuleBasedBrain triggered.");
  Think(config);
  DynamicBrain::S().DefaultConfig.set_enabled(true);
}

void RuleBasedBrain::EvalResultOutput::Fulfill(const FeatureMap& features,
                                               Proto::BrainConfig& config) {
  if (!features.contains(FeatureName::EvalScore)) return;
  const float score = BrainExtends::ParseEvalScore(features.at(FeatureName::EvalScore));
  Room().DecideThreeNoSpeak(score);
  Print("EvalResultOutput");

  const Animoji* reaction = nullptr;
  if (config.behavior_config().enableanimoji()) {
    const Classroom::Module module = Room().RunningModule();
    reaction =
        BrainExtends::SelectAnimoji(config, score, module.FeedbackMute, module.FeedbackPhoneme);
  }
  if (reaction) Print("EvalResultOutput - animoji json url: {0}", reaction->jsonurl());
  PlayOrEndTurn(reaction, "EvalResultOutput");
}

void RuleBasedBrain::EffectOutput::Fulfill(const FeatureMap& features, Proto::BrainConfig& config) {
  if (!config.behavior_config().enablefaceeffect()) return;
  if (!features.contains(FeatureName::EvalScore)) return;
  const float score = BrainExtends::ParseEvalScore(features.at(FeatureName::EvalScore));
  if (score >= Const::S().RIGHT_SCORE) return;
  StickerManager::S().TryShowNegativeSticker();
  ShowNegativeFaceEffect(config);
}

void RuleBasedBrain::GameResultOutput::Fulfill(const FeatureMap& features,
                                               Proto::BrainConfig& config) {
  if (!features.contains(FeatureName::BoolGameResult)) return;
  const bool right = features.at(FeatureName::BoolGameResult) == BrainConst::RIGHT_MOVE;

  if (config.behavior_config().enableanimoji()) {
    const auto& actions = config.action_config();
    const auto& listed = right ? actions.usedpositiveanimojis() : actions.usednegativeanimojis();
    std::vector<int> used(listed.begin(), listed.end());
    const Animoji* reaction = BrainExtends::SelectRandomAnimoji(
        right ? actions.positiveanimojis() : actions.negativeanimojis(), used);
    if (!reaction || Room().IsLessonScene()) PlayOrEndTurn(reaction, "GameResultOutput");
  }
  if (!right && config.behavior_config().enablefaceeffect()) ShowNegativeFaceEffect(config);
}

}  // namespace nimbra

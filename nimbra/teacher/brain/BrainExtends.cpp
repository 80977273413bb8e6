/*
 * Turns a module's feedback lists into reactions, picks one for a score, and reads scores and
 * answers from the host's JSON. InitAnimojis fills the lists that SelectAnimoji later draws from,
 * so it must run first. A draw goes through Pick, which lends the current teacher's memory of used
 * indexes, and GetNoRepeatIndex keeps the latest two out. The parsers work apart from this and
 * turn unreadable input into plain defaults.
 */
#include "nimbra/teacher/brain/BrainExtends.h"

#include "engine/io/Json.h"
#include "nimbra/delivery/AssetBundleManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/speech/NPLStatus.h"

namespace nimbra::BrainExtends {
namespace {

void Fill(Animojis& reactions, const google::protobuf::RepeatedPtrField<std::string>& ids,
          const Lecture::Lesson& lesson) {
  const auto& known = lesson.config().animojis();
  // The old reactions go first, so a pointer that SelectAnimoji returned earlier must not be used
  // after a refill. An id listed twice is added twice and is drawn more often.
  reactions.Clear();
  for (const std::string& id : ids) {
    if (known.contains(id)) *reactions.Add() = ToBAnimoji(known.at(id));
  }
}

const Animoji* Pick(const Animojis& reactions, std::vector<int> Teacher::*memory) {
  Teacher* teacher = Classroom::Current().GetTeacher();
  std::vector<int> none;
  // Both choices are lvalues, so the teacher's own list is extended and not a copy. Without a
  // teacher the index goes into the local list and is forgotten.
  return SelectRandomAnimoji(reactions, teacher ? teacher->*memory : none);
}

NPLStatus StatusOf(const Json& result) {
  const std::optional<int> status = ParseInt(TextOf(Member(result, "status")));
  if (!status) PrintWarnning("The result has no status");
  // A missing or unreadable status counts as status 0.
  return static_cast<NPLStatus>(status.value_or(0));
}

}  // namespace

Proto::BrainConfig CreateConfig() {
  Proto::BrainConfig config;
  config.set_enabled(true);
  config.mutable_action_config();
  auto& behavior = *config.mutable_behavior_config();
  behavior.set_enableanimoji(true);
  behavior.set_enableanimation(true);
  behavior.set_enablefaceeffect(true);
  behavior.set_enablebgeffect(true);
  behavior.set_enablemotionreact(true);
  behavior.set_enableengagementreact(true);
  behavior.set_enablezibboanimation(true);
  return config;
}

void InitAnimojis(Proto::BrainConfig::ActionConfig& config, const Lecture::LessonModule& data,
                  const Lecture::Lesson& lesson) {
  config.clear_usedpositiveanimojis();
  config.clear_usednegativeanimojis();
  Fill(*config.mutable_positiveanimojis(), data.feedback_positive(), lesson);
  Fill(*config.mutable_muteanimojis(), data.feedback_mute(), lesson);
  Fill(*config.mutable_neutralanimojis(), data.feedback_neutral(), lesson);
  Fill(*config.mutable_negativeanimojis(), data.feedback_negative(), lesson);
}

Animoji ToBAnimoji(const Lecture::Animoji& an) {
  Animoji reaction;
  reaction.set_jsonurl(an.facetracking());
  reaction.set_voiceurl(an.audio());
  // Only the first clip is taken. Its name comes from the bundle's URL, not from the record's
  // path.
  if (!an.animation_clips().empty()) {
    reaction.set_animation(AssetBundleManager::S().GetPathURL(an.animation_clips(0).path()).Name());
  }
  return reaction;
}

const Animoji* SelectAnimoji(const Proto::BrainConfig& config, float score, bool feedbackMute,
                             bool phoneme) {
  Print("----SelectAnimoji score:{0},feedbackMute:{1},phoneme:{2}", score, feedbackMute, phoneme);
  const auto& actions = config.action_config();
  if (feedbackMute) return Pick(actions.muteanimojis(), &Teacher::UsedMuteAnimojis);

  const Const& marks = Const::S();
  const float low = phoneme ? marks.P_THRESHOLD2 : marks.RIGHT_SCORE;
  const float high = phoneme ? marks.P_THRESHOLD3 : marks.THRESHOLD3;
  const Classroom::Module module = Classroom::Current().RunningModule();
  // With low 0.6 and high 0.8, a score of 0.7 is positive in a module without neutral reactions
  // and neutral in one with them. A score of 0.5 is negative, except in a module that has neutral
  // but not neutralAndNegative, which gets null.
  if (score >= (module.neutral ? high : low)) {
    if (module.neutral) Print("----SelectAnimoji feedback_positive");
    return Pick(actions.positiveanimojis(), &Teacher::UsedPositiveAnimojis);
  }
  if (score >= low) return Pick(actions.neutralanimojis(), &Teacher::UsedNeutralAnimojis);
  if (!module.neutral || module.neutralAndNegative) {
    return Pick(actions.negativeanimojis(), &Teacher::UsedNegativeAnimojis);
  }
  PrintWarnning("Animoji is null!");
  return nullptr;
}

const Animoji* SelectRandomAnimoji(const Animojis& animojis, std::vector<int>& used) {
  if (animojis.empty()) {
    PrintWarnning("Animoji is null!");
    return nullptr;
  }
  // The index is drawn before it is added, so the draw sees only earlier picks. The list must not
  // be empty here, as index 0 comes back even when no candidate is left.
  used.push_back(GetNoRepeatIndex(animojis.size(), used));
  return &animojis[used.back()];
}

int GetNoRepeatIndex(int count, const std::vector<int>& used) {
  std::vector<int> candidates = Indexes(std::max(count, 0));
  // With count 4 and used 3, 1, 2 the last two go and 0 or 3 is drawn. An index left over from a
  // longer list removes nothing. A single reaction has no candidate after its first use and
  // repeats as 0.
  for (const int recent : std::span(used).last(std::min<size_t>(used.size(), 2))) {
    std::erase(candidates, recent);
  }
  return RandomItem(candidates);
}

float ParseEvalScore(const std::string& json) {
  Print("----ParseEvalScore:{0}", json);
  const Json result = ParseJson(json).value_or(nullptr);
  const std::optional<float> all = ParseFloat(TextOf(Member(result, "all")));
  // This comes before the status check, so empty audio without a score gives 0 and not
  // kEmptyAudioScore.
  if (!all) {
    PrintWarnning("The evaluation has no score");
    return 0;
  }
  if (*all > 1) PrintWarnning("The evaluation's score is {0}: \"all\" runs from 0 to 1", *all);
  if (StatusOf(result) == NPLStatus::EMPTY_AUDIO) return kEmptyAudioScore;

  const Const& levels = Const::S();
  // The score is divided by the level's threshold: 0.6 with a threshold of 1.2 becomes 0.5. A
  // threshold below 1 raises it, possibly above 1. Other levels leave it as it is.
  if (levels.EVAL_LV_PLAYERPRF == -1) return *all / levels.EVAL_LV_EASY_TRESH;
  if (levels.EVAL_LV_PLAYERPRF == 1) return *all / levels.EVAL_LV_HARD_TRESH;
  return *all;
}

std::string ParseAsrString(const std::string& json) {
  const Json result = ParseJson(json).value_or(nullptr);
  if (Member(result, "answer").is_null()) {
    PrintWarnning("The recognition has no answer");
    return {};
  }
  const NPLStatus status = StatusOf(result);
  // With any status but None the answer is dropped, even when it has text.
  return status == NPLStatus::None ? TextOf(Member(result, "answer")) : ToString(status);
}

}  // namespace nimbra::BrainExtends

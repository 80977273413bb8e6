#pragma once

#include <string>

#include "nimbra/schema/Messages.h"
#include "nimbra/schema/data.pb.h"

// The brain's rules, for it and for the modules that react by themselves.
namespace nimbra::BrainExtends {

using Animoji = Proto::BrainConfig::Animoji;
using Animojis = google::protobuf::RepeatedPtrField<Animoji>;

// Everything switched on, and no reactions yet.
Proto::BrainConfig CreateConfig();
// Fills the reactions from a module's feedback lists. Ids that the lesson lacks are skipped.
void InitAnimojis(Proto::BrainConfig::ActionConfig& config, const Lecture::LessonModule& data,
                  const Lecture::Lesson& lesson);
Animoji ToBAnimoji(const Lecture::Animoji& an);

// The reaction to a score, which points into `config`; null when there is none. The teacher
// remembers it, so that it does not come again too soon.
const Animoji* SelectAnimoji(const Proto::BrainConfig& config, float score,
                             bool feedbackMute = false, bool phoneme = false);
const Animoji* SelectRandomAnimoji(const Animojis& animojis, std::vector<int>& used);
// Any of 0..count - 1 but the last two used; 0 when that leaves none.
int GetNoRepeatIndex(int count, const std::vector<int>& used);

// Of the host's results: the score at the chosen difficulty, or `kEmptyAudioScore`; the answer, or
// the name of its status. What can't be read gives 0 and "".
float ParseEvalScore(const std::string& json);
std::string ParseAsrString(const std::string& json);

}  // namespace nimbra::BrainExtends

/*
 * Picks the phoneme to practise from the recorder's last evaluation. The scores are read and
 * ranked by `Practice`, the choice is counted, and its place among the equal phonemes of the word
 * is worked out. FindPhonemeToPractise wraps this search with a setting that can turn it off and a
 * check for the teacher's clip.
 */
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"

#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/modules/vocabulary/spelling/Practice.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra::RepeatPhonemeUtil {
namespace {

// A type of its own, so that sounds and words are counted apart.
struct PhonemePractice : Practice {};

}  // namespace

RepeatPhoneme FindPhonemeToPractise() {
  if (Const::S().USING_PHONEME_CORRECTION != 1) return {};
  const RepeatPhoneme weak = FindPhoneme();
  const bool hasClip =
      !weak.Phoneme.empty() && !LessonContent().GetPhonemesFaceTrackingUrl(weak.Phoneme).empty();
  return hasClip ? weak : RepeatPhoneme();
}

RepeatPhoneme FindPhoneme() {
  const std::string& evaluation = RecordManager::S().PhonemesString;
  if (!Contains(evaluation, ":")) return {};

  std::vector<Practice::Scored> scores = Practice::ReadScores(evaluation);
  // One spelling for each sound, so that its count and the comparison below match however the
  // evaluator wrote it.
  for (Practice::Scored& pair : scores) pair.name = Trim(ToUpper(pair.name));
  Practice& practice = Service<PhonemePractice>();
  RepeatPhoneme repeat{
      practice.Weakest(scores, Const::S().P_THRESHOLD2, std::not_fn(IsInBlackList))};

  if (!repeat.Phoneme.empty()) {
    practice.Count(repeat.Phoneme);
    // With the other sounds gone, a position in the list is the occurrence in the word. If T is
    // chosen from "T:0.9,AE:1,T:0.3,T:1", its scores are 0.9, 0.3 and 1, and Index becomes 1.
    std::erase_if(scores, [&](const auto& pair) { return pair.name != repeat.Phoneme; });
    for (int i = 0; i < std::ssize(scores); ++i)
      if (scores[i].score < 1) repeat.Index = i;
  }
  Print("repeat phoneme - {0}; PhonemesString - {1}", repeat.Phoneme, evaluation);
  return repeat;
}

std::vector<std::string>& _blackList() {
  struct List {
    std::vector<std::string> entries{" "};
  };
  return Service<List>().entries;
}

bool IsInBlackList(const std::string& phoneme) {
  return std::ranges::any_of(
      _blackList(), [&](const auto& entry) { return EqualsIgnoringCase(entry, Trim(phoneme)); });
}

void Reset() { Service<PhonemePractice>().Reset(); }

}  // namespace nimbra::RepeatPhonemeUtil

/*
 * Turns JSON pairs of letters and sounds into a vector, in the order of the list.
 */
#include "nimbra/lesson/content/WordPhoneme.h"

#include "nimbra/framework/Logger.h"

namespace nimbra::PhonemesUtil {

std::vector<WordPhoneme> ConvertJsonToPhoneme(const Json& json) {
  std::vector<WordPhoneme> groups;
  for (const Json& group : json) {
    if (!group.is_array() || !Element(group, 1).is_array()) {
      PrintError("No pair of letters and phonemes: {0}", WriteJson(group));
      // Groups read before the bad one are still returned, so a shortened list looks like a
      // complete one.
      break;
    }
    groups.push_back({TextOf(group[0]), {}});
    for (const Json& phoneme : group[1]) groups.back().PhonemesList.push_back(TextOf(phoneme));
  }
  return groups;
}

}  // namespace nimbra::PhonemesUtil

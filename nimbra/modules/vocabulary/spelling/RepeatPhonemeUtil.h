// Which sound of the word that was evaluated last the child should say again.
#pragma once

#include <string>

#include "nimbra/modules/vocabulary/spelling/RepeatPhoneme.h"

namespace nimbra::RepeatPhonemeUtil {

// The weakest, at its last occurrence that was not perfect. None is asked of a child more than
// twice while the app runs.
RepeatPhoneme FindPhoneme();
// The same, but none if the learner's record forbids the practice or the teacher can't say it.
RepeatPhoneme FindPhonemeToPractise();
std::vector<std::string>& _blackList();  // never chosen; each user record replaces it
bool IsInBlackList(const std::string& phoneme);
void Reset();

}  // namespace nimbra::RepeatPhonemeUtil

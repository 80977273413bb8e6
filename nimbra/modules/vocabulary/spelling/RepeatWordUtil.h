// Which word of the sentence that was evaluated last the child should say again.
#pragma once

#include <string>
#include <vector>

#include "engine/io/Json.h"

namespace nimbra::RepeatWordUtil {

// The weakest of the keywords, else of all words, in lower case; empty when all were good enough.
// None is asked of a child more than twice while the app runs.
std::string FindWord(const std::string& text, const engine::Json& keywords);
// One of those two searches; it does not count as a choice.
std::string FindWordByKeywords(const std::vector<std::string>& words, const engine::Json& keywords,
                               bool useKeywords);

std::vector<std::string>& _blackList();  // never chosen; each user record replaces it
bool IsInBlackList(const std::string& word);
bool IsInKeyWords(const std::string& word, const engine::Json& keywords);  // without any, all are
inline bool CheckWordCount(const std::string& /*word*/) { return true; }
void Reset();

}  // namespace nimbra::RepeatWordUtil

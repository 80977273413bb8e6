/*
 * Picks the word of a sentence to say again from the recorder's last evaluation. The sentence's
 * words are matched with the scores by position, then `Practice` looks for the weakest, first
 * among the keywords and then among all words. Only the final choice is counted, by FindWord.
 */
#include "nimbra/modules/vocabulary/spelling/RepeatWordUtil.h"

#include <iterator>
#include <sstream>

#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "nimbra/delivery/FileUtil.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/modules/vocabulary/spelling/Practice.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra::RepeatWordUtil {
namespace {

struct WordPractice : Practice {};

// No empty ones: a quotation mark at the start must not shift the words against their scores.
std::vector<std::string> WordsOf(const std::string& text) {
  std::istringstream stream(FileUtil::FormateStr(text));
  return {std::istream_iterator<std::string>(stream), {}};
}

}  // namespace

std::string FindWord(const std::string& text, const Json& keywords) {
  const std::string& evaluation = RecordManager::S().ReturnedString;
  if (!Contains(evaluation, ":")) return {};

  const std::vector<std::string> words = WordsOf(text);
  std::string word = FindWordByKeywords(words, keywords, true);
  // Reached when no keyword is weak enough, or those that are have been used up or are
  // blacklisted.
  if (word.empty()) word = FindWordByKeywords(words, keywords, false);
  if (!word.empty()) Service<WordPractice>().Count(word);
  Print("repeat word - {0}; ReturnedString - {1}", word, evaluation);
  return word;
}

std::string FindWordByKeywords(const std::vector<std::string>& words, const Json& keywords,
                               bool useKeywords) {
  std::vector<Practice::Scored> scores = Practice::ReadScores(RecordManager::S().ReturnedString);
  // Words and scores are paired by position, so whatever one list has beyond the other is dropped:
  // three scores for two words leave two. This is why ReadScores keeps a place for a pair without
  // a number.
  scores.resize(std::min(scores.size(), words.size()));
  // The name comes from the sentence and not from the evaluator. In lower case, "The" and "the"
  // share one count and both meet the blacklist.
  for (size_t i = 0; i < scores.size(); ++i) scores[i].name = ToLower(words[i]);
  return Service<WordPractice>().Weakest(scores, Const::S().RIGHT_SCORE, [&](const auto& word) {
    return !IsInBlackList(word) && (!useKeywords || IsInKeyWords(word, keywords));
  });
}

std::vector<std::string>& _blackList() {
  struct List {
    std::vector<std::string> entries{"a", "an", "the"};
  };
  return Service<List>().entries;
}

bool IsInBlackList(const std::string& word) {
  // Only the word is put in lower case, so entries of the list must already be so to match.
  return std::ranges::count(_blackList(), Trim(ToLower(word))) > 0;
}

bool IsInKeyWords(const std::string& word, const Json& keywords) {
  if (!keywords.is_array() || keywords.empty()) return true;
  return std::any_of(keywords.begin(), keywords.end(), [&](const Json& keyword) {
    return EqualsIgnoringCase(Trim(TextOf(keyword)), Trim(word));
  });
}

void Reset() { Service<WordPractice>().Reset(); }

}  // namespace nimbra::RepeatWordUtil

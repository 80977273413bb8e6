/*
 * Turns a JSON entry into a point with its time, hint, words and sentences. Answer word and letter
 * positions rest on the first word, so an entry without words returns before they are read.
 */
#include "nimbra/video/older/InteractionInfo.h"

#include "nimbra/Engine.h"

namespace nimbra {
namespace {

// Leaves out empty texts, which moves later ones up: "cat", "", "dog" gives dog index 1.
std::vector<std::string> TextsOf(const Json& list) {
  std::vector<std::string> texts;
  for (const Json& entry : list) {
    if (!TextOf(entry).empty()) texts.push_back(TextOf(entry));
  }
  return texts;
}

}  // namespace

InteractionInfo InteractionInfo::Read(const Json& entry) {
  InteractionInfo info;
  info.InteractionName = TextOf(Member(entry, "session_name"));
  info.InteractionTime = ReadTime(entry);
  info.InteractionHint = TextOf(Member(entry, "directions", "hint"));
  info.InteractionWords = TextsOf(Member(entry, "words"));
  info.InteractionSentences = TextsOf(Member(entry, "sentences"));
  if (info.InteractionWords.empty()) return info;

  const std::string& first = info.InteractionWords[0];
  const std::string answer = TextOf(Member(entry, "answer_word"));
  info.InteractionAnswerWord = answer.empty() ? first : answer;
  for (const Json& position : Member(entry, "spell_letters", first)) {
    // An unreadable position becomes -1, which SpellInteraction drops as out of range.
    info.SpellLettersIndex.push_back(IntOf(position, -1));
  }
  return info;
}

}  // namespace nimbra

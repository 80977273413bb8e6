#include "tools/course/Letters.h"

#include <algorithm>
#include <cctype>

namespace course {
namespace {

// Of 'ai' and 'st'. Several groups with a vowel, as 'go' has, are a word.
std::string SoundsOnCard(const Word& word) {
  if (word.name.size() < 2 || word.name != Lower(word.name) ||
      word.picture != "'" + word.name + "'")
    return "";
  std::string sounds;
  int groups = 0;
  for (const std::string& group : Pieces(word.sounds, " ")) {
    const std::vector<std::string> heard = Pieces(group.substr(group.find('=')), "=+");
    for (const std::string& sound : heard) sounds += (sounds.empty() ? "" : " ") + sound;
    groups += !heard.empty();
  }
  return groups > 1 && sounds.find_first_of("AEIOU") != sounds.npos ? "" : sounds;
}

}  // namespace

std::string LetterName(char letter) {
  const std::string capital(1, static_cast<char>(std::toupper(static_cast<unsigned char>(letter))));
  return capital == "A" ? "/EY/" : capital + ".";  // alone, "A" would be read as the article
}

std::string Spoken(const Word& word) {
  const std::string& name = word.name;
  if (const std::string sounds = SoundsOnCard(word); !sounds.empty()) return "/" + sounds + "/";
  const bool isLetter = name.size() == 1 || Lower(name) == std::string(2, name.back());
  return isLetter ? LetterName(name.front()) : name + ".";
}

Json EtymonConfig(Author& author, const Outline& parts, const Json& groups) {
  Json items = Json::array();
  auto group = groups.begin();
  for (const std::string& part : Pieces(parts.value, " ")) {
    const bool isRoot = part.size() > 2 && part.starts_with('[') && part.ends_with(']');
    const std::string letters = isRoot ? part.substr(1, part.size() - 2) : part;

    std::string spelled, sounds;
    for (; group != groups.end() && spelled.size() < letters.size(); ++group) {
      spelled += group->at(0).get<std::string>();
      for (const std::string sound : group->at(1)) sounds += (sounds.empty() ? "" : " ") + sound;
    }
    if (spelled != letters) parts.Fail(letters + " is not the next of the word's letter groups");
    if (sounds.empty()) parts.Fail(letters + " is silent");
    items.push_back({{"chars", letters},
                     {"state", isRoot ? "main" : "assist"},
                     {"animoji_id", author.Utterance("/" + sounds + "/", parts)}});
  }
  if (group != groups.end()) parts.Fail("the parts end before the word does");
  const auto isRoot = [](const Json& item) { return item.at("state") == "main"; };
  if (items.size() > 3 || std::ranges::count_if(items, isRoot) != 1)
    parts.Fail("a word has one root, in brackets, and one or two other parts");
  return {{"items", items}};
}

Json LetterWords(Author& author, const Word& letter, const Outline& words) {
  Json utterances = Json::object();
  for (const std::string& word : Pieces(words.value, ", ")) {
    if (Lower(word).front() != Lower(letter.name).front())
      words.Fail(word + " does not begin with " + letter.name);
    utterances[word] = author.Utterance(word, words);
  }
  return utterances;
}

}  // namespace course

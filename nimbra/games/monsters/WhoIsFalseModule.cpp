#include "nimbra/games/monsters/WhoIsFalseModule.h"

#include <set>

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"

namespace nimbra {
namespace {

// Each is one letter away from a word that children learn, such as "duck", "ship" or "crab".
bool IsRude(const std::string& spelling) {
  static const std::set<std::string> kRude{
      "ass",  "bitch", "cock", "crap", "cum",  "cunt", "damn", "dick", "fag",  "fuck", "hell",
      "piss", "porn",  "rape", "sex",  "shit", "slut", "tit",  "twat", "wank", "whore"};
  return kRude.contains(ToLower(spelling));
}

}  // namespace

std::string WhoIsFalseModule::Misspell(const std::string& word) {
  // Where each character begins, so that none of several bytes is cut up; and the end.
  std::vector<size_t> starts{0};
  for (size_t i = 1; i <= word.size(); ++i)
    if ((word[i] & 0xC0) != 0x80) starts.push_back(i);

  for (;;) {
    std::string spelling = word;
    const int place = RandomInt(0, starts.size() - 1);
    if (word[starts[place]] == ' ') continue;  // a gap is no letter
    spelling.replace(starts[place], starts[place + 1] - starts[place], 1, RandomInt('a', 'z'));
    if (ToLower(spelling) != ToLower(word) && !IsRude(spelling)) return spelling;
  }
}

void WhoIsFalseModule::Describe(Fields& fields) {
  WhoIsTrueGameModule::Describe(fields);
  fields("IntroZibbo", IntroZibbo)("StartPos", _startPos);
}

std::vector<int> WhoIsFalseModule::WordsToAsk() {
  std::vector<int> words = WordPool({.ignoresRange = true});
  std::erase_if(words, [](int word) { return Trim(NameOf(word)).empty(); });
  return words;
}

std::vector<std::string> WhoIsFalseModule::LabelsFor(int word, int count) const {
  std::vector<std::string> labels(count, NameOf(word));
  labels.front() = Misspell(labels.front());
  return labels;
}

Routine WhoIsFalseModule::MonsterMove() {
  PlaySound("AlbumSound/BGM_xiangce_BT", 0.2f);
  SceneObject* zibbo = IntroZibbo->object;
  zibbo->SetActive(true);
  co_await Tween::MoveLocal(zibbo, _startPos->LocalPosition(), 0.2f).From().With(Ease::Linear);
  co_await IntroZibbo->Play("huanchong");
  IntroZibbo->Play("introduce", true);
  co_await PlaySound("WhoIsFalse", 0.5f);
  co_await IntroZibbo->Play("xiaoshi");
  zibbo->SetActive(false);
  co_await WhoIsTrueGameModule::MonsterMove();
}

Routine WhoIsFalseModule::EndSen() {
  co_await WhoIsTrueGameModule::EndSen();
  co_await PlayCheer(0.2f);
  co_await Seconds(0.5f);
}

}  // namespace nimbra

/*
 * Reverses the parent's game: the monster to tap is the one whose word is misspelt. The rounds,
 * the taps and the readings stay with the parent, which calls these overrides for its words,
 * labels, entrance and end.
 */
#include "nimbra/games/monsters/WhoIsFalseModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/lesson/parts/Misspell.h"

namespace nimbra {

void WhoIsFalseModule::Describe(Fields& fields) {
  WhoIsTrueGameModule::Describe(fields);
  fields("IntroZibbo", IntroZibbo)("StartPos", _startPos);
}

std::vector<int> WhoIsFalseModule::WordsToAsk() {
  std::vector<int> words = WordPool({.ignoresRange = true});
  // A blank name has no letter that could be made wrong.
  std::erase_if(words, [](int word) { return Trim(NameOf(word)).empty(); });
  return words;
}

std::vector<std::string> WhoIsFalseModule::LabelsFor(int word, int count) const {
  std::vector<std::string> labels(count, NameOf(word));
  // The parent takes the first label as the one to find, so here IsRight marks the misspelt word.
  labels.front() = Misspell(labels.front(), 'y');
  return labels;
}

Routine WhoIsFalseModule::MonsterMove() {
  PlaySound("AlbumSound/BGM_xiangce_BT", 0.2f);
  SceneObject* zibbo = IntroZibbo->object;
  zibbo->SetActive(true);
  co_await Tween::MoveLocal(zibbo, _startPos->LocalPosition(), 0.2f).From().With(Ease::Linear);
  co_await IntroZibbo->Play("huanchong");
  // Not awaited, as it loops until "xiaoshi" takes its place after the speech.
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

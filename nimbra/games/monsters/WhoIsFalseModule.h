#pragma once

#include "nimbra/games/monsters/WhoIsTrueGameModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// All monsters show the picture's word, but one has a letter wrong. Zibbo explains it first.
class WhoIsFalseModule final : public WhoIsTrueGameModule {
 public:
  // With one character changed to another of a to y, and never rude; a capital alone is no mistake.
  // The word must not be empty.
  static std::string Misspell(const std::string& word);

  void Describe(Fields& fields) override;

 private:
  std::vector<int> WordsToAsk() override;
  std::vector<std::string> LabelsFor(int word, int count) const override;
  Routine MonsterMove() override;
  Routine EndSen() override;

  Ref<SkeletonView> IntroZibbo;
  Ref<SceneObject> _startPos;
};

}  // namespace nimbra

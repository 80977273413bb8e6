#pragma once

#include "nimbra/games/monsters/WhoIsTrueGameModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// All monsters show the picture's word, but one has a letter wrong. Zibbo explains it first.
class WhoIsFalseModule final : public WhoIsTrueGameModule {
 public:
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

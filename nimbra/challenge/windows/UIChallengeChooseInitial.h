#pragma once

#include "nimbra/challenge/windows/ChoiceWindow.h"

namespace nimbra {

// A word without its first letter, which the answer fills in.
class UIChallengeChooseInitial final : public ChoiceWindow {
 public:
  UIChallengeChooseInitial()
      : ChoiceWindow(
            {.hiddenAtFirst = false, .rowByRow = false, .settle = 0, .eagerButton = true}) {}

  void Describe(Fields& fields) override;
  void ShowResult(std::optional<int> selected) override;

 private:
  void ShowQuestion() override;
  void Spell(std::string initial);
};

}  // namespace nimbra

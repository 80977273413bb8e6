#pragma once

#include "nimbra/lesson/dialogs/YesNoPanel.h"

namespace nimbra {

// The question in the middle of a book: bubbles over the page, which fade with the answer.
class ReadAgainPanel final : public YesNoPanel {
 public:
  void Describe(Fields& fields) override;

 private:
  void BringHint() override { GrowIn(HintCG); }
  void DropHint() override;
  Routine AnswerAndLeave() override;

  Ref<CanvasGroup> PanelCG;
};

}  // namespace nimbra

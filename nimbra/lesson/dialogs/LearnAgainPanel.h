#pragma once

#include "nimbra/lesson/dialogs/YesNoPanel.h"

namespace nimbra {

// The question at a module's end: it covers the content, and slides away with the answer.
class LearnAgainPanel final : public YesNoPanel {
 public:
  void Describe(Fields& fields) override;

  void ClearBGAndTextColor();  // for a module with a dark picture of its own behind it
  void ClickPanelShow(Callback<> no, Callback<> yes) { ShowButton(std::move(yes), std::move(no)); }
  void YseDeal() { YesClick(); }
  void NoDeal() { NoClick(); }

 private:
  void ComeIn() override;
  void BringHint() override;
  void DropHint() override;
  Routine AnswerAndLeave() override;

  Ref<SceneObject> CloudBG, MicBG;
  Ref<SceneObject> Signs;  // a tick and a cross, as long as the hint
};

}  // namespace nimbra

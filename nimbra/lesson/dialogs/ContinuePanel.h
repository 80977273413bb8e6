#pragma once

#include "nimbra/framework/UIPanel.h"

namespace nimbra {

// Asks whether an unfinished lesson goes on where it was left.
class ContinuePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Callback<bool> CallBack;

  void ContinueLesson() { Answer(true); }
  void ClosePanel() { Answer(false); }

 private:
  void OnStart() override;
  void Answer(bool goesOn);
};

}  // namespace nimbra

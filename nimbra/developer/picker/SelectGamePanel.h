#pragma once

#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/framework/UIPanel.h"

namespace nimbra {

// Chooses the shipped JSON that a game under development reads.
class SelectGamePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void Choose(E_GAME_TYPE game);
};

}  // namespace nimbra

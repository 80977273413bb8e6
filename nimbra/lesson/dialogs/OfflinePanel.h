#pragma once

#include "nimbra/framework/UIPanel.h"

namespace nimbra {

// Says that the network is gone. Its only button leaves the lesson.
class OfflinePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  void Exit();
};

}  // namespace nimbra

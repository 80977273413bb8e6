#pragma once

#include "nimbra/framework/UIPanel.h"

namespace nimbra {

// One button for each category's course list.
class SelectLessonPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;
};

}  // namespace nimbra

#pragma once

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Dropdown;
class InputField;
}  // namespace engine

namespace nimbra {

// Lessons or assessments, and who the learner is said to be.
class SelectModePanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  Ref<InputField> Name;
  Ref<Dropdown> Sex;
  Ref<Dropdown> Age;

 private:
  void OpenLessonMode();
  void OnAssessmentModeClick();
  void EnterClick();
};

}  // namespace nimbra

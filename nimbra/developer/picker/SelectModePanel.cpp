/*
 * Leads from the mode page to the lesson categories or straight to the assessment list, and sends
 * the learner details entered on it. The two ways onward open the next panel before closing this
 * one; sending the details leaves it open.
 */
#include "nimbra/developer/picker/SelectModePanel.h"

#include "engine/core/Fields.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/screens/DownloadingPanel.h"
#include "nimbra/developer/picker/SelectLessonPanel.h"
#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void SelectModePanel::Describe(Fields& fields) {
  fields("Name", Name)("Sex", Sex)("Age", Age);
  fields.Operation("OnLessonModeClick", [this] { OpenLessonMode(); });
  fields.Operation("OpenLessonMode", [this] { OpenLessonMode(); });
  fields.Operation("OnAssessmentModeClick", [this] { OnAssessmentModeClick(); });
  fields.Operation("OnGameModeClick", [] { LogError("Unsupport Mode"); });
  fields.Operation("EnterClick", [this] { EnterClick(); });
  fields.Operation("TempBackiOS", [] { ApplicationManager::ExitNimbra(ExitCode::Done); });
  // These operations are registered with empty callbacks, so calling one of them has no effect and
  // the panel stays as it is.
  for (const char* idle : {"OnLevelModeClick", "OpenLevelMode", "ToISeeYou", "GoToZibboHome"}) {
    fields.Operation(idle, [] {});
  }
}

void SelectModePanel::OpenLessonMode() {
  UIManager::S().OpenUIPanel<SelectLessonPanel>();
  Close();
}

void SelectModePanel::OnAssessmentModeClick() {
  // The manager closes the downloading panel when the list arrives or fails, so it has to be open
  // before the request.
  UIManager::S().OpenUIPanel<DownloadingPanel>();
  SelectLessonsManager::S().OnAssessmentClick();
  Close();
}

void SelectModePanel::EnterClick() {
  // The three texts are read at the moment of the click, so later edits are sent only by another
  // click.
  UserDataManager::S().SendUserInfo(Name->GetText(), Sex->ChosenText(), Age->ChosenText());
}

}  // namespace nimbra

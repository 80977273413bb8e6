#include "nimbra/developer/picker/SelectLessonsScene.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/picker/SelectLessonsManager.h"
#include "nimbra/developer/picker/SelectModePanel.h"
#include "nimbra/developer/picker/StartAppPanel.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

// It may follow a loading screen, or a lesson that is running or paused.
void SelectLessonsScene::PreLoad() {
  ApplicationManager::S().ClearCourseAway();
  SetTimeScale(1);
}

void SelectLessonsScene::Loaded() {
  AppScene::Loaded();
  UIManager::S().HideTransCam();
  UIManager::S().OpenUIPanel<StartAppPanel>();
}

void SelectLessonsScene::Unload() {
  // A list that is still on its way would open over the next course.
  if (SelectLessonsManager* manager = SelectLessonsManager::TryGet()) manager->StopAllRoutines();
  UIManager::TryClose<SelectModePanel>();
}

}  // namespace nimbra

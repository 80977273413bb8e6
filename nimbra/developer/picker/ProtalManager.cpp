/*
 * Offers two operations that the scene's buttons can call, each opening one panel through the UI
 * manager. OpenModePanel is also a public method because StartAppPanel calls it directly.
 */
#include "nimbra/developer/picker/ProtalManager.h"

#include "engine/core/Fields.h"
#include "nimbra/developer/picker/SelectLessonPanel.h"
#include "nimbra/developer/picker/StartAppPanel.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

void ProtalManager::Describe(Fields& fields) {
  fields.Operation("OpenModePanel", [this] { OpenModePanel(); });
  fields.Operation("OpenStartPanel", [] { UIManager::S().OpenUIPanel<StartAppPanel>(); });
}

void ProtalManager::OpenModePanel() { UIManager::S().OpenUIPanel<SelectLessonPanel>(); }

}  // namespace nimbra

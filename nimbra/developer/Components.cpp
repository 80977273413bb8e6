#include "nimbra/Components.h"

#include "nimbra/developer/diagnostics/OutLog.h"
#include "nimbra/developer/diagnostics/Placeholders.h"
#include "nimbra/developer/diagnostics/Test.h"
#include "nimbra/developer/picker/LessonIcon.h"
#include "nimbra/developer/picker/LessonsPanel.h"
#include "nimbra/developer/picker/ProtalManager.h"
#include "nimbra/developer/picker/SelectGamePanel.h"
#include "nimbra/developer/picker/SelectLessonDragMessage.h"
#include "nimbra/developer/picker/SelectLessonPanel.h"
#include "nimbra/developer/picker/SelectModePanel.h"
#include "nimbra/developer/picker/StartAppPanel.h"
#include "nimbra/developer/picker/UIKestovoAPTest.h"

namespace nimbra {

void AddDeveloperComponents(ComponentTypes& types) {
  types.Add<ProtalManager, StartAppPanel, SelectModePanel, SelectLessonPanel, SelectGamePanel,
            LessonsPanel, LessonIcon, SelectLessonDragMessage, UIKestovoAPTest>();
  types.Add<OutLog, developer::Test, ExampleCam, CustomEmptyPostProcessing>();
}

}  // namespace nimbra

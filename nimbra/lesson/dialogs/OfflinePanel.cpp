#include "nimbra/lesson/dialogs/OfflinePanel.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/LessonManager.h"

namespace nimbra {

void OfflinePanel::Describe(Fields& fields) {
  fields.Operation("Exit", [this] { Exit(); });
}

void OfflinePanel::Exit() { LessonManager::S().RetryLesson(RetryType::Break); }

}  // namespace nimbra

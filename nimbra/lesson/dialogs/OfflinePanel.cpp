/*
 * Passes the button's press to the running lesson, which is told to break off; nothing here closes
 * the panel.
 */
#include "nimbra/lesson/dialogs/OfflinePanel.h"

#include "engine/core/Fields.h"
#include "nimbra/lesson/room/RunningLesson.h"

namespace nimbra {

void OfflinePanel::Describe(Fields& fields) {
  fields.Operation("Exit", [this] { Exit(); });
}

void OfflinePanel::Exit() { RunningLesson::Current().RetryLesson(RetryType::Break); }

}  // namespace nimbra

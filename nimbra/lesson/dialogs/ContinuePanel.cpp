/*
 * Turns both buttons into one call of `CallBack`, true to go on and false to stop, and then closes
 * the panel.
 */
#include "nimbra/lesson/dialogs/ContinuePanel.h"

#include "engine/core/Fields.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {

void ContinuePanel::Describe(Fields& fields) {
  fields.Operation("ContinueLesson", [this] { ContinueLesson(); });
  fields.Operation("ClosePanel", [this] { ClosePanel(); });
}

void ContinuePanel::OnStart() {
  // Silence comes first, or it would cut off the prompt too.
  AudioManager::S().StopAllSoundEffect();
  AudioManager::S().PlayWhileShown(*object, "course/continue_study");
}

void ContinuePanel::Answer(bool goesOn) {
  CallBack(goesOn);
  Close();
}

}  // namespace nimbra

/*
 * Halts and resumes a game by switching the time scale, the game's sound and the platform's audio
 * together, each time after telling the owner.
 */
#include "nimbra/playground/lobby/UIPlayGroundPausePanel.h"

#include "engine/core/Fields.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

void UIPlayGroundPausePanel::Describe(Fields& fields) {
  fields("PausePanel", PausePanel);
  fields.Operation("Pause", [this] { Pause(); });
  fields.Operation("Continue", [this] { Continue(); });
  fields.Operation("Exit", [this] { Exit(); });
}

void UIPlayGroundPausePanel::Pause() {
  PauseAction();
  PausePanel->SetActive(true);
  SetTimeScale(0);
  AudioManager::S().Pause();
  Platform().PauseAudio();
  // `TryGet` may give null; then there is no recording to pause.
  if (RecordManager* recorder = RecordManager::TryGet()) recorder->PauseRecording();
}

void UIPlayGroundPausePanel::Continue() {
  ContionAction();
  PausePanel->SetActive(false);
  SetTimeScale(1);
  AudioManager::S().Resume();
  Platform().ResumeAudio();
}

void UIPlayGroundPausePanel::Exit() {
  // Copied first, so leaving doesn't depend on the panel after `Close`.
  const Callback<> leave = ExitAction;
  Close();
  leave();
}

}  // namespace nimbra

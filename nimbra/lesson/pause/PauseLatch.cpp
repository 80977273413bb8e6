/*
 * Stops and restarts what runs in a lesson as one: sound, time, the teacher's face, the current
 * module, the drawing depth and recording. Pausing does nothing if the lesson is already paused,
 * while the ways out set time running again and then look whether the offline notice is still
 * open, which pauses anew. ResumeLesson wraps GoOn with an event and a message to the host;
 * CancelCurrentStep drops the step's sounds and turns instead of continuing them. Network messages
 * arrive only while the latch is enabled.
 */
#include "nimbra/lesson/pause/PauseLatch.h"

#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {
namespace {

BlendshapeDriver* TeachersFace() {
  // Null without a teacher, and callers then skip the face.
  const Teacher* teacher = LessonRoom::S().LessonTeacher;
  return teacher ? teacher->TeacherBlendShapes.Get() : nullptr;
}

}  // namespace

void PauseLatch::OnEnable() {
  Platform().OnNetworkStatusChange.Add(
      this, [this](const std::string& message) { NetworkStatusChange(message); });
}

void PauseLatch::OnDisable() { Platform().OnNetworkStatusChange.Remove(this); }

void PauseLatch::PauseLesson(bool openUI) {
  // A second request changes nothing, so the first one decides whether the pause counts as having
  // a panel.
  if (LessonRoom::LessonPause()) return;
  AudioManager::S().Pause();
  UserDataManager::S().SendAppPause();
  SetTimeScale(0);
  if (BlendshapeDriver* face = TeachersFace()) face->PauseAudio();
  if (LessonModule* module = LessonModule::Current()) Guarded([module] { module->PauseApp(); });
  SetPauseDepth(true);

  // Set before the event below, so that listeners asking HasPanel get the answer for this pause.
  hasPanel_ = openUI;
  Print("PauseLesson, openUI - {0}", openUI);
  if (!openUI) OnInterrupt();
  RecordManager::S().PauseRecording();
}

void PauseLatch::ResumeLesson() {
  // Listeners run while everything still stands and HasPanel still tells of the pause that is
  // ending.
  OnResume();
  hasPanel_ = false;
  UserDataManager::S().SendAppResume();
  GoOn();
}

void PauseLatch::GoOn() {
  // Announced before anything starts again, so listeners can clear what held the lesson while time
  // still stands.
  NextLesson();
  AudioManager::S().Resume();
  SetTimeScale(1);
  if (BlendshapeDriver* face = TeachersFace()) face->ResumeAudio();
  UIManager::TryClose<PausePanel>();
  if (LessonModule* module = LessonModule::Current()) Guarded([module] { module->ResumeApp(); });
  SetPauseDepth(false);
  // Has to come last: PauseLesson returns at once while the lesson counts as paused, so time must
  // be running before a new pause can take hold.
  StayPausedIfOffline();
}

void PauseLatch::NextLesson() {
  OnNextLesson();
  hasPanel_ = false;
}

void PauseLatch::CancelCurrentStep() {
  Print("====CancelCurrentStep");
  // Comes before the resuming below, so that sounds of the abandoned step are not taken up again.
  AudioManager::S().DropPaused();
  // Asked before the time scale is set back, since afterwards the pause could no longer be told.
  if (LessonRoom::LessonPause()) {
    // The music must not stay silent for the rest of the lesson, nor the host's sound.
    AudioManager::S().Resume();
    if (BlendshapeDriver* face = TeachersFace()) face->ResumeAudio();
  }
  SetTimeScale(1);
  // The step is over, so its clip and recording are dropped, where GoOn would let the module carry
  // on.
  DropTurns();
  SetPauseDepth(false);
  StayPausedIfOffline();
}

void PauseLatch::DropTurns() {
  LessonRoom::S().StopTeacherAnimoji();
  RecordManager::S().CancelRecord();
  if (const Ref<LessonPanel> panel = LessonPanel::OfLesson()) panel->ResetState();
}

void PauseLatch::SetPauseDepth(bool isPause) {
  if (LittleMonsterManager* mascot = Mascot()) mascot->ChangeToPauseDepth(isPause);
  if (StickerManager* stickers = StickerManager::Current()) stickers->ChangeToPauseDepth(isPause);
}

void PauseLatch::NetworkStatusChange(const std::string& message) {
  // Only "1" means online; a message that is no number counts as offline. The state is kept even
  // when no lesson is in sight, for PauseIfOffline to use when one begins.
  isOffline_ = ParseInt(message) != 1;
  // The loading screen waits for the network by itself, and a moment without it costs no lesson.
  const Ref<LessonPanel> screen = LessonPanel::OfLesson();
  if (screen && screen->object->IsActive()) PauseIfOffline();
}

void PauseLatch::PauseIfOffline() {
  if (!isOffline_) return;
  // Its files are here already: without the notice, which alone leads out, the lesson goes on.
  if (UIManager::S().OpenNoticeUI<OfflinePanel>()) PauseLesson(true);
}

// Behind the notice the lesson would play on to its end without the child.
void PauseLatch::StayPausedIfOffline() {
  // Goes by the open notice and not by the network: while it is open the lesson stays paused, even
  // if the connection has come back.
  if (UIManager::TryGetUI<OfflinePanel>()) PauseLesson(true);
}

}  // namespace nimbra

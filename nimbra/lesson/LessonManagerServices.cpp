// What the running lesson does for its modules and panels.
#include "engine/io/Preferences.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/dialogs/StarMovePanel.h"
#include "nimbra/lesson/dialogs/UIMRecordPanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/interrupt/InterruptManager.h"
#include "nimbra/lesson/mascot/LittleMonsterManager.h"
#include "nimbra/lesson/mascot/Mascot.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"
#include "nimbra/teacher/camera/UIFrontCamera.h"
#include "nimbra/teacher/face/BlendshapeDriver.h"

namespace nimbra {
namespace {

constexpr int kFullMarks = 3;
constexpr float kStarFlightSeconds = 1.5f;

}  // namespace

// --- Stars ---

void LessonManager::ShowStars(int num) {
  // Comes before the early return, so an award of 0 still resets the mascot. With 3 it calls
  // `AddStarGet` and three stars fly; with 2 it resets and two fly; with 0 it just resets.
  if (LittleMonsterManager* mascot = Mascot())
    num == kFullMarks ? mascot->AddStarGet() : mascot->ResetStarGet(0);
  if (num <= 0) return;
  if (auto* flight = UIManager::S().OpenNoticeUI<StarMovePanel>()) flight->GetStar(num);
  Print("{0} Play Star", num);
  if (lessonPanel) lessonPanel->PlayStarAnimation(kStarFlightSeconds);
}

// --- The teacher ---

Turn LessonManager::PlayTeacherBlend(Text jsonUrl, Text voiceUrl, bool loop) {
  // The current module plays the clip itself. Between modules the teacher's face is driven
  // directly, and its turn is paired with the clip's seconds, so the caller gets a `Turn` either
  // way.
  if (LessonModule* module = LessonModule::Current())
    return module->PlayClip(jsonUrl, voiceUrl, loop);
  BlendshapeDriver& face = *LessonRoom::S().LessonTeacher->TeacherBlendShapes;
  const float seconds = face.PlayBlendByUrl(jsonUrl, voiceUrl, {}, loop);
  return {face.Turn(), seconds};
}

void LessonManager::FinishedAnimoji(bool force) {
  if (LessonModule* module = LessonModule::Current()) module->Follow(Completion(), 0, force);
}

// The teacher is stopped before the module is told, and the module is told without force.
void LessonManager::StopAnimationAndAnimojiFinish() {
  LessonRoom::S().StopTeacherAnimoji();
  FinishedAnimoji(false);
}

// --- The child ---

void LessonManager::CallUserBack() { InterruptManager::S().CallUserBack(); }

void LessonManager::UserBack() {
  if (LessonModule* module = LessonModule::Current()) module->OnUserBack();
}

void LessonManager::FaceHasLostAction() {
  if (LessonModule* module = LessonModule::Current()) module->LostUserFace();
}

void LessonManager::FaceHasFindAction() {
  if (LessonModule* module = LessonModule::Current()) module->FindUserFace();
  // Runs without a module too, so a face found between two modules still clears the mark.
  LessonRoom::S().CancelFaceLost();
}

// --- Recordings ---

void LessonManager::ShowRecord(Callback<> callBack) {
  // Once a choice has been saved, the callback runs at once, inside this call; otherwise it runs
  // later, from the routine.
  if (Prefs().GetInt(LessonRoom::SAVE_KEY) == 1) return callBack();
  StartRoutine(AskHowToRecord(std::move(callBack)));
}

// Takes the callback by value, because the routine outlives the call that started it.
Routine LessonManager::AskHowToRecord(Callback<> then) {
  const auto load = UIManager::S().OpenUIPanelAsync<UIMRecordPanel>(RenderType::AutoScaleNotify);
  co_await load;
  const Ref<UIMRecordPanel> window = load.Panel();
  // If no window opened, nothing is paused, the wait below ends at once and `then` still runs.
  if (window) {
    InterruptManager::S().PauseLesson(true);
    window->Init(LessonRoom::S().IsAuto());
    // The key is set on a choice and not on opening, so a child who closes the window without
    // choosing is asked again next time.
    window->OnSelected = {this, [](bool isAuto) {
                            LessonRoom::S().SetIsAuto(isAuto);
                            Prefs().SetInt(LessonRoom::SAVE_KEY, 1);
                            LessonRoom::S().SaveSetting();
                          }};
    // Undoes the pause above. It hangs on closing, not on the choice, so the lesson also goes on
    // when nothing was chosen.
    window->CloseCallBack = {this, [] { InterruptManager::S().ResumeLesson(); }};
  }
  // Not before the window has gone: a recording would begin behind it.
  co_await Until([window] { return !window; });
  then();
}

}  // namespace nimbra

#include "nimbra/video/modules/VideoClassModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/LessonManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/video/modules/VideoClassModuleManager.h"

namespace nimbra {

void VideoClassModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("manager", manager)("Farewell", Farewell);
}

void VideoClassModule::OnInit() {
  Print("VideoClassModuleManager.Instance:{0}", manager->object->name);
  manager->Init(*this);
  if (!ModuleData->has_video()) return PrintError("{0} has no video", ModuleName);
  manager->BeginPrepare(DataTransTool::GetPlayURL(ModuleData->video()),
                        OverlayVideo::GetVideoSrt(*LessonData, ModuleData->video()));
}

void VideoClassModule::UpdateStep() {
  if (CurrentStep == StartSentence && !ModuleData->has_video()) return ModuleEnd();
  if (CurrentStep != EndSentence) return;
  manager->videoRender->object->SetActive(false);
  Farewell->SetActive(true);
  SayEndSentence();
}

void VideoClassModule::PauseApp() {
  manager->ShowExitPanel();
  AudioManager::S().SetNeedReinit(false);
}

void VideoClassModule::ResumeApp() { manager->HideExitPanel(); }

void VideoClassModule::PauseVideo() {
  if (LessonManager* lesson = LessonManager::TryGet()) lesson->OnPauseBtnClick();
}

void VideoClassModule::OnUserBack() {
  LessonModule::OnUserBack();
  Tell(WelcomeBack());
}

Routine VideoClassModule::WelcomeBack() {
  co_await FaceHasFindSentence();
  if (CurrentStep == None) co_return;
  IsInPause = false;
  CurrentStep == EndSentence ? OnEndSentenceFinish() : OnStartSentenceFinish();
}

// It was skipped, and slides away for another second.
void VideoClassModule::OnDisable() {
  if (manager && object->IsShown()) manager->Close();
}

}  // namespace nimbra

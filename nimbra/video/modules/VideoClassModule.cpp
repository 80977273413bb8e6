#include "nimbra/video/modules/VideoClassModule.h"

#include "engine/core/Fields.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/video/modules/VideoClassModuleManager.h"

namespace nimbra {

void VideoClassModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("manager", manager);
}

void VideoClassModule::OnInit() {
  WaitWhileAway();
  Print("VideoClassModuleManager.Instance:{0}", manager->object->name);
  manager->Init(*this);
  if (!ModuleData->has_video()) return ContentTally::OfLesson().PassOver(*this, "has no film");
  manager->BeginPrepare(DataTransTool::GetPlayURL(ModuleData->video()),
                        OverlayVideo::GetVideoSrt(*LessonData, ModuleData->video()));
}

// The film plays by itself.
Routine VideoClassModule::Story() {
  if (ModuleData->has_video()) co_await Until([this] { return filmIsOver_; });
  for (const int word : LessonContent().GetTodayWordIndex())
    if (const Lecture::Word* record = RecordOf(word)) Remember(Learnt::Of(*record));
}

void VideoClassModule::PauseApp() {
  manager->ShowExitPanel();
  AudioManager::S().SetNeedReinit(false);
}

void VideoClassModule::ResumeApp() { manager->HideExitPanel(); }

void VideoClassModule::PauseVideo() { RunningLesson::Current().OnPauseBtnClick(); }

// It was skipped, and slides away for another second.
void VideoClassModule::OnDisable() {
  if (manager && object->IsShown()) manager->Close();
}

}  // namespace nimbra

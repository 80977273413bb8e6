#include "nimbra/video/modules/VideoClassModuleManager.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/media/VideoPlayer.h"
#include "engine/motion/Animator.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/video/modules/VideoClassModule.h"
#include "nimbra/video/player/VideoStars.h"

namespace nimbra {

void VideoClassModuleManager::Describe(Fields& fields) {
  OverlayVideo::Describe(fields);
  fields("LastPicture", LastPicture)("Curtain", Curtain);
}

void VideoClassModuleManager::Init(VideoClassModule& module) {
  videoClassModule = &module;
  const Json& points = Member(module.CurrentJsonData, "sub_sessions");
  for (const Json& point : points) {
    Print("lesson.Config.PointCoordinate:{0}",
          TextOf(Member(point, "video_session_config", "point_coordinate")));
  }
  ReadPoints(points);
}

// A pause that came too early for the video is made up for as soon as it can be.
void VideoClassModuleManager::OnUpdate() {
  OverlayVideo::OnUpdate();
  if (ClassVideoPlayer->IsPlaying() && LessonRoom::LessonPause()) ShowExitPanel();
}

void VideoClassModuleManager::ShowExitPanel() {
  if (!CanBePaused()) return;
  HideControlPanel();
  ClassVideoPlayer->Pause();
}

void VideoClassModuleManager::Back() { videoClassModule->PauseVideo(); }

bool VideoClassModuleManager::MayPlay() const {
  return CurrentState() == State::Playing && videoClassModule->Enabled();
}

// `FlyStar` would report and fly them once more.
void VideoClassModuleManager::CountStars(int count) {
  LessonStars& stars = LessonStars::S();
  stars.Count(count);
  const UserDataManager& learner = UserDataManager::S();
  Stars->SetTotal(int64_t{learner.StarTotal} + std::min(learner.DayRemainStar, stars.CurrentStar));
  LessonPanel::OfLesson()->ShowStar();
}

void VideoClassModuleManager::FirstPictureComes() {
  Curtain->object->SetActive(true);
  Curtain->Play("Open");
}

void VideoClassModuleManager::VideoFinish() {
  Log("Video end!");
  HideControlPanel();
  videoClassModule->ModuleEnd();
  videoRender->object->SetActive(false);
  LastPicture->texture = videoRender->texture;
  LastPicture->object->SetActive(true);
  Curtain->Play("Close");
  ReportUnshownAndRewind();
}

}  // namespace nimbra

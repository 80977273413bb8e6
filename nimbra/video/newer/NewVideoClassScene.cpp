/*
 * Loads an interactive class and hands it to its manager. Download finds the manager first, since
 * ListSubtitlesAndHeader needs it, then waits for the files, binds the manager to this scene and
 * has it prepare header, tail and film. Pauses and notices are passed on to the manager, and
 * dropped while there is none.
 */
#include "nimbra/video/newer/NewVideoClassScene.h"

#include "engine/core/World.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/video/newer/NewVideoClassManager.h"

namespace nimbra {

Routine NewVideoClassScene::Download() {
  manager = World::Current().Find<NewVideoClassManager>();
  co_await DownloadClass();
  // The download can outlast the scene, and a scene that is gone must not start its video.
  if (!Alive()) co_return;

  manager->Init(*this);
  co_await EndOfFrame();
  manager->BeginPrepareHeaderTail();
  manager->BeginPrepare(DataTransTool::GetPlayURL(Lesson->video()), GetVideoSrt());
}

void NewVideoClassScene::ListFiles(Files& files) {
  for (const Json& point : Points()) {
    const Json& config = Member(point, "video_session_config");
    files.emplace_back(TextOf(Member(config, "answer_img")));
    for (const Json& url : Member(config, "option_imgs")) files.emplace_back(TextOf(url));
  }
  // A second pass, so the answer and option pictures of all points stand in the list before the
  // first url of an option.
  for (const Json& point : Points()) {
    for (const Json& option : Member(point, "video_session_config", "options")) {
      files.emplace_back(TextOf(Member(option, "url")));
    }
  }
  // HasHeaderTail looks its entry up by this same id. Without one, neither subtitles nor header
  // are listed.
  if (!Lesson->video().qhd_id().empty()) ListSubtitlesAndHeader(files);
  Print("Begin down URL:");
}

void NewVideoClassScene::ListSubtitlesAndHeader(Files& files) {
  const std::string subtitles = GetVideoSrt();
  Print("Video srt: {0}", subtitles);
  files.emplace_back(subtitles);
  const std::string& header = ApplicationManager::S().header_video_url;
  Print("Begin down header URL:{0}", header);
  // The subtitles are in the list by now, so a class without a header still gets them.
  if (!HasHeaderTail() || header.empty()) return;
  files.emplace_back(header);
  manager->SetHeaderUrl(DataTransTool::GetURL(header));
}

std::string NewVideoClassScene::GetVideoSrt() const {
  return OverlayVideo::GetVideoSrt(*Lesson, Lesson->video());
}

// No message holds this key.
bool NewVideoClassScene::HasHeaderTail() const {
  const Json& entry = Member(LessonData, "config", "videos", Lesson->video().qhd_id());
  return EqualsIgnoringCase(TextOf(Member(entry, "has_header_tail")), "true");
}

void NewVideoClassScene::OnPause(bool isPause) {
  if (isPause && manager) manager->ShowExitPanel();
}

void NewVideoClassScene::HoldForNotice(bool held) {
  if (manager) manager->HoldForNotice(held);
}

}  // namespace nimbra

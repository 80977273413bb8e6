#include "nimbra/video/course/VideoCourseScene.h"

#include "engine/io/Http.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/CourseDownload.h"
#include "nimbra/delivery/VideoPresignManager.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {

void VideoCourseScene::PreLoad() { DownloadPanel::Open(); }

// What can't be parsed throws, which the base turns into the exit.
Routine VideoCourseScene::FetchJson() {
  const HttpTransfer transfer = co_await FetchText(Url);
  if (!transfer.Succeeded()) {
    PrintError("HttpError: {0}", Complaint(transfer));
    co_return ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
  }
  std::string error;
  std::optional<Json> tree = ParseJson(transfer.Body(), &error);
  if (!tree) throw std::runtime_error(error);
  LessonData = std::move(*tree);
  Lesson = nullptr;
}

Routine VideoCourseScene::DownloadClass() {
  CourseDownload download;
  if (LessonData.is_null()) co_await FetchJson();
  if (!Alive()) co_return;
  if (!Lesson) Lesson = LectureDataParser::ReadLesson(LessonData);
  if (!Lesson->has_video()) throw std::runtime_error("The class has no video");
  co_await download.Show(DataTransTool::LoadIcon(*Lesson));

  Files files;
  const VideoPresignManager::Videos videos{Lesson->mutable_video()};
  co_await VideoPresignManager::S().PresignUrl(videos, files);
  ListFiles(files);
  download.Add(files);
  // Only the film has to be there, and its player ends the class without it.
  co_await download.Fetch(CourseDownload::Measure::Progress, CourseDownload::OnFailure::GoOn);
  co_await download.Hide();
}

}  // namespace nimbra

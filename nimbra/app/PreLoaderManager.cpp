#include "nimbra/app/PreLoaderManager.h"

#include "engine/io/Http.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Secrets.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

// The course that is starting waits for this request, and can do without it.
constexpr int kSecondsForCourseJson = 10;

template <class Course>
std::vector<UrlParser> FilesOf(const std::string& json) {
  std::vector<UrlParser> files;
  Course course = JsonTool::Parser<Course>(json);
  LectureDataParser::ParseNeedToDownLoadFile(course, files);
  return files;
}

std::vector<UrlParser> FilesOfCourse(const std::string& type, const std::string& json) {
  if (type == "1") return FilesOf<Lecture::Lesson>(json);
  if (type == "3") return FilesOf<Lecture::WeeklyChallenge>(json);
  if (type == "6") return FilesOf<Lecture::LobbyLecture>(json);
  return {};
}

}  // namespace

void PreLoaderManager::OnCreate() {
  XSingleton::OnCreate();
  DownloadManager::S().batchBegan.Add(this, [this] { PauseTask(); });
  DownloadManager::S().batchEnded.Add(this, [this] { RunTask(); });
}

RoutineHandle PreLoaderManager::ProcessCourseData(const Proto::StartCourseData& data) {
  reader_.Stop();
  return reader_ = StartRoutine(AddCourseData(data.nexturl()));
}

Routine PreLoaderManager::AddCourseData(std::string nextUrl) {
  const std::vector<std::string> urlAndType = Split(nextUrl, ',');
  const HttpTransfer json = HttpSend({.url = urlAndType[0], .timeout = kSecondsForCourseJson});
  co_await json;
  if (!json.Succeeded()) {
    co_return PrintError("Load File:{0} got failure:{1}", MaskSecrets(json.Url()), json.Error());
  }
  if (urlAndType.size() < 2) co_return PrintError("Ex:the next course has no type");
  try {
    AddPreTask(FilesOfCourse(urlAndType[1], json.Body()));
  } catch (const std::exception& error) {
    PrintError("Ex:{0}", error.what());
  }
}

void PreLoaderManager::AddPreTask(const std::vector<UrlParser>& list) {
  for (const UrlParser& file : list) {
    if (!file.IsEmpty() && taskerKeys_.insert(file.FileName()).second) tasker_.push_back(file);
  }
}

UrlParser PreLoaderManager::GetNextFile() {
  if (tasker_.empty()) return {};
  UrlParser file = std::move(tasker_.front());
  tasker_.pop_front();
  taskerKeys_.erase(file.FileName());
  return file;
}

void PreLoaderManager::RunTask() {
  PauseTask();
  runner_ = StartRoutine(FetchQueuedFiles());
}

void PreLoaderManager::PauseTask() {
  runner_.Stop();
  AddPreTask({std::exchange(underWay_, {})});
}

void PreLoaderManager::ClearTask() {
  PauseTask();
  reader_.Stop();
  tasker_.clear();
  taskerKeys_.clear();
}

// A file that fails is left to its own course, which will ask for it again.
Routine PreLoaderManager::FetchQueuedFiles() {
  while (!(underWay_ = GetNextFile()).IsEmpty()) {
    const Ref<FileDownLoader> worker = DownloadManager::S().TryDownloadOneFile(underWay_);
    co_await Until([&worker] { return !worker; });
  }
}

}  // namespace nimbra

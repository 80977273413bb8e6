/*
 * Downloads the next course's files ahead of time, in the gaps between the batches of
 * `DownloadManager`. One routine reads the course's JSON and queues the files it names; another
 * takes them from the front and fetches them singly. The end of a batch starts the second routine,
 * the beginning of one pauses it, and a full disk clears everything. `tasker_` and `taskerKeys_`
 * must change together, or files would be queued twice or refused for good.
 */
#include "nimbra/app/PreLoaderManager.h"

#include "engine/io/Http.h"
#include "engine/io/RemoteFile.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/DataTransTool.h"
#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/schema/JsonTool.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

template <class Course>
std::vector<UrlParser> FilesOf(const std::string& json) {
  std::vector<UrlParser> files;
  Course course = JsonTool::Parser<Course>(json);
  LectureDataParser::ParseNeedToDownLoadFile(course, files);
  return files;
}

// A lesson lists only the words and pages that are indexed. What the child will have to review by
// then is not known yet.
std::vector<UrlParser> FilesOfLesson(const std::string& json) {
  const Json tree = ParseJson(json).value_or(Json());
  const std::shared_ptr<Lecture::Lesson> lesson = LectureDataParser::ReadLesson(tree);
  // This is handed the config to change, so it runs before the files are listed from the same
  // lesson.
  DataTransTool::ProcessReviewData(*lesson->mutable_config(), Lecture::AppUserData());
  std::vector<UrlParser> files;
  LectureDataParser::ParseNeedToDownLoadFile(*lesson, tree, files);
  return files;
}

std::vector<UrlParser> FilesOfCourse(const std::string& type, const std::string& json) {
  if (type == "1") return FilesOfLesson(json);
  if (type == "3") return FilesOf<Lecture::WeeklyChallenge>(json);
  if (type == "6") return FilesOf<Lecture::LobbyLecture>(json);
  // Courses of the other types are simply not loaded ahead.
  return {};
}

}  // namespace

void PreLoaderManager::OnCreate() {
  XSingleton::OnCreate();
  DownloadManager::S().batchBegan.Add(this, [this] { PauseTask(); });
  DownloadManager::S().batchEnded.Add(this, [this] { RunTask(); });
  DownloadManager::S().diskIsFull.Add(this, [this] { ClearTask(); });
}

RoutineHandle PreLoaderManager::ProcessCourseData(const Proto::StartCourseData& data) {
  // An earlier course that is still being read is given up, but files it has already queued stay.
  reader_.Stop();
  return reader_ = StartRoutine(AddCourseData(data.nexturl()));
}

Routine PreLoaderManager::AddCourseData(std::string nextUrl) {
  // Address and type come in one text: "course.json,1" gives "course.json" and "1".
  const std::vector<std::string> urlAndType = Split(nextUrl, ',');
  const HttpTransfer json = HttpSend({.url = urlAndType[0], .allowFiles = true});
  co_await json;
  if (!json.Succeeded()) {
    co_return PrintError("Load File:{0} got failure:{1}", json.Url(), json.Error());
  }
  if (urlAndType.size() < 2) co_return PrintError("Ex:the next course has no type");
  try {
    AddPreTask(FilesOfCourse(urlAndType[1], json.Body()));
  } catch (const std::exception& error) {
    PrintError("Ex:{0}", error.what());
  }
  if (running_) RunTask();  // the scene's own files were quicker
}

void PreLoaderManager::AddPreTask(const std::vector<UrlParser>& list) {
  for (const UrlParser& file : list) {
    // `insert` tells whether the name is new, so a file that is already waiting is skipped.
    if (!file.IsEmpty() && taskerKeys_.insert(file.FileName()).second) tasker_.push_back(file);
  }
}

UrlParser PreLoaderManager::GetNextFile() {
  if (tasker_.empty()) return {};
  UrlParser file = std::move(tasker_.front());
  tasker_.pop_front();
  // With its name gone the file can be queued again, which `PauseTask` needs to put it back.
  taskerKeys_.erase(file.FileName());
  return file;
}

void PreLoaderManager::RunTask() {
  PauseTask();
  // Set after `PauseTask`, which clears it.
  running_ = true;
  runner_ = StartRoutine(FetchQueuedFiles());
}

void PreLoaderManager::PauseTask() {
  running_ = false;
  runner_.Stop();
  // The exchange empties `underWay_`, so a second pause puts nothing back; `AddPreTask` skips the
  // empty entry.
  AddPreTask({std::exchange(underWay_, {})});
}

void PreLoaderManager::ClearTask() {
  // Pausing comes first because it puts the file under way back into the queue, which is then
  // emptied.
  PauseTask();
  reader_.Stop();
  tasker_.clear();
  taskerKeys_.clear();
}

// A file that fails is left to its own course, which will ask for it again.
Routine PreLoaderManager::FetchQueuedFiles() {
  // An empty file marks the end of the queue. `underWay_` is set before the first wait, so a pause
  // during either wait still finds the file.
  while (!(underWay_ = GetNextFile()).IsEmpty()) {
    co_await Until([] { return !RemoteFile::AnyFetches(); });  // the child sees that film now
    const Ref<FileDownLoader> worker = DownloadManager::S().TryDownloadOneFile(underWay_);
    // The reference turns false once the worker is gone; without a worker the loop goes straight
    // on.
    co_await Until([&worker] { return !worker; });
  }
}

}  // namespace nimbra

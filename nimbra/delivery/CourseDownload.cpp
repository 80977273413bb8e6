/*
 * Takes a course from its JSON to its files while a panel shows the progress. Add queues files and
 * notes their names, Fetch starts the downloads and waits, and ExitIfFailed then acts on the
 * failure flag that Fetch leaves behind. Without a panel the downloads run just the same.
 */
#include "nimbra/delivery/CourseDownload.h"

#include "engine/io/Http.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/delivery/screens/DownloadPanel.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/WebRequestManager.h"
#include "nimbra/schema/JsonTool.h"

namespace nimbra {
namespace {

float Measured(CourseDownload::Measure measure, int filesAtFirst) {
  const DownloadManager& downloads = DownloadManager::S();
  switch (measure) {
    case CourseDownload::Measure::Progress:
      return downloads.TotalProgress();
    case CourseDownload::Measure::RoundedProgress:
      // Keeps three decimals: 0.1234 becomes 123 / 1000, so 0.123.
      return RoundToInt(downloads.TotalProgress() * 1000) / 1000.0f;
    case CourseDownload::Measure::Files:
      // With 8 files at first and 6 still awaited, this gives 2 / 8, so 0.25.
      return static_cast<float>(filesAtFirst - downloads.AwaitedFileCount()) / filesAtFirst;
  }
}

}  // namespace

CourseDownload::CourseDownload() : panel_(DownloadPanel::Open()) {}

Routine CourseDownload::Show(LoadUIType type) {
  if (panel_) co_await panel_->ShowType(type);
}

// The message is held by reference across the wait, so the caller must keep it alive until this
// ends. A failed transfer and unreadable JSON both leave through the same exit code.
Routine CourseDownload::Read(std::string url, google::protobuf::Message& course) {
  const HttpTransfer transfer = co_await FetchText(url);
  try {
    if (transfer.Succeeded()) co_return JsonTool::Read(transfer.Body(), course);
    PrintError("{0} get error when downlaod {1}", url, transfer.Error());
  } catch (const JsonTool::ParseError& error) {
    LogException(error);
  }
  ApplicationManager::ExitNimbra(ExitCode::BadCourse);
}

void CourseDownload::Add(const std::vector<UrlParser>& files) {
  for (const UrlParser& file : files) {
    // The number of names sets how many failures Fetch tolerates; a file without one is still
    // queued.
    if (!file.FileName().empty()) names_.insert(file.FileName());
    DownloadManager::S().TryAddDownLoadFile(file);
  }
}

Routine CourseDownload::Fetch(Measure measure, OnFailure onFailure) {
  DownloadManager& downloads = DownloadManager::S();
  const int filesAtFirst = downloads.AwaitedFileCount();
  failed_ = false;
  const size_t bearable = DownloadManager::Bearable(names_.size());
  missing_ = 0;
  downloads.BeginDownload(
      {this, [=, this](const std::string&) { failed_ = ++missing_ > bearable; }});
  // With GoOn the wait lasts until no file is awaited, yet the flag stays set for ExitIfFailed.
  while (downloads.AwaitedFileCount() > 0 && (!failed_ || onFailure == OnFailure::GoOn)) {
    SetProgress(Measured(measure, filesAtFirst));
    co_await NextFrame();
  }
  SetProgress(1);
}

bool CourseDownload::ExitIfFailed() const {
  if (failed_) ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
  return failed_;
}

Routine CourseDownload::Hide() {
  if (panel_) co_await panel_->ShowHide();
}

void CourseDownload::SetProgress(float value) {
  if (panel_) panel_->SetProgress(value);
}

}  // namespace nimbra

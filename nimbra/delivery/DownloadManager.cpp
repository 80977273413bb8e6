// The queue and the single downloads; the readers are in DownloadManagerReaders.cpp.
#include "nimbra/delivery/DownloadManager.h"

#include <algorithm>

#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Secrets.h"

namespace nimbra {
namespace {

constexpr int kFilesAtATime = 5;
constexpr float kSecondsAfterFailure = 3;
constexpr int kAttemptsWhenRefused = 3;
constexpr int kAttemptsWhenBroken = 20;  // about a minute, for a server to recover

}  // namespace

DownloadManager::DownloadManager()
    : lane_(std::make_shared<HttpLane>(kFilesAtATime, kSecondsAfterFailure)) {}

bool DownloadManager::TryAddDownLoadFile(const UrlParser& url) {
  if (Trim(url.OrginURL()).empty()) return false;
  if (url.IsBadUrl()) PrintWarnning("Bad Url:{0}", MaskSecrets(url.OrginURL()));
  WarnOfSharedName(url);
  if (queue_.contains(url.FileName())) return false;
  const auto file = std::make_shared<DownloadFile>(url);
  if (file->Load) return false;
  queue_[url.FileName()] = {file, nextPlace_++};
  return true;
}

void DownloadManager::WarnOfSharedName(const UrlParser& url) {
  const std::string& source = url.Path().empty() ? url.Url() : url.Path();
  const std::string& first = named_.try_emplace(url.FileName(), source).first->second;
  if (first == source) return;
  PrintWarnning("{0} and {1} share the cache name {2}", first, source, url.FileName());
}

RoutineHandle DownloadManager::BeginDownload(Callback<const std::string&> failure) {
  failured_ = std::move(failure);
  batch_.Stop();
  return batch_ = StartRoutine(DownloadWorker());
}

Routine DownloadManager::DownloadWorker() {
  batchBegan();
  totalCount_ = GetNeedDownloadFileCount();
  if (totalCount_ > 0) PendingFile::Sweep(ApplicationManager::SaveFilePath());

  // What was queued last is fetched first. Every file gets its worker now: the lane lets the next
  // one start the moment that one has ended, which no frame could.
  std::map<int, File, std::greater<>> stack;
  for (const auto& [name, queued] : queue_) stack[queued.place] = queued.file;
  for (const auto& [place, file] : std::exchange(stack, {}))
    if (!file->IsLoading) Fetch(file, 0);

  co_await Until([this] { return queue_.empty(); });
  batchEnded();
}

void DownloadManager::Fetch(const File& file, float delay) {
  AddWorker([this, file](HttpOutcome outcome) {
    OnAttemptEnded(file, outcome);
  })->Begin(file, lane_, delay);
}

void DownloadManager::OnAttemptEnded(const File& file, HttpOutcome outcome) {
  const bool tryAgain =
      (outcome == HttpOutcome::Unreachable && file->BrokenAnswers < kAttemptsWhenBroken) ||
      (outcome == HttpOutcome::Refused && ++file->TryCount < kAttemptsWhenRefused);
  if (tryAgain) return Fetch(file, kSecondsAfterFailure);

  queue_.erase(file->URLParser.FileName());
  if (outcome == HttpOutcome::Success) return;
  PrintError("Load Failure:{0}", MaskSecrets(file->URLParser.OrginURL()));
  failured_(file->URLParser.OrginURL());
}

FileDownLoader* DownloadManager::AddWorker(std::function<void(HttpOutcome)> ended) {
  std::erase(workers_, nullptr);
  FileDownLoader* worker = workers_.emplace_back(object->Add<FileDownLoader>());
  worker->Received = {this, [this](int64_t bytes) { AddDownloadSize(bytes); }};
  worker->Finished = {this, [this, ended](HttpOutcome outcome) {
                        if (outcome != HttpOutcome::CantSave) return ended(outcome);
                        StopAllDownload();
                        ApplicationManager::ExitNimbra(ExitCode::CannotSave);
                      }};
  return worker;
}

void DownloadManager::StopAllDownload() {
  batch_.Stop();
  queue_.clear();
  named_.clear();
  totalCount_ = 0;
  failured_ = nullptr;
  for (const Ref<FileDownLoader>& worker : std::exchange(workers_, {}))
    if (worker) worker->Abandon();
}

float DownloadManager::TotalProgress() const {
  if (totalCount_ <= 0) return 1;
  float missing = 0;
  for (const Ref<FileDownLoader>& worker : workers_)
    if (worker) missing += 1 - worker->progress();
  return 1 - missing / totalCount_;
}

float DownloadManager::GetCurrentProgress() const {
  float sum = 0;
  for (const Ref<FileDownLoader>& worker : workers_)
    if (worker && worker->progress() < 1) sum += worker->progress();
  return sum;
}

FileDownLoader* DownloadManager::TryDownloadOneFile(const UrlParser& url,
                                                    Callback<const UrlParser&> callBack,
                                                    bool checkDownloadList) {
  const auto queued = queue_.find(url.FileName());
  const bool inBatch =
      checkDownloadList && queued != queue_.end() && queued->second.file->IsLoading;
  const File file = inBatch ? queued->second.file : std::make_shared<DownloadFile>(url);
  file->OnLoaded.Add(this, [callBack, loaded = file->URLParser] { callBack(loaded); });
  if (inBatch) return nullptr;

  FileDownLoader* worker = AddWorker([](HttpOutcome) {});
  worker->Begin(file);
  return worker;
}

void DownloadManager::DownloadImageAsync(const std::string& url, RawImage* rawImage) {
  TryDownloadOneFile(url, {rawImage, [this, rawImage](const UrlParser& loaded) {
                             rawImage->texture = GetDownloadedImage(loaded.Url());
                           }});
}

}  // namespace nimbra

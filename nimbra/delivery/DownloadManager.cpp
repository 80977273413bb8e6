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

}  // namespace

DownloadManager::DownloadManager()
    : lane_(std::make_shared<HttpLane>(kFilesAtATime, RetryRule::kSecondsBetween)) {}

bool DownloadManager::TryAddDownLoadFile(const UrlParser& url) {
  if (Trim(url.OrginURL()).empty()) return false;
  if (url.IsBadUrl()) PrintWarnning("Bad Url:{0}", MaskSecrets(url.OrginURL()));
  WarnOfSharedName(url);
  if (queue_.contains(url.FileName())) return false;
  const auto file = std::make_shared<DownloadFile>(url);
  if (file->Load) {
    fetchedBefore_ = url.ToUrl();
    return false;
  }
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
  networkIsThere_ = false;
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
  AddWorker([this, file](DownloadAttempt attempt) {
    OnAttemptEnded(file, attempt);
  })->Begin(file, lane_, delay);
}

void DownloadManager::OnAttemptEnded(const File& file, DownloadAttempt attempt) {
  if (attempt.outcome == HttpOutcome::Success) {
    networkIsThere_ |= attempt.answered;
    queue_.erase(file->URLParser.FileName());
    return;
  }
  ++file->TryCount;
  if (file->retries.TriesAgain(attempt, networkIsThere_)) {
    if (!attempt.answered && !look_.Running()) look_ = StartRoutine(LookForNetwork());
    return Fetch(file, RetryRule::kSecondsBetween);
  }
  queue_.erase(file->URLParser.FileName());
  PrintError("Load Failure:{0}", MaskSecrets(file->URLParser.OrginURL()));
  failured_(file->URLParser.OrginURL());
}

// The second time, a course's dead address is all that is left to fetch. One byte of a file that
// came before tells that from a network that is away.
Routine DownloadManager::LookForNetwork() {
  if (networkIsThere_ || fetchedBefore_.empty()) co_return;
  const HttpTransfer transfer = HttpSend({.url = fetchedBefore_, .range = HttpRange{0, 1}});
  co_await transfer;
  networkIsThere_ |= transfer.Succeeded();
}

FileDownLoader* DownloadManager::AddWorker(std::function<void(DownloadAttempt)> ended) {
  std::erase(workers_, nullptr);
  FileDownLoader* worker = workers_.emplace_back(object->Add<FileDownLoader>());
  worker->Received = {this, [this](int64_t bytes) { AddDownloadSize(bytes); }};
  worker->Finished = {this, [this, ended](DownloadAttempt attempt) {
                        if (attempt.outcome != HttpOutcome::CantSave) return ended(attempt);
                        StopAllDownload();
                        ApplicationManager::ExitNimbra(ExitCode::CannotSave);
                      }};
  return worker;
}

void DownloadManager::StopAllDownload() {
  batch_.Stop();
  look_.Stop();
  fetchedBefore_.clear();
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

  FileDownLoader* worker = AddWorker([](DownloadAttempt) {});
  worker->Begin(file);
  return worker;
}

void DownloadManager::DownloadImageAsync(const std::string& url, RawImage* rawImage) {
  TryDownloadOneFile(url, {rawImage, [this, rawImage](const UrlParser& loaded) {
                             rawImage->texture = GetDownloadedImage(loaded.Url());
                           }});
}

}  // namespace nimbra

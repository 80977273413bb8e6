// The queue and the single downloads; the readers are in DownloadManagerReaders.cpp.
#include "nimbra/delivery/DownloadManager.h"

#include <algorithm>

#include "engine/draw/RawImage.h"
#include "engine/io/Files.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/delivery/FileDownLoader.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {
namespace {

// Brings files into the cache, as a batch that works through a queue or singly outside it. `Queue`
// leaves out what is cached; `BeginDownload` then gives each queued file a worker, and the shared
// lane limits how many transfers run. Each attempt of the batch ends in `OnAttemptEnded`, which
// takes the file out of the queue, sends it round again, or leaves it to the look for the network.
// The batch ends when the queue is empty, so a file that gets no further attempt must leave
// `queue_`.
constexpr int kFilesAtATime = 5;
constexpr int kLookSeconds = 5;  // for the first byte of an answer

// The host and the port.
std::string ServerOf(const std::string& url) {
  const size_t scheme = url.find("://");
  const size_t begin = scheme == url.npos ? 0 : scheme + 3;
  return ToLower(url.substr(begin, url.find_first_of("/?#", begin) - begin));
}

}  // namespace

DownloadManager::DownloadManager()
    : lane_(std::make_shared<HttpLane>(kFilesAtATime, RetryRule::kSecondsBetween)) {}

bool DownloadManager::Queue(const UrlParser& url, bool awaited) {
  if (Trim(url.OrginURL()).empty()) return false;
  if (url.IsBadUrl()) PrintWarnning("Bad Url:{0}", url.OrginURL());
  WarnOfSharedName(url);
  // Noted before the two early returns below, so that files which are cached or queued already
  // count in `FilesAreGone` too.
  if (awaited && url.Path().empty()) courseFiles_.insert(GetFilePath(url));
  if (const auto queued = queue_.find(url.FileName()); queued != queue_.end()) {
    // A second request can only raise the rank: a spare file that a scene now waits for becomes
    // awaited, never the other way round.
    queued->second.awaited |= awaited;
    return false;
  }
  const auto file = std::make_shared<DownloadFile>(url);
  if (file->Load) {
    fetchedBefore_ = url.ToUrl();
    return false;
  }
  queue_[url.FileName()] = {file, nextPlace_++, awaited};
  return true;
}

void DownloadManager::WarnOfSharedName(const UrlParser& url) {
  const std::string& source = url.Path().empty() ? url.Url() : url.Path();
  const std::string& first = named_.try_emplace(url.FileName(), source).first->second;
  if (first == source) return;
  PrintError("{0} and {1} share the cache name {2}: one file is shown for both", first, source,
             url.FileName());
}

RoutineHandle DownloadManager::BeginDownload(Callback<const std::string&> failure) {
  failured_ = std::move(failure);
  // Stops only the routine that watches the queue. Workers under way go on, and the new routine
  // passes over files with `IsLoading`, so a restart leaves their transfers alone.
  batch_.Stop();
  return batch_ = StartRoutine(DownloadWorker());
}

Routine DownloadManager::DownloadWorker() {
  batchBegan();
  look_.Stop();
  // The silent files are still in `queue_`, so forgetting them here loses none: the loop below
  // gives them a new worker.
  silent_.clear();
  answering_.clear();
  renewals_ = {};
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
  if (attempt.answered) answering_.insert(ServerOf(file->URLParser.Url()));
  if (file->olderDigest) renewalEnded_ = Now().realTime;
  if (attempt.outcome == HttpOutcome::Success) {
    if (attempt.answered) fetchedBefore_ = file->URLParser.ToUrl();
    queue_.erase(file->URLParser.FileName());
    return;
  }
  ++file->TryCount;
  if (attempt.outcome == HttpOutcome::Refused) NoteAnswer();
  // Silence is not yet counted against the file's `RetryRule`. One look serves all silent files;
  // those that join while it runs are taken in its next round.
  if (attempt.IsSilent()) {
    silent_.push_back(file);
    if (!look_.Running()) look_ = StartRoutine(LookForNetwork());
  } else if (TriesAgain(*file, attempt)) {
    Fetch(file, RetryRule::kSecondsBetween);
  } else {
    GiveUp(file, attempt);
  }
}

bool DownloadManager::TriesAgain(DownloadFile& file, DownloadAttempt attempt) {
  if (attempt.outcome == HttpOutcome::CantSave) {
    // What only renews an older copy may have taken the room meanwhile, and leaves it again.
    const auto renews = [](const auto& queued) {
      return queued.second.file->olderDigest.has_value();
    };
    // A renewal that can't be saved is not tried again, for its older copy serves. Another file
    // asked for at 10 s gets a new attempt if a renewal ended at 12 s, or if one is still queued;
    // asked for at 13 s with none left, it is given up.
    return !file.olderDigest &&
           (file.askedAt <= renewalEnded_ || std::ranges::any_of(queue_, renews));
  }
  // A release may have renewed every bundle: an outage is not sat out for each of them.
  const bool isOutage = attempt.outcome == HttpOutcome::Unreachable;
  return (file.olderDigest && isOutage ? renewals_ : file.retries).TriesAgain(attempt);
}

void DownloadManager::GiveUp(const File& file, DownloadAttempt attempt) {
  const auto queued = queue_.extract(file->URLParser.FileName());
  courseFiles_.erase(file->SavePath);
  PrintError("Load Failure:{0}", file->URLParser.OrginURL());
  // From now on `CheckMD5` accepts the older copy as it is, so asking for this bundle again in the
  // same course starts no new renewal.
  if (file->olderDigest) return void(digestsTaken.insert(*file->olderDigest));
  if (!queued || !queued.mapped().awaited) return;
  if (attempt.outcome != HttpOutcome::CantSave) return failured_(file->URLParser.OrginURL());
  StopAllDownload();
  ApplicationManager::ExitNimbra(ExitCode::CannotSave);
}

// Where nobody answers, the server may be gone, or the whole network. One byte of what has come
// before tells, and any answer will do.
Routine DownloadManager::LookForNetwork() {
  while (!silent_.empty()) {
    const std::vector<File> files = std::exchange(silent_, {});
    std::vector<HttpTransfer> looks;
    for (const std::string& url : {fetchedBefore_, ApplicationManager::S().Url.Url}) {
      looks.push_back(
          HttpSend({.url = url, .stallTimeout = kLookSeconds, .range = HttpRange{0, 1}}));
    }
    const auto answered = [](const HttpTransfer& look) { return look.Status() != 0; };
    co_await Until([&] {
      return std::ranges::any_of(looks, answered) ||
             std::ranges::all_of(looks, &HttpTransfer::Ended);
    });
    const bool isThere = std::ranges::any_of(looks, answered);
    if (isThere) NoteAnswer();
    for (const File& file : files) {
      const DownloadAttempt attempt{HttpOutcome::Unreachable, IsThere(*file)};
      // Without a network `TriesAgain` isn't even asked, so an outage uses up no retries however
      // long it lasts. Once something answers, the attempt counts.
      if (!isThere || TriesAgain(*file, attempt)) {
        const double waited = Now().realTime - file->askedAt;
        // The look has used up part of the pause. Were the pause 5 s, a file asked for 3 s ago
        // would wait 2 s more, one from 8 s ago not at all.
        Fetch(file, std::max(RetryRule::kSecondsBetween - static_cast<float>(waited), 0.0f));
      } else {
        GiveUp(file, attempt);
      }
    }
  }
}

bool DownloadManager::IsThere(const DownloadFile& file) const {
  return answering_.contains(ServerOf(file.URLParser.Url()));
}

FileDownLoader* DownloadManager::AddWorker(std::function<void(DownloadAttempt)> ended) {
  std::erase(workers_, nullptr);
  FileDownLoader* worker = workers_.emplace_back(object->Add<FileDownLoader>());
  worker->Received = {this, [this](int64_t bytes) { AddDownloadSize(bytes); }};
  worker->Finished = {this, [this, ended](DownloadAttempt attempt) {
                        if (attempt.outcome == HttpOutcome::CantSave) diskIsFull();
                        ended(attempt);
                      }};
  return worker;
}

void DownloadManager::StopAllDownload() {
  // Both routines stop first: the batch waits for an empty queue and would otherwise take the
  // clearing for its end.
  batch_.Stop();
  look_.Stop();
  fetchedBefore_.clear();
  queue_.clear();
  silent_.clear();
  named_.clear();
  courseFiles_.clear();
  digestsTaken.clear();
  totalCount_ = 0;
  failured_ = nullptr;
  for (const Ref<FileDownLoader>& worker : std::exchange(workers_, {}))
    if (worker) worker->Abandon();
}

bool DownloadManager::FilesAreGone() const {
  const size_t gone = courseFiles_.size() - std::ranges::count_if(courseFiles_, FileExists);
  // With 50 files 5 may be gone and the sixth is too many; with 20 it is the fourth, because
  // `Bearable` never goes below 3.
  return gone > Bearable(courseFiles_.size());
}

int DownloadManager::AwaitedFileCount() const {
  return static_cast<int>(
      std::ranges::count_if(queue_, [](const auto& queued) { return queued.second.awaited; }));
}

float DownloadManager::TotalProgress() const {
  if (totalCount_ <= 0) return 1;
  // Adds up what is missing, since finished workers leave the list. Of 4 files, one finished and
  // workers at 0.5, 0.5 and 0 leave 2 missing, which gives 0.5.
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

void DownloadManager::Request(const UrlParser& url, Callback<const UrlParser&> callBack) {
  // Only a file that is new to the queue restarts the batch, with the failure callback it had.
  // This comes first because the next line joins only a running batch.
  if (AddSpareFile(url)) BeginDownload(failured_);
  if (callBack) TryDownloadOneFile(url, std::move(callBack), true);
}

std::optional<float> DownloadManager::ProgressOf(const UrlParser& url) const {
  const auto queued = queue_.find(url.FileName());
  if (queued == queue_.end()) return {};
  for (const Ref<FileDownLoader>& worker : workers_)
    if (worker && worker->Brings(*queued->second.file)) return worker->progress();
  return 0;
}

FileDownLoader* DownloadManager::TryDownloadOneFile(const UrlParser& url,
                                                    Callback<const UrlParser&> callBack,
                                                    bool checkDownloadList) {
  const auto queued = queue_.find(url.FileName());
  // A queue whose batch isn't running would not raise `OnLoaded`, so the file then gets an object
  // and a worker of its own.
  const bool inBatch = checkDownloadList && queued != queue_.end() && batch_.Running();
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

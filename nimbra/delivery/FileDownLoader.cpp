/*
 * Carries one file through one attempt: an optional delay, the transfer, a watch for stalls, then
 * the check and the saving. Begin starts this chain as a routine, and End closes it by clearing
 * the file's loading mark and reporting through Finished. Abandon takes that report away first,
 * then stops the chain only if the transfer has not started.
 */
#include "nimbra/delivery/FileDownLoader.h"

#include <algorithm>

#include "nimbra/delivery/DownloadFile.h"
#include "nimbra/framework/Logger.h"

namespace nimbra {

void FileDownLoader::Begin(std::shared_ptr<DownloadFile> file, std::shared_ptr<const HttpLane> lane,
                           float delay) {
  file_ = std::move(file);
  file_->IsLoading = true;
  StartRoutine(Attempt(std::move(lane), delay));
}

void FileDownLoader::Abandon() {
  Finished = nullptr;
  if (transfer_.Started()) return;
  transfer_.Abort();
  Destroy();
}

// A new attempt may start low: with 0.4 kept and 0.1 transferred this stays at 0.4.
float FileDownLoader::progress() const { return std::max(file_->shareKept, transfer_.Progress()); }

Routine FileDownLoader::Attempt(std::shared_ptr<const HttpLane> lane, float delay) {
  if (file_->Load || file_->SavePath.empty()) {
    co_await NextFrame();
    co_return End(file_->Load ? HttpOutcome::Success : HttpOutcome::BadAddress);
  }
  if (delay > 0) co_await Seconds(delay);
  transfer_ = HttpSend({.url = file_->URLParser.ToUrl(),
                        .saveAs = file_->SavePath,
                        .lane = lane,
                        .partial = file_->partial});
  // Time spent queued in the lane is no stall, since Watch starts its clock only after this.
  co_await Until([this] { return transfer_.Started() || transfer_.Ended(); });
  file_->askedAt = Now().realTime;
  co_await Watch();
  End(Store());
}

// Counts the bytes until the transfer ends, and ends one that has stalled.
Routine FileDownLoader::Watch() {
  double windowStart = Now().realTime;
  int64_t atLastCheck = 0;
  for (int64_t seen = 0;; co_await NextFrame()) {
    const int64_t received = transfer_.BytesReceived();
    // Counted before the check for the end, so that the last bytes are reported too: totals of
    // 1000 and 1500 give 1000, then 500.
    Received(received - std::exchange(seen, received));
    if (transfer_.Ended()) co_return;

    const double waited = Now().realTime - windowStart;
    if (waited <= MAX_TIME_OUT) continue;
    // Bytes early in a window renew it at its end, so a stall lasts from five to about ten seconds
    // before it is cut off.
    if (received == std::exchange(atLastCheck, received)) {
      PrintWarnning("{0} cost time {1:0.##} But downed zero!", transfer_.Url(), waited);
      co_return transfer_.Abort();
    }
    windowStart = Now().realTime;
  }
}

HttpOutcome FileDownLoader::Store() {
  if (transfer_.Succeeded()) {
    if (!file_->Accepts(transfer_)) return HttpOutcome::Refused;
    if (file_->SaveFile(transfer_)) return HttpOutcome::Success;
  }
  Logger line = ToLogFormat("{0}: {1}", transfer_.Url(), transfer_.Error());
  if (transfer_.Outcome() == HttpOutcome::CantSave) line.AsError();
  line.Print();
  return transfer_.Outcome();
}

void FileDownLoader::End(HttpOutcome outcome) {
  file_->IsLoading = false;
  Destroy();
  if (outcome == HttpOutcome::Success) file_->Completed();
  constexpr float kStep = 0.01f;  // less is a trickle, which would never end
  // With 0.30 kept, reaching 0.305 does not count, but 0.32 does and becomes the new mark to beat.
  const bool gotFurther = outcome == HttpOutcome::Unreachable && transfer_.KeepsPartial() &&
                          transfer_.Progress() >= file_->shareKept + kStep;
  if (gotFurther) file_->shareKept = transfer_.Progress();
  // A transfer that was given up has no status, however much of it has come.
  Finished({outcome, transfer_.Status() != 0 || transfer_.BytesReceived() > 0, gotFurther});
}

}  // namespace nimbra

/*
 * Sends requests and ends each one between two frames. HttpSend turns a request into a job that
 * the crew works on, while a map remembers the jobs that have not ended. Once a frame Collect
 * takes the finished ones from the crew and aborts those that took too long; both ways meet in
 * End, which stores the reply and then completes the transfer. A transfer is a thin handle on the
 * shared job, so its getters show live counters first and the reply later.
 */
#include "engine/io/Http.h"

#include <algorithm>
#include <chrono>
#include <map>

#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "engine/io/http/HttpCrew.h"

namespace engine {

// The frame's side of all transfers. A service of the stage.
class Http : public Object {
 public:
  Http() {
    Stage::Current().At(Phase::Transfers).Add(this, [this] { Collect(); });
  }

  ~Http() override {
    for (const auto& [job, transfer] : open_) transfer.Cancel();
  }

  HttpTransfer Send(HttpRequest request) {
    const auto job = std::make_shared<HttpJob>();
    job->request = std::move(request);
    // Path and route are copied into the job, so a later change of either touches only requests
    // sent after it.
    job->certificates = certificates;
    job->sentAt = Now().realTime;
    const auto route = routes.find(HttpConnection::HostOf(job->request.url));
    if (route != routes.end()) job->loopbackPort = route->second;
    crew_.Hand(job);
    // The stored transfer shares ownership of the job, which keeps the raw pointer that serves as
    // key valid even when the caller drops its copy.
    return open_.emplace(job.get(), HttpTransfer(job)).first->second;
  }

  void Abort(const HttpCrew::Job& job, const std::string& why) {
    crew_.Abort(job);
    End(*job, {.outcome = HttpOutcome::Unreachable, .error = why});
  }

  std::filesystem::path certificates;
  double patience = kFrameSeconds;
  std::map<std::string, int> routes;

 private:
  using WallClock = std::chrono::steady_clock;

  void Collect() {
    crew_.Tick(Now().realTime);
    if (open_.empty()) return;
    if (FramesRunAhead()) GiveTransfersTheirTime();
    // Taken after the wait, so that the next measurement does not include the time spent waiting
    // here.
    lastFrame_ = WallClock::now();
    for (HttpCrew::Ended& ended : crew_.TakeEnded()) End(*ended.job, std::move(ended.reply));
    EndOverdue();
  }

  // Others may come in real time, too, such as those of a host without a screen.
  bool FramesRunAhead() const {
    if (Now().paced) return false;
    const std::chrono::duration<double> sinceLastFrame = WallClock::now() - lastFrame_;
    // At a realDelta of 1/60 s, a frame that comes within about 4 ms of the last one counts as
    // running ahead.
    return Stage::Current().Options().fixedCalendar || sinceLastFrame.count() < Now().realDelta / 4;
  }

  void GiveTransfersTheirTime() {
    constexpr int kMostRounds = 15;  // an endless reply must not stop the frames
    for (int round = 0; round < kMostRounds; ++round) {
      const int64_t before = BytesReceived();
      if (crew_.WaitUntilIdle(patience) || BytesReceived() == before) return;
    }
  }

  int64_t BytesReceived() const {
    int64_t sum = 0;
    for (const auto& [job, transfer] : open_) sum += job->received;
    return sum;
  }

  void EndOverdue() {
    // Gathered first, because Abort takes entries out of open_ and may wake code that sends or
    // aborts others, in the middle of the loop.
    std::vector<HttpTransfer> overdue;
    for (const auto& [job, transfer] : open_) {
      CountSilence(*job);
      const int limit = job->request.timeout;
      // The timeout runs from sending, so it includes the wait for a turn, and 0 switches it off.
      // Silence grows only once the job has started; a stallTimeout of 0 is reached at once.
      const bool tookTooLong = limit > 0 && Now().realTime - job->sentAt >= limit;
      if (tookTooLong || job->silence >= job->request.stallTimeout) overdue.push_back(transfer);
    }
    for (const HttpTransfer& transfer : overdue) transfer.Abort("Request timeout");
  }

  static void CountSilence(HttpJob& job) {
    constexpr double kLongestFrame = 1;  // the time in the background is no fault of the server's
    const int64_t received = job.received;
    const bool silent = job.started && received == std::exchange(job.receivedLastFrame, received);
    // Bytes since the last frame set the count back to 0. After a minute in the background a
    // silent transfer gains 1 second, not 60, toward its stallTimeout.
    job.silence = silent ? job.silence + std::min<double>(Now().realDelta, kLongestFrame) : 0;
  }

  void End(HttpJob& job, HttpReply reply) {
    // Whoever takes the entry out ends the job, so a second call for it does nothing. Entry and
    // reply are settled before Complete, since waiting code may read the reply or send anew.
    const auto entry = open_.extract(&job);
    if (!entry) return;
    job.reply = std::move(reply);
    entry.mapped().Complete();
  }

  std::map<HttpJob*, HttpTransfer> open_;
  HttpCrew crew_;
  WallClock::time_point lastFrame_;
};

void HttpRequest::SetHeader(const std::string& name, const std::string& value) {
  std::erase_if(headers,
                [&](const auto& header) { return EqualsIgnoringCase(header.first, name); });
  headers.emplace_back(name, value);
}

HttpTransfer::HttpTransfer() : job_(std::make_shared<HttpJob>()) {
  job_->reply = {.outcome = HttpOutcome::BadAddress, .error = "No request"};
}

HttpTransfer::HttpTransfer(std::shared_ptr<HttpJob> job)
    : Completion(Pending()), job_(std::move(job)) {}

const std::string& HttpTransfer::Url() const { return job_->request.url; }
bool HttpTransfer::Started() const { return job_->started; }
int64_t HttpTransfer::BytesReceived() const { return job_->received; }
float HttpTransfer::Progress() const { return Succeeded() ? 1 : job_->progress.load(); }
HttpOutcome HttpTransfer::Outcome() const { return job_->reply.outcome; }
bool HttpTransfer::KeepsPartial() const { return job_->keepsPartial; }
int HttpTransfer::Status() const { return job_->reply.status; }
const std::string& HttpTransfer::Error() const { return job_->reply.error; }
const std::string& HttpTransfer::Body() const { return job_->reply.body; }
std::optional<HttpPart> HttpTransfer::Part() const { return job_->reply.part; }
const std::string& HttpTransfer::Md5() const { return job_->reply.md5; }

std::filesystem::path HttpTransfer::Waiting() const {
  return job_->reply.file ? job_->reply.file->Beside() : "";
}

void HttpTransfer::Abort(const std::string& why) const {
  if (!Ended()) Service<Http>().Abort(job_, why);
}

bool HttpTransfer::Keep() const {
  HttpReply& reply = job_->reply;
  if (!reply.file) return false;
  if (reply.file->Commit()) return true;
  // The system may have emptied the folder since it began: then all of it has to come again.
  const bool isGone = !FileExists(reply.file->Beside());
  if (isGone) job_->keepsPartial = false;
  reply.outcome = isGone ? HttpOutcome::Unreachable : HttpOutcome::CantSave;
  reply.error = reply.file->Error();
  return false;
}

HttpTransfer HttpSend(HttpRequest request) { return Service<Http>().Send(std::move(request)); }

std::shared_ptr<HttpPartial> NewHttpPartial() { return std::make_shared<HttpPartial>(); }

void TrustCertificates(const std::filesystem::path& place) {
  Http& http = Service<Http>();
  http.certificates = place;
  if (place.empty() || FileExists(place)) return;
  std::string all;
  // The pieces become one file. The line break keeps two certificates from running together where
  // a file lacks its last one.
  for (const std::string& name : ListFiles(place))
    all += ReadFile(place / name).value_or("") + '\n';
  if (all.empty()) LogError("There are no certificates in " + place.string());
  http.certificates = ScratchFolder() / "certificates.pem";
  if (!WriteFile(http.certificates, all)) LogError("Can't write " + http.certificates.string());
}

void SetHttpPatience(double seconds) { Service<Http>().patience = seconds; }

void RouteToLoopback(const std::string& hostName, int port) {
  // Send looks the host up by exact match, hence one spelling for the key, whatever the caller
  // writes.
  Service<Http>().routes[ToLower(hostName)] = port;
}

}  // namespace engine

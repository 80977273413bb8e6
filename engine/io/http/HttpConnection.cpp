#include "engine/io/http/HttpConnection.h"

#include <curl/curl.h>

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <optional>

#include "engine/io/Format.h"
#include "engine/io/Md5.h"

namespace engine {
namespace {

constexpr size_t kBiggestBodyInMemory = 128 << 20;
constexpr int64_t kMostUnpacked = 64 << 20;  // of a reply that grows more than a hundredfold
constexpr size_t kShownOfSaved = 1 << 10;  // a reply that goes to the disk also shows its beginning
constexpr long kReceiveBuffer = 256 << 10;
constexpr long kMostRedirects = 10;

constexpr int kWholeContent = 200;
constexpr int kPartialContent = 206;
constexpr int kNoSuchRange = 416;

class TextList {
 public:
  TextList() = default;
  TextList(const TextList&) = delete;
  ~TextList() { curl_slist_free_all(first); }
  void Add(const std::string& line) { first = curl_slist_append(first, line.c_str()); }

  curl_slist* first = nullptr;
};

// Lessons name files with spaces and in Chinese; the wire takes neither.
std::string Escaped(std::string_view url) {
  std::string escaped;
  for (const unsigned char c : Trim(url)) {
    char code[4] = {static_cast<char>(c)};
    if (c <= ' ' || c >= 0x7f) std::snprintf(code, sizeof code, "%%%02X", c);
    escaped += code;
  }
  return escaped;
}

bool MayFetch(const HttpRequest& request) {
  const std::string url = Trim(request.url);
  const size_t end = url.find("://");
  if (end == url.npos) return false;
  const std::string scheme = ToLower(url.substr(0, end));
  return scheme == "http" || scheme == "https" || (scheme == "file" && request.allowFiles);
}

HttpOutcome Judge(CURLcode code, int status) {
  switch (code) {
    case CURLE_OK:
      break;
    case CURLE_URL_MALFORMAT:
    case CURLE_UNSUPPORTED_PROTOCOL:
      return HttpOutcome::BadAddress;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_FILE_COULDNT_READ_FILE:
    case CURLE_BAD_CONTENT_ENCODING:
    case CURLE_WRITE_ERROR:
      return HttpOutcome::Refused;
    default:
      return HttpOutcome::Unreachable;
  }
  if (status < 300) return HttpOutcome::Success;
  const bool passing = status == 408 || status == 429 || status >= 500;
  return passing ? HttpOutcome::Unreachable : HttpOutcome::Refused;
}

// Takes a reply's bytes as they come.
class Receiver {
 public:
  Receiver(CURL* easy, HttpJob& job) : easy_(easy), job_(job) {
    if (job.request.partial) saved_ = job.request.partial->Take();
    // Meanwhile the system may have emptied the folder.
    if (saved_.file && !FileExists(saved_.file->Beside())) saved_ = {};
    before_ = saved_.size;
    if (before_ > 0) job.progress = static_cast<float>(before_) / saved_.whole;
    job.keepsPartial = before_ > 0;
  }

  void AskForTheRest(TextList& headers) const {
    if (before_ == 0) return;
    headers.Add("If-Range: " + saved_.version);
    curl_easy_setopt(easy_, CURLOPT_ACCEPT_ENCODING, nullptr);  // a range would count packed bytes
    curl_easy_setopt(easy_, CURLOPT_RANGE, Format("{0}-", before_).c_str());
  }

  // What is thrown here must not pass through the library that calls it.
  static size_t OnBytes(char* bytes, size_t, size_t count, void* self) {
    Receiver& receiver = *static_cast<Receiver*>(self);
    try {
      return receiver.Take({bytes, count}) ? count : 0;
    } catch (const std::exception&) {
      receiver.thrown_ = std::current_exception();
      return 0;
    }
  }

  HttpReply Finish(CURLcode code) {
    if (thrown_) std::rethrow_exception(thrown_);
    reply_.status = Status();
    reply_.part = Part();
    reply_.outcome = Judge(code, reply_.status);
    if (code != CURLE_OK) {
      reply_.error = curl_easy_strerror(code);
    } else if (reply_.outcome != HttpOutcome::Success) {
      reply_.error = Format("HTTP {0}", reply_.status);
    }
    if (Saves()) FinishSaving();
    return std::move(reply_);
  }

 private:
  bool Saves() const { return !job_.request.saveAs.empty(); }

  int Status() const {
    long status = 0;
    curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }

  std::string Header(const char* name) const {
    curl_header* header = nullptr;
    return curl_easy_header(easy_, name, 0, CURLH_HEADER, -1, &header) ? "" : header->value;
  }

  std::optional<HttpPart> Part() const {
    HttpPart part;
    const int found =
        std::sscanf(Header("Content-Range").c_str(), "bytes %18" SCNd64 "-%*[0-9]/%18" SCNd64,
                    &part.first, &part.whole);
    return found == 2 && part.first < part.whole ? std::optional(part) : std::nullopt;
  }

  int64_t Length() const {
    curl_off_t length = 0;
    curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length;
  }

  bool Take(std::string_view bytes) {
    // An error page is no progress.
    const bool wanted = Status() < 300;
    if (UnpacksTooFar(bytes.size())) return false;
    if (wanted && Saves() && !began_ && !Begin()) return false;
    if (wanted) Count(bytes.size());
    if (wanted && Saves()) return Save(bytes);
    reply_.body += bytes;
    return reply_.body.size() <= kBiggestBodyInMemory;
  }

  // Some packed kilobytes may become gigabytes.
  bool UnpacksTooFar(size_t more) {
    curl_off_t came = 0;
    curl_easy_getinfo(easy_, CURLINFO_SIZE_DOWNLOAD_T, &came);
    came += kReceiveBuffer;  // what is being unpacked may not be counted yet
    unpacked_ += more;
    return unpacked_ > kMostUnpacked && unpacked_ / 100 > came;
  }

  void Count(size_t bytes) {
    const int64_t total = Length();
    const int64_t received = job_.received += bytes;
    if (total <= 0) return;
    job_.progress = std::min(1.0f, static_cast<float>(before_ + received) / (before_ + total));
  }

  // Before a saved reply's first byte. What came earlier is gone on with only where the rest surely
  // belongs to it: a film has no digest that would tell a wrong one.
  bool Begin() {
    began_ = true;
    const std::string version = Header("ETag");
    const bool isPacked = !Header("Content-Encoding").empty();
    if (before_ > 0 && Status() == kPartialContent) {
      const std::optional<HttpPart> part = Part();
      isOther_ = isPacked || version != saved_.version || !part || part->first != before_ ||
                 part->whole != saved_.whole || Length() != saved_.whole - before_;
      job_.keepsPartial = !isOther_;
      return !isOther_;
    }
    before_ = 0;
    saved_ = {.file = std::make_unique<PendingFile>(job_.request.saveAs),
              .digest = std::make_unique<Md5Digest>()};
    const bool isStrong = version.starts_with('"');
    job_.keepsPartial =
        job_.request.partial && Status() == kWholeContent && Length() > 0 && isStrong && !isPacked;
    if (job_.keepsPartial) saved_.version = version;
    saved_.whole = Length();
    return true;
  }

  bool Save(std::string_view bytes) {
    if (!saved_.file->Append(bytes)) return false;
    saved_.digest->Add(bytes);
    std::string& beginning = saved_.beginning;
    beginning += bytes.substr(0, kShownOfSaved - std::min(kShownOfSaved, beginning.size()));
    saved_.size += bytes.size();
    return true;
  }

  void FinishSaving() {
    HttpOutcome& outcome = reply_.outcome;
    if (outcome == HttpOutcome::Success && !began_) Begin();  // it had no byte
    if (isOther_ || (before_ > 0 && reply_.status == kNoSuchRange)) {
      outcome = HttpOutcome::Unreachable;  // the next request is for all of it
      reply_.error = "The file has changed on its server";
    } else if (outcome == HttpOutcome::Success && saved_.file->Close()) {
      reply_.md5 = saved_.digest->Finish();
      reply_.body = std::move(saved_.beginning);
      reply_.file = std::move(saved_.file);
    } else if (saved_.file && !saved_.file->Error().empty()) {
      outcome = HttpOutcome::CantSave;
      reply_.error = saved_.file->Error();
    } else if (outcome == HttpOutcome::Unreachable && !saved_.version.empty()) {
      job_.request.partial->Leave(std::move(saved_));
    }
  }

  CURL* easy_;
  HttpJob& job_;
  HttpReply reply_;
  int64_t unpacked_ = 0;
  HttpSaved saved_;
  int64_t before_ = 0;  // of the saved bytes came with earlier transfers
  bool began_ = false;
  bool isOther_ = false;  // what comes doesn't belong to them
  std::exception_ptr thrown_;
};

void SetAddress(CURL* easy, const HttpJob& job, TextList& routes) {
  const HttpRequest& request = job.request;
  curl_easy_setopt(easy, CURLOPT_URL, Escaped(request.url).c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR,
                   request.allowFiles ? "http,https,file" : "http,https");
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, kMostRedirects);
  curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, long{request.connectAnew});
  if (job.connectionsDiedAt) {
    const auto since = HttpJob::WallClock::now() - *job.connectionsDiedAt;
    const long seconds = std::chrono::duration_cast<std::chrono::seconds>(since).count();
    curl_easy_setopt(easy, CURLOPT_MAXLIFETIME_CONN, seconds + 1);  // 0 would be no limit
  }

  if (!job.certificates.empty()) {
    curl_easy_setopt(easy, CURLOPT_CAINFO, job.certificates.c_str());
    curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
  }

  const std::string host = HttpConnection::HostOf(request.url);
  if (job.loopbackPort != 0) {
    routes.Add(Format("{0}::127.0.0.1:{1}", host, job.loopbackPort));
    curl_easy_setopt(easy, CURLOPT_CONNECT_TO, routes.first);
  }
  if (job.loopbackPort != 0 || host == "127.0.0.1" || host == "localhost") {
    curl_easy_setopt(easy, CURLOPT_PROXY, "");
  }
}

void SetContent(CURL* easy, const HttpRequest& request, TextList& headers) {
  if (request.method != "GET") {
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    if (request.method != "POST") {
      curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }
    headers.Add("Expect:");
  }
  for (const auto& [name, value] : request.headers) {
    // A line break would start a header of the sender's choice.
    const std::string line = name + ": " + value;
    if (line.find_first_of("\r\n") == line.npos) headers.Add(line);
  }
  if (const std::optional<HttpRange>& range = request.range) {
    const std::string bytes = Format("{0}-{1}", range->first, range->first + range->count - 1);
    curl_easy_setopt(easy, CURLOPT_RANGE, bytes.c_str());
  } else {
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");  // a range would count the packed bytes
  }
}

}  // namespace

HttpConnection::HttpConnection() {
  [[maybe_unused]] static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  multi_ = curl_multi_init();
  easy_ = curl_easy_init();
}

HttpConnection::~HttpConnection() {
  curl_easy_cleanup(easy_);
  curl_multi_cleanup(multi_);
}

void HttpConnection::Wake() { curl_multi_wakeup(multi_); }

std::string HttpConnection::HostOf(const std::string& url) {
  const size_t scheme = url.find("://");
  if (scheme == url.npos) return {};
  const size_t start = scheme + 3;
  return ToLower(url.substr(start, url.find_first_of(":/?#", start) - start));
}

HttpReply HttpConnection::Perform(HttpJob& job) {
  if (!MayFetch(job.request)) {
    return {.outcome = HttpOutcome::BadAddress, .error = "Not an http or https address"};
  }
  Receiver receiver(easy_, job);
  TextList routes, headers;
  curl_easy_reset(easy_);
  curl_easy_setopt(easy_, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy_, CURLOPT_QUICK_EXIT, 1L);  // an abort does not wait for a name server
  curl_easy_setopt(easy_, CURLOPT_BUFFERSIZE, kReceiveBuffer);
  curl_easy_setopt(easy_, CURLOPT_WRITEFUNCTION, &Receiver::OnBytes);
  curl_easy_setopt(easy_, CURLOPT_WRITEDATA, &receiver);
  SetAddress(easy_, job, routes);
  SetContent(easy_, job.request, headers);
  receiver.AskForTheRest(headers);
  curl_easy_setopt(easy_, CURLOPT_HTTPHEADER, headers.first);
  return receiver.Finish(static_cast<CURLcode>(Run(job)));
}

int HttpConnection::Run(const HttpJob& job) {
  constexpr int kLongestPollMs = 1000;
  CURLcode code = CURLE_ABORTED_BY_CALLBACK;
  curl_multi_add_handle(multi_, easy_);
  for (int count = 0; !job.aborted && curl_multi_perform(multi_, &count) == CURLM_OK;) {
    if (const CURLMsg* ended = curl_multi_info_read(multi_, &count)) {
      code = ended->data.result;
      break;
    }
    curl_multi_poll(multi_, nullptr, 0, kLongestPollMs, nullptr);
  }
  curl_multi_remove_handle(multi_, easy_);
  return code;
}

}  // namespace engine

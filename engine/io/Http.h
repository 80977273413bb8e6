#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Completion.h"

namespace engine {

struct HttpJob;
class HttpPartial;

// Transfers that take turns: so many run at a time, in the order in which they were sent, and the
// next one starts without waiting for a frame. After one that found its server `Unreachable` the
// lane rests for some seconds, or until another one succeeds.
struct HttpLane {
  int width = 1;
  double restSeconds = 0;
};

struct HttpRange {
  int64_t first = 0;
  int64_t count = 0;
};

// Where a reply's bytes begin in their file, and how long that is.
struct HttpPart {
  int64_t first = 0;
  int64_t whole = 0;
};

struct HttpRequest {
  std::string url;  // http or https, also after a redirect; certificates are checked
  std::string method = "GET";
  std::string body;
  std::vector<std::pair<std::string, std::string>> headers;
  int timeout = 0;           // real seconds for all of it; 0: none
  int stallTimeout = 20;     // real seconds without a byte, from when its turn has come
  bool allowFiles = false;   // the address may be a "file://" one
  bool connectAnew = false;  // a connection that was kept may have died unnoticed
  // The reply goes to the disk instead of into memory, and to this place with `Keep`.
  std::filesystem::path saveAs;
  std::shared_ptr<const HttpLane> lane;
  std::optional<HttpRange> range;  // a server may send fewer bytes, or the whole file
  // Where a transfer with `saveAs` breaks off, what has come is kept here, and the next one that
  // names it asks only for the rest. Two at a time don't share it.
  std::shared_ptr<HttpPartial> partial;

  void SetHeader(const std::string& name, const std::string& value);  // replaces one of that name
};

enum class HttpOutcome {
  Pending,
  Success,
  BadAddress,   // nothing was asked
  Refused,      // the server says no, and asking again won't change that
  Unreachable,  // no answer, half an answer, a time-out, or a server in trouble
  CantSave,
};

// A request on its way. It completes between two frames, whatever its outcome:
//
//   const HttpTransfer transfer = HttpGet(url);
//   co_await transfer;
//   if (transfer.Succeeded()) Use(transfer.Body());
//
// Copies share their state. It goes on when nobody holds it.
class HttpTransfer : public Completion {
 public:
  HttpTransfer();  // of nothing: ended, with a bad address

  const std::string& Url() const;
  bool Started() const;  // it no longer waits for its turn
  int64_t BytesReceived() const;
  float Progress() const;     // 0..1; 0 while the size is not known
  bool KeepsPartial() const;  // so far; a server must say which version of a file it sends

  // Ends it now, as `Unreachable`.
  void Abort(const std::string& why = "Request aborted") const;

  // --- Once it has ended ---

  HttpOutcome Outcome() const;
  bool Succeeded() const { return Outcome() == HttpOutcome::Success; }
  int Status() const;                    // 0 without an answer
  const std::string& Error() const;      // empty after a success
  const std::string& Body() const;       // also that of a refusal
  std::optional<HttpPart> Part() const;  // when the server has sent a range

  // For a request with `saveAs`: the digest of what came, and the step that puts it in its place.
  // When that fails, `Error` says why; if the file is gone, it was `Unreachable`.
  const std::string& Md5() const;
  std::filesystem::path Waiting() const;  // the file until then, for a look into it
  bool Keep() const;

 private:
  friend class Http;
  explicit HttpTransfer(std::shared_ptr<HttpJob> job);

  std::shared_ptr<HttpJob> job_;
};

HttpTransfer HttpSend(HttpRequest request);
std::shared_ptr<HttpPartial> NewHttpPartial();  // of nothing yet
inline HttpTransfer HttpGet(std::string url) { return HttpSend({.url = std::move(url)}); }

// Whom to trust from now on: a file of certificates, or a folder of such files, as a device has it.
// Without one it is whom the network library was built to trust.
void TrustCertificates(const std::filesystem::path& place);

// Where frames run faster than real time, as in tests, each one waits for the transfers under way
// until they have ended or been silent for this long. At first that is a frame's length, so that no
// time-out comes early.
void SetHttpPatience(double seconds);

// From now on, requests for that host go to a port of this device.
void RouteToLoopback(const std::string& hostName, int port);

}  // namespace engine

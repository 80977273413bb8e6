#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "engine/io/Md5.h"

namespace engine {

struct HttpReply {
  HttpOutcome outcome = HttpOutcome::Pending;
  int status = 0;
  std::string error;
  std::string body;
  std::string md5;
  std::unique_ptr<PendingFile> file;
  std::optional<HttpPart> part;
};

// What is being saved, or has been until the connection broke.
struct HttpSaved {
  std::unique_ptr<PendingFile> file;
  std::unique_ptr<Md5Digest> digest;
  std::string beginning;
  int64_t size = 0;
  // What tells whether the rest belongs to it; without a version it can't be gone on with.
  std::string version;
  int64_t whole = 0;
};

// Whoever takes it out is alone with it, also when an aborted transfer takes its time to end.
class HttpPartial {
 public:
  HttpSaved Take() {
    const std::lock_guard lock(mutex_);
    return std::exchange(saved_, {});
  }
  void Leave(HttpSaved saved) {
    const std::lock_guard lock(mutex_);
    saved_ = std::move(saved);
  }

 private:
  std::mutex mutex_;
  HttpSaved saved_;
};

// One transfer, as the frame's thread and the thread that carries it out share it.
struct HttpJob {
  // Fixed before it is handed over.
  HttpRequest request;
  std::filesystem::path certificates;  // a file; empty: the library's own
  int loopbackPort = 0;                // where its host is routed to, if anywhere

  // Fixed before it is started: no connection from before that moment is used.
  using WallClock = std::chrono::steady_clock;
  std::optional<WallClock::time_point> connectionsDiedAt;

  std::atomic<bool> started = false;
  std::atomic<bool> aborted = false;
  std::atomic<int64_t> received = 0;
  std::atomic<float> progress = 0;
  std::atomic<bool> keepsPartial = false;

  // The frame's thread alone.
  HttpReply reply;
  double sentAt = 0;
  int64_t receivedLastFrame = 0;
  double silence = 0;  // seconds since the last byte
};

}  // namespace engine

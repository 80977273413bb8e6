#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "engine/io/Files.h"
#include "engine/io/Http.h"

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

// One transfer, as the frame's thread and the thread that carries it out share it.
struct HttpJob {
  // Fixed before it is handed over.
  HttpRequest request;
  std::filesystem::path certificates;  // a file; empty: the library's own
  int loopbackPort = 0;                // where its host is routed to, if anywhere

  std::atomic<bool> started = false;
  std::atomic<bool> aborted = false;
  std::atomic<int64_t> received = 0;
  std::atomic<float> progress = 0;

  // The frame's thread alone.
  HttpReply reply;
  double sentAt = 0;
  int64_t receivedLastFrame = 0;
  double silence = 0;  // seconds since the last byte
};

}  // namespace engine

#pragma once

#include <string>

#include "engine/io/http/HttpJob.h"

namespace engine {

// Carries out one transfer after the other, and keeps its connections open between them.
class HttpConnection {
 public:
  HttpConnection();
  HttpConnection(const HttpConnection&) = delete;
  ~HttpConnection();

  // Blocks until the job has ended or is found aborted.
  HttpReply Perform(HttpJob& job);
  // From any thread: makes `Perform` look at its job now.
  void Wake();

  static std::string HostOf(const std::string& url);

 private:
  int Run(const HttpJob& job);

  void* multi_;
  void* easy_;
};

}  // namespace engine

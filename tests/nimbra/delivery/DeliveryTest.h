#pragma once

#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Http.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Md5Tool.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {

using testing::ElementsAre;
using testing::IsEmpty;

class DeliveryTest : public SystemTest {
 protected:
  using Reply = WebServer::Reply;

  // A frame waits for the server however busy the computer is. Tests of stalls lower that.
  DeliveryTest() { SetHttpPatience(10); }

  static DownloadManager& Downloads() { return DownloadManager::S(); }

  void Begin(const std::vector<UrlParser>& files) {
    for (const UrlParser& file : files) Downloads().TryAddDownLoadFile(file);
    Downloads().BeginDownload({this, [this](const std::string& url) { failures.push_back(url); }});
  }
  [[nodiscard]] bool Finish(double seconds = 60) {
    return PlayUntil([] { return Downloads().GetNeedDownloadFileCount() == 0; }, seconds);
  }

  static std::optional<std::string> Cached(const UrlParser& url) {
    return ReadFile(DownloadManager::GetFilePath(url));
  }
  static void Cache(const UrlParser& url, const std::string& bytes) {
    WriteFile(DownloadManager::GetFilePath(url), bytes);
  }

  // Answers with these in turn, and with the last one ever after.
  std::string InTurn(const std::string& path, std::vector<Reply> replies) {
    return server.On(path, [replies](const WebServer::Request& request) {
      return replies[std::min<size_t>(request.attempt, replies.size()) - 1];
    });
  }

  // The code that the host gets back within a second, or "none".
  std::string ExitCodeHeard() {
    Play(1);
    const std::vector<HostCall> heard = host.Heard("NimbraToNative");
    EXPECT_LE(heard.size(), 1u);
    return heard.empty() ? "none" : heard[0].Text(0);
  }

  WebServer server;
  std::vector<std::string> failures;
};

}  // namespace nimbra

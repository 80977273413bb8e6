// Fetches a lesson's worth of files from a local server, in turns with the download queue and with
// curl, and compares the medians. The queue runs as it does for a child: at 30 frames a second,
// digesting each file and putting it in its place.
//
//   downloads [MILLISECONDS]   how long the server waits before each answer; 0 unless said

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/host/HostLink.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/engine/WebServer.h"

namespace nimbra {
namespace {

namespace fs = std::filesystem;
using WallClock = std::chrono::steady_clock;

constexpr int kFiles = 300;
constexpr int kRounds = 9;

// Mostly face clips, voices and pictures, and now and then a bundle or a video.
size_t SizeOf(int file) {
  constexpr size_t kKilobytes[] = {12, 45, 20, 90, 160, 30, 60, 320};
  return (file % 50 == 25 ? 4000 : kKilobytes[file % std::size(kKilobytes)]) * 1000;
}

class CacheHost : public Host {
 public:
  explicit CacheHost(fs::path folder) : folder_(std::move(folder)) {}
  void Call(const HostCall&) override {}
  std::string Ask(const std::string&) override { return folder_; }

 private:
  fs::path folder_;
};

double SecondsSince(WallClock::time_point start) {
  return std::chrono::duration<double>(WallClock::now() - start).count();
}

double WithQueue(const std::vector<std::string>& urls, const fs::path& folder) {
  CacheHost host(folder);
  Stage stage({.printFrom = Severity::Error});
  stage.clock.paced = true;
  Service<HostLink>().Connect(&host);
  const auto start = WallClock::now();
  DownloadManager& downloads = DownloadManager::S();
  for (const std::string& url : urls) downloads.TryAddDownLoadFile(url);
  downloads.BeginDownload();
  for (int frame = 1; downloads.GetNeedDownloadFileCount() > 0; ++frame) {
    std::this_thread::sleep_until(start + std::chrono::duration<double>(frame * kFrameSeconds));
    stage.Frame();
  }
  return SecondsSince(start);
}

double WithCurl(const std::vector<std::string>& urls, const fs::path& folder) {
  const std::string command = Format(
      "exec curl --silent --no-progress-meter --noproxy '*' --parallel --parallel-max 5 "
      "--output-dir '{0}' --remote-name-all {1}",
      folder, Join(urls, " "));
  const auto start = WallClock::now();
  if (std::system(command.c_str()) != 0) throw std::runtime_error("curl has failed");
  return SecondsSince(start);
}

// Runs one of the two in an empty folder, and makes sure that everything came.
double Time(decltype(WithCurl)* fetch, const std::vector<std::string>& urls, int64_t bytes) {
  const TemporaryFolder folder;
  const double seconds = fetch(urls, folder.Path());
  for (const std::string& name : ListFiles(folder.Path())) bytes -= FileSize(folder.Path() / name);
  if (bytes != 0) throw std::runtime_error("Files are missing");
  return seconds;
}

double Median(std::vector<double> times) {
  std::ranges::sort(times);
  return times[times.size() / 2];
}

void Compare(double delay) {
  WebServer server;
  std::vector<std::string> urls;
  int64_t bytes = 0;
  for (int file = 0; file < kFiles; ++file) {
    const WebServer::Reply reply{.body = std::string(SizeOf(file), 'a' + file % 26),
                                 .delay = delay};
    urls.push_back(server.On(Format("/lesson/{0}.bin", file), [reply](auto&) { return reply; }));
    bytes += reply.body.size();
  }

  std::vector<double> ours, curls;
  for (int round = 0; round < kRounds; ++round) {
    curls.push_back(Time(WithCurl, urls, bytes));
    ours.push_back(Time(WithQueue, urls, bytes));
  }
  std::printf("%d files, %.1f MB, answered after %.0f ms\n", kFiles, bytes / 1e6, delay * 1000);
  std::printf("queue %.3f s\ncurl  %.3f s\n", Median(ours), Median(curls));
  std::printf("ratio %.2f\n", Median(ours) / Median(curls));
}

}  // namespace
}  // namespace nimbra

int main(int count, char** arguments) try {
  nimbra::Compare(count > 1 ? std::stod(arguments[1]) / 1000 : 0);
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}

#include <gmock/gmock.h>
#include <httplib.h>
#include <sys/resource.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Http.h"
#include "tests/stage/engine/StageTest.h"
#include "tests/stage/engine/WebServer.h"

namespace engine {
namespace {

using enum HttpOutcome;
using Reply = WebServer::Reply;

class HttpTest : public StageTest {
 protected:
  HttpTransfer Fetch(HttpRequest request) {
    const HttpTransfer transfer = HttpSend(std::move(request));
    EXPECT_FALSE(transfer.Ended());
    EXPECT_TRUE(PlayUntil([&] { return transfer.Completed(); }));
    return transfer;
  }
  std::string Answering(const std::string& path, Reply reply) {
    return server.On(path, [reply](const auto&) { return reply; });
  }
  std::string RedirectTo(const std::string& path, const std::string& location) {
    return Answering(path, {.status = 302, .headers = "Location: " + location + "\r\n"});
  }

  WebServer server;
};

TEST_F(HttpTest, AReplyThatMemoryCannotHoldEndsAloneNotTheApp) {
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
  GTEST_SKIP() << "the sanitizer takes more memory than the limit below leaves";
#endif
  constexpr rlim_t kRoom = 48 << 20;
  const std::filesystem::path file = home.Path() / "large";
  WriteFile(file, "");
  std::filesystem::resize_file(file, 2 * kRoom);
  size_t pages = 0;
  std::ifstream("/proc/self/statm") >> pages;
  rlimit usual;
  getrlimit(RLIMIT_AS, &usual);
  const rlimit tight{pages * getpagesize() + kRoom, usual.rlim_max};

  setrlimit(RLIMIT_AS, &tight);
  const HttpTransfer transfer = Fetch({.url = "file://" + file.string(), .allowFiles = true});
  setrlimit(RLIMIT_AS, &usual);
  EXPECT_EQ(transfer.Outcome(), Unreachable);
  EXPECT_TRUE(Fetch({.url = server.Serve("/plain", "cat")}).Succeeded());
}

TEST_F(HttpTest, TrustsTheCertificatesThatItWasGiven) {
  const auto makeCertificate = [&](const std::string& name) {
    const std::string file = home.Path() / "trusted" / name;
    MakeFolder(home.Path() / "trusted");
    const std::string make =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 "
        "-nodes -days 2 -subj /CN=localhost -addext "
        "subjectAltName=IP:127.0.0.1 -keyout " +
        file + ".key -out " + file + " 2>&1";
    EXPECT_EQ(std::system((make + " > /dev/null").c_str()), 0);
    return file;
  };
  const std::string another = makeCertificate("another"), own = makeCertificate("own");
  httplib::SSLServer secure(own.c_str(), (own + ".key").c_str());
  secure.Get("/", [](const auto&, httplib::Response& reply) { reply.set_content("cat", "a/b"); });
  const int port = secure.bind_to_any_port("127.0.0.1");
  std::thread thread([&] { secure.listen_after_bind(); });

  const std::pair<std::string, HttpOutcome> cases[] = {
      {"", Refused}, {another, Refused}, {own, Success}, {home.Path() / "trusted", Success}};
  for (const auto& [certificates, outcome] : cases) {
    Restart(DefaultOptions());
    if (!certificates.empty()) TrustCertificates(certificates);
    EXPECT_EQ(Fetch({.url = Format("https://127.0.0.1:{0}/", port)}).Outcome(), outcome)
        << certificates;
  }
  secure.stop();
  thread.join();
}

TEST_F(HttpTest, TellsWhatIsWorthAskingForAgain) {
  const std::string file = home.Path() / "secret";
  WriteFile(file, "private");
  server.Serve("/%E7%8C%AB%20a.png", "cat");
  RouteToLoopback("Files.Test", server.Port());
  const struct {
    std::string url;
    HttpOutcome outcome;
  } cases[] = {
      {server.Serve("/plain", "cat"), Success},
      {server.Url("/猫 a.png"), Success},
      {"http://files.test/plain", Success},
      {RedirectTo("/moved", "/plain"), Success},
      {server.Url("/missing"), Refused},
      {RedirectTo("/circle", "/circle"), Refused},
      {Answering("/busy", {.status = 503}), Unreachable},
      {Answering("/crowded", {.status = 429}), Unreachable},
      {Answering("/cut", {.body = "cat", .stopAfter = 1}), Unreachable},
      {Answering("/rude", {.hangUp = true}), Unreachable},
      {"file://" + file, BadAddress},
      {RedirectTo("/trap", "file://" + file), BadAddress},
      {Replace(server.Url("/plain"), "http://", ""), BadAddress},
      {"", BadAddress},
  };
  for (const auto& [url, outcome] : cases) {
    SCOPED_TRACE(url);
    const HttpTransfer transfer = Fetch({.url = url});
    EXPECT_EQ(transfer.Outcome(), outcome);
    EXPECT_EQ(transfer.Error().empty(), outcome == Success);
    EXPECT_EQ(transfer.Body() == "cat", outcome == Success);
  }
  EXPECT_EQ(Fetch({.url = "file://" + file, .allowFiles = true}).Body(), "private");
  EXPECT_EQ(Fetch({.url = server.Url("/trap"), .allowFiles = true}).Outcome(), BadAddress);
}

TEST_F(HttpTest, AHeaderCannotSmuggleAnother) {
  Fetch({.url = server.Url("/"), .headers = {{"Token", "a"}, {"Name", "b\r\nAdmin: yes"}}});
  EXPECT_THAT(server.Heard().at(0).head, testing::HasSubstr("Token: a\r\n"));
  EXPECT_THAT(server.Heard().at(0).head, testing::Not(testing::HasSubstr("Admin")));
}

TEST_F(HttpTest, AFixedClockGivesATransferItsRealTime) {
  const std::string slow = Answering("/slow", {.body = "late", .delay = 0.2});
  EXPECT_EQ(Fetch({.url = slow, .timeout = 2}).Body(), "late");
}

TEST_F(HttpTest, TimesOutInRealTimeAlsoWhilePaused) {
  SetHttpPatience(0.001);
  SetTimeScale(0);
  const HttpTransfer transfer = Fetch({.url = Answering("/never", {.delay = 600}), .timeout = 2});
  EXPECT_EQ(transfer.Outcome(), Unreachable);
  EXPECT_NEAR(Now().realTime, 2, 0.1);
}

TEST_F(HttpTest, OneThatStallsEndsByItselfButNotWhileItWaitsForItsTurn) {
  SetHttpPatience(0.001);
  const auto lane = std::make_shared<HttpLane>();
  const std::string hangs = Answering("/hangs", {.body = "abc", .stopAfter = 2, .hangs = true});
  const HttpTransfer first = HttpSend({.url = hangs, .lane = lane});
  const HttpTransfer second =
      HttpSend({.url = server.Serve("/abc", "abc"), .stallTimeout = 1, .lane = lane});
  ASSERT_TRUE(PlayUntil([&] { return first.Ended(); }));
  EXPECT_EQ(first.Outcome(), Unreachable);
  EXPECT_GE(Now().realTime, 20);

  SetHttpPatience(10);
  Frames(2);
  EXPECT_EQ(second.Body(), "abc");
}

TEST_F(HttpTest, ASavedReplyTakesItsPlaceOnlyWhenItIsKept) {
  const auto place = home.Path() / "files" / "abc";
  WriteFile(place, "old");
  Fetch({.url = Answering("/cut", {.body = "abc", .stopAfter = 2}), .saveAs = place}).Keep();
  Fetch({.url = server.Url("/missing"), .saveAs = place}).Keep();
  const HttpTransfer whole = Fetch({.url = server.Serve("/abc", "abc"), .saveAs = place});
  EXPECT_EQ(ReadFile(place), "old");
  EXPECT_EQ(whole.Md5(), "900150983cd24fb0d6963f7d28e17f72");

  EXPECT_TRUE(whole.Keep());
  EXPECT_EQ(ReadFile(place), "abc");
  EXPECT_THAT(ListFiles(place.parent_path()), testing::ElementsAre("abc"));
  EXPECT_EQ(Fetch({.url = server.Url("/abc"), .saveAs = place / "below"}).Outcome(), CantSave);
}

TEST_F(HttpTest, AFewKilobytesThatUnpackToVeryMuchAreRefused) {
  const struct {
    const char* bytes;
    HttpOutcome outcome;
  } cases[] = {
      {"head -c 60M /dev/zero", Success},
      {"head -c 70M /dev/zero", Refused},
      {"{ head -c 2M /dev/urandom; head -c 70M /dev/zero; }", Success},
  };
  for (const auto& [bytes, outcome] : cases) {
    SCOPED_TRACE(bytes);
    const std::string file = home.Path() / "packed";
    ASSERT_EQ(std::system(Format("{0} | gzip -1 > {1}", bytes, file).c_str()), 0);
    const std::string url =
        Answering("/it", {.body = *ReadFile(file), .headers = "Content-Encoding: gzip\r\n"});
    EXPECT_EQ(Fetch({.url = url}).Outcome(), outcome);
    EXPECT_EQ(Fetch({.url = url, .saveAs = home.Path() / "saved"}).Outcome(), outcome);
  }
}

TEST_F(HttpTest, TwoTransfersNeverGoOnWithTheSamePart) {
  const std::string version = "ETag: \"a\"\r\n";
  const std::string url = server.On("/abcdef", [=](const WebServer::Request& request) {
    if (request.attempt == 1) return Reply{"abcdef", 200, version, 0, 3};
    const bool isForTheRest = Split(request.head, "Range: bytes=3-").size() > 1;
    return isForTheRest ? Reply{"def", 206, version + "Content-Range: bytes 3-5/6\r\n", 0.1}
                        : Reply{"abcdef", 200, version};
  });
  const HttpRequest request{.url = url, .saveAs = home.Path() / "it", .partial = NewHttpPartial()};
  EXPECT_EQ(Fetch(request).Outcome(), Unreachable);
  const HttpTransfer transfers[] = {HttpSend(request), HttpSend(request)};
  int64_t received = 0;
  for (const HttpTransfer& transfer : transfers) {
    ASSERT_TRUE(PlayUntil([&] { return transfer.Ended(); }));
    EXPECT_TRUE(transfer.Keep());
    EXPECT_EQ(ReadFile(home.Path() / "it"), "abcdef");
    EXPECT_EQ(transfer.Md5(), "e80b5017098950fc58aad83c8c14978e");
    received += transfer.BytesReceived();
  }
  EXPECT_EQ(received, 9);
}

TEST_F(HttpTest, OnceAConnectionHasDiedUnnoticedNoneFromBeforeIsUsedAgain) {
  constexpr int kAtOnce = 6;
  std::atomic<int> dead = 0;  // up to that connection
  std::atomic<int> reused = 0;
  const std::string url = server.On("/abc", [&](const WebServer::Request& request) {
    reused += request.connection <= kAtOnce;
    return Reply{.body = "abc", .delay = request.connection <= dead ? 600 : 0.1};
  });
  SetHttpPatience(0.01);
  const auto fetchSome = [&](const HttpTransfer& starved = {}) {
    std::vector<HttpTransfer> transfers;
    for (int i = 0; i < kAtOnce; ++i)
      transfers.push_back(HttpSend({.url = url, .stallTimeout = 5}));
    EXPECT_TRUE(PlayUntil([&] { return std::ranges::all_of(transfers, &HttpTransfer::Started); }));
    starved.Abort();
    EXPECT_TRUE(PlayUntil([&] { return std::ranges::all_of(transfers, &HttpTransfer::Ended); }));
    return std::ranges::count_if(transfers, &HttpTransfer::Succeeded);
  };
  ASSERT_EQ(fetchSome(), kAtOnce);
  std::this_thread::sleep_for(std::chrono::seconds(2));  // the network library counts whole ones

  // On a slow line, one starves while others receive: their connections are kept.
  const HttpTransfer starved = HttpSend({.url = Answering("/starved", {.delay = 600})});
  for (int i = 0; i < 5; ++i) stage->Frame(1);
  ASSERT_EQ(fetchSome(starved), kAtOnce);
  reused = 0;
  ASSERT_EQ(fetchSome(), kAtOnce);
  EXPECT_GT(reused, 0);

  // One that is slow but lives is given up after three seconds, a byte and three more.
  const Reply trickle{.body = "abc", .delay = 0.1, .stopAfter = 1, .hangs = true};
  const HttpTransfer slow = HttpSend({.url = Answering("/slow", trickle)});
  for (int i = 0; i < 3; ++i) stage->Frame(1);
  while (slow.BytesReceived() == 0) stage->Frame(0.0001);
  for (int i = 0; i < 3; ++i) stage->Frame(1);
  slow.Abort();
  reused = 0;
  ASSERT_EQ(fetchSome(), kAtOnce);
  EXPECT_GT(reused, 0);

  dead = kAtOnce;
  EXPECT_LT(fetchSome(), kAtOnce);
  EXPECT_EQ(fetchSome(), kAtOnce);
}

TEST_F(HttpTest, ALaneRestsAfterAFailureAndSkipsWhatWasAborted) {
  SetHttpPatience(5);
  const auto lane = std::make_shared<HttpLane>(1, 3);
  HttpSend({.url = Answering("/busy", {.status = 503}), .lane = lane});
  const HttpTransfer aborted = HttpSend({.url = server.Serve("/b", "b"), .lane = lane});
  const HttpTransfer last = HttpSend({.url = server.Serve("/c", "c"), .lane = lane});
  Play(2.9);
  EXPECT_FALSE(last.Started());
  aborted.Abort();
  EXPECT_TRUE(aborted.Completed());
  Play(0.3);
  EXPECT_TRUE(last.Succeeded());
  EXPECT_EQ(server.Count("/b"), 0);
}

TEST_F(HttpTest, QuittingEndsWhatIsUnderWayAndLeavesNothing) {
  const std::string url = Answering("/hangs", {.body = "abc", .stopAfter = 1, .hangs = true});
  {
    const HttpTransfer transfer = HttpSend({.url = url, .saveAs = home.Path() / "abc"});
    ASSERT_TRUE(PlayUntil([&] { return transfer.BytesReceived() == 1; }));
    Restart(DefaultOptions());
    EXPECT_TRUE(transfer.Ended());
  }
  EXPECT_THAT(ListFiles(home.Path()), testing::IsEmpty());
}

}  // namespace
}  // namespace engine

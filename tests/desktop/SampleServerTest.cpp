/*
 * Talks to local servers over real sockets: one test reads a film in full and in part, the other
 * takes, uses and gives back a port.
 */
#include <gmock/gmock.h>
#include <httplib.h>

#include <thread>

#include "desktop/host/Loopback.h"
#include "desktop/host/SampleServer.h"
#include "engine/io/Files.h"
#include "tests/stage/engine/StageTest.h"

namespace desktop {
namespace {

using SampleServerTest = engine::StageTest;

TEST_F(SampleServerTest, AFilmArrivesInWholeAndFromWhereADownloadBrokeOff) {
  std::string film(3 << 20, '\0');
  // Gives the bytes a changing pattern, so that a part sent from the wrong place would differ.
  for (size_t i = 0; i < film.size(); ++i) film[i] = i * i >> 7;
  ASSERT_TRUE(engine::WriteFile(home.Path() / "film.mp4", film));
  const SampleServer server(home.Path());
  httplib::Client client("127.0.0.1", server.Port());
  EXPECT_TRUE(client.Get("/film.mp4")->body == film);
  // -1 leaves the range open up to the end of the film.
  const httplib::Result rest =
      client.Get("/film.mp4", {httplib::make_range_header({{1234567, -1}})});
  EXPECT_EQ(rest->status, 206);
  EXPECT_TRUE(rest->body == film.substr(1234567));
}

TEST_F(SampleServerTest, APortCanBeHadAgainAtOnceButNotByTwo) {
  // Port 0 lets the system choose in the first round; the second asks for the same port again,
  // after a request has been answered on it.
  for (int start = 0, port = 0; start < 2; ++start) {
    httplib::Server server;
    port = Bind(server, port);
    httplib::Server other;
    EXPECT_THAT([&] { Bind(other, port); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr("already in use")));
    std::thread thread([&] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
    EXPECT_EQ(httplib::Client("127.0.0.1", port).Get("/")->status, 404);
    server.stop();
    thread.join();
  }
}

}  // namespace
}  // namespace desktop

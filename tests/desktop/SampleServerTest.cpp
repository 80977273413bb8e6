#include <httplib.h>

#include "desktop/host/SampleServer.h"
#include "engine/io/Files.h"
#include "tests/stage/engine/StageTest.h"

namespace desktop {
namespace {

using SampleServerTest = engine::StageTest;

TEST_F(SampleServerTest, AFilmArrivesInWholeAndFromWhereADownloadBrokeOff) {
  std::string film(3 << 20, '\0');
  for (size_t i = 0; i < film.size(); ++i) film[i] = i * i >> 7;
  ASSERT_TRUE(engine::WriteFile(home.Path() / "film.mp4", film));
  const SampleServer server(home.Path());
  httplib::Client client("127.0.0.1", server.Port());
  EXPECT_TRUE(client.Get("/film.mp4")->body == film);
  const httplib::Result rest =
      client.Get("/film.mp4", {httplib::make_range_header({{1234567, -1}})});
  EXPECT_EQ(rest->status, 206);
  EXPECT_TRUE(rest->body == film.substr(1234567));
}

}  // namespace
}  // namespace desktop

/*
 * Starts a local HTTPS server with a certificate that nobody vouches for and expects the transfer
 * to end as refused.
 */
#include <httplib.h>

#include <thread>

#include "engine/io/Format.h"
#include "engine/io/Http.h"
#include "tests/stage/engine/StageTest.h"

namespace engine {
namespace {

using CertificateTest = StageTest;

TEST_F(CertificateTest, ABadOneIsARefusal) {
  const std::string pem = home.Path() / "self-signed.pem";
  const std::string command = Format(
      "openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=nobody "
      "-keyout '{0}' -out '{0}' 2>/dev/null",
      pem);
  ASSERT_EQ(std::system(command.c_str()), 0);
  // One file holds both certificate and key, hence the same path twice.
  httplib::SSLServer impostor(pem.c_str(), pem.c_str());
  const int port = impostor.bind_to_any_port("127.0.0.1");
  const std::jthread serving([&] { impostor.listen_after_bind(); });

  SetHttpPatience(10);
  const HttpTransfer transfer = HttpGet(Format("https://127.0.0.1:{0}/cat.png", port));
  EXPECT_TRUE(PlayUntil([&] { return transfer.Ended(); }));
  EXPECT_EQ(transfer.Outcome(), HttpOutcome::Refused) << transfer.Error();
  // `serving` joins its thread when it goes out of scope, and would wait forever if the server
  // still listened.
  impostor.stop();
}

}  // namespace
}  // namespace engine

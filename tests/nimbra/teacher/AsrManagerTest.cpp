/*
 * Sends a recording as a multipart form, once to an address that answers and once to one that has
 * no reply set up, and checks that the callback runs both times, with an empty text for the
 * failure.
 */
#include <gmock/gmock.h>

#include "nimbra/framework/Const.h"
#include "nimbra/teacher/speech/AsrManager.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::HasSubstr;
using AsrManagerTest = SystemTest;

TEST_F(AsrManagerTest, PostsAFormThatItsContentCannotBreakAndAlwaysAnswers) {
  WebServer server;
  std::vector<std::string> answers;
  for (const std::string& url : {server.Serve("/asr", R"({"text":"cat"})"), server.Url("/gone")}) {
    Const::S().QUILLORY_ASR_URL = url;
    const size_t before = answers.size();
    // The audio holds the stem of the form's boundary, so the boundary has to become nimbra-form0.
    // The quote and the line break in the file name are dropped, which leaves a.wav.
    AsrManager::AsrToServer("RIFF\r\n--nimbra-form--",
                            {this, [&](auto& text) { answers.push_back(text); }}, "a\"\r\n.wav",
                            {"cat", "dog"});
    ASSERT_TRUE(PlayUntil([&] { return answers.size() > before; }));
  }
  EXPECT_THAT(answers, testing::ElementsAre("cat", ""));

  const WebServer::Request request = server.Heard().at(0);
  EXPECT_THAT(request.head, HasSubstr("boundary=nimbra-form0\r\n"));
  EXPECT_THAT(request.body, HasSubstr("name=\"voice\"; filename=\"a.wav\"\r\n"
                                      "Content-Type: audio/wav\r\n\r\nRIFF"));
  EXPECT_THAT(request.body,
              testing::EndsWith("name=\"bias\"\r\n\r\ndog:10\r\n--nimbra-form0--\r\n"));
}

}  // namespace
}  // namespace nimbra

/*
 * Checks the web helpers from the address to the reply. Parsing, hashing and key lookup are plain
 * calls with expected results. The request tests send to a local WebServer, play frames until the
 * request is over, and then compare what the server heard with what was meant to be sent.
 */
#include <gmock/gmock.h>

#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Md5Tool.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/framework/WebRequestManager.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::HasSubstr;

TEST(UrlParser, NamesFilesAsOlderCachesDo) {
  // A file name is the last folder, or the host if there is none, then three underscores and the
  // file. Of equal keys the last value wins in the first one's place, so a=1&k=a=b&&b&a=2 becomes
  // a=2&k=a=b&b=. A second question mark makes the whole tail part of the name.
  const struct {
    UrlParser url;
    const char *fileName, *rebuilt, *name;
    bool bad = false;
  } cases[] = {
      {"http://h/a/b/c.mp3?x=1&y=2", "b___c.mp3", "http://h/a/b/c.mp3?x=1&y=2", "c"},
      {"https://h/c.d.mp3", "h___c.d.mp3", "https://h/c.d.mp3", "c.d"},
      {"http://h/b/c?x?y", "b___c?x?y", "http://h/b/c?x?y", "c?x?y"},
      {"http://h/b/c.p?a=1&k=a=b&&b&a=2", "b___c.p", "http://h/b/c.p?a=2&k=a=b&b=", "c"},
      {{"http://h/1/skin.ab", "teacher/skin.ab"},
       "ab_teacher_skin.ab",
       "http://h/1/skin.ab",
       "skin"},
      {"see http://h/c", "h___c", "see http://h/c", "c"},
      {"HTTP://h/c", "h___c", "HTTP://h/c", "c", true},
      {"clip.mp3", "", "clip.mp3", "clip.mp3", true},
      {"/x\\y.mp3", "___x\\y.mp3", "/x\\y.mp3", "/x/y.mp3", true},
      {"", "", "", "", true},
  };
  for (const auto& [url, fileName, rebuilt, name, bad] : cases) {
    SCOPED_TRACE(url.OrginURL());
    EXPECT_EQ(url.FileName(), fileName);
    EXPECT_EQ(url.ToUrl(), rebuilt);
    EXPECT_EQ(url.Name(), name);
    EXPECT_EQ(url.IsBadUrl(), bad);
  }
}

TEST(Md5Tool, ComparesWithoutRegardToCase) {
  // The flag asks for capital letters.
  EXPECT_EQ(Md5Tool::GetMd5Hash("a", true), "0CC175B9C0F1B6A831C399E269772661");
  EXPECT_TRUE(Md5Tool::VerifyMd5Hash("a", "0CC175B9C0F1B6A831C399E269772661"));
  EXPECT_FALSE(Md5Tool::VerifyMd5Hash("b", "0cc175b9c0f1b6a831c399e269772661"));
}

TEST(TryGet, AKeyThatHoldsNullStillCounts) {
  const Json tree = *ParseJson(R"({"a": null, "b": 2, "c": 3})");
  // The keys are tried in the order given: "x" is missing, so "c" answers and "b" is not reached.
  // A null under "a" counts as found and keeps "b" from being tried.
  EXPECT_EQ(AsInt(TryGet(tree, {"x", "c", "b"})), 3);
  EXPECT_TRUE(TryGet(tree, {"a", "b"}).is_null());
}

using WebRequestTest = SystemTest;

TEST_F(WebRequestTest, SendsOnceAndLeavesAfterItsCallback) {
  WebServer server;
  const std::string url = server.Serve("/x", "thanks");
  WebRequestManager& web = WebRequestManager::S();
  std::string answer;
  // The Ref turns empty when the request is gone, which the wait below uses as its sign. The
  // callback must have run by then.
  const Ref<WebRequestManager::WebRequest> form = &web.Post(url, {{"a b", "1&é"}, {"c", ""}});
  form->SetRequestHeader("Token", "t")
      .Callback({this, [&](const HttpTransfer& reply) { answer = reply.Body(); }})
      .SendRequest();
  // A request can be sent once only. The server's count of two below is this form and the later
  // put.
  EXPECT_THROW(form->SendRequest(), std::logic_error);
  ASSERT_TRUE(PlayUntil([&] { return !form; }));
  EXPECT_EQ(answer, "thanks");
  EXPECT_EQ(Logged("URL:" + url), 1);

  const RoutineHandle put = web.Put(url, "{}").SendRequest();
  ASSERT_TRUE(PlayUntil([&] { return !put.Running(); }));
  const std::vector<WebServer::Request> heard = server.Heard();
  ASSERT_EQ(heard.size(), 2u);
  // Form encoding turns the space into a plus and é into its two UTF-8 bytes. An empty value keeps
  // its key.
  EXPECT_EQ(heard[0].method + " " + heard[0].body, "POST a+b=1%26%C3%A9&c=");
  EXPECT_THAT(heard[0].head, HasSubstr("Token: t\r\n"));
  EXPECT_EQ(heard[1].method + " " + heard[1].body, "PUT {}");
}

TEST_F(WebRequestTest, CallsBackAfterTheWholeSecondsOfItsTimeOut) {
  WebServer server;
  SetHttpPatience(0.001);
  // Only whole seconds count, so 1.9 ends the wait after 1. The server would answer far later.
  WebRequestManager::S().RequestTimeout = 1.9f;
  double endedAt = 0;
  WebRequestManager::S()
      .Get(server.On("/never", [](auto&) { return WebServer::Reply{.delay = 600}; }))
      .SendRequest({this, [&](const HttpTransfer&) { endedAt = Now().realTime; }});
  Play(2);
  EXPECT_NEAR(endedAt, 1, 0.05);
}

}  // namespace
}  // namespace nimbra

/*
 * Checks how the data service fetches and what callers receive when replies are odd, missing or
 * late. Typed requests are answered by the fixture's host, which also records the calls. The
 * loaders run as routines and pass their text to the callback from Keep, and Await plays until a
 * loader ends and hands back its answer. Whatever goes wrong, a caller must hear exactly once,
 * with an empty or null result for a failure.
 */
#include <gmock/gmock.h>

#include "engine/core/Assets.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "nimbra/framework/Md5Tool.h"
#include "nimbra/service/DataAPIManager.h"
#include "nimbra/service/NimbraApi.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {
namespace {

class DataAPIManagerTest : public CourseTest {
 protected:
  QueryCallBack Keep() {
    return {this, [this](const std::string& text) { answers.push_back(text); }};
  }
  // The one answer that the loader gives.
  std::string Await(const RoutineHandle& loader) {
    // The routine must have ended before the count is checked, or a second answer could still
    // come. Taking the answers out leaves the list empty for the next loader.
    EXPECT_TRUE(PlayUntil([&] { return !loader.Running(); }));
    EXPECT_EQ(answers.size(), 1u);
    return std::exchange(answers, {}).at(0);
  }

  std::vector<std::string> answers;
};

// A callback without a response is still a callback, so nobody waits forever. A msg of the wrong
// kind is forgiven, but a code or skin_idx that is no fitting number voids the whole reply;
// 5000000000 exceeds an int32. A failed request gives no response even when its text is good.
TEST_F(DataAPIManagerTest, EveryRequestEndsWhateverTheReply) {
  const struct {
    const char* reply;
    bool success;
    int code;  // -1: no response
  } cases[] = {{R"({"code": 7, "news": 1})", true, 7},
               {R"({"code": "7"})", true, 7},
               {R"({"code": 7, "msg": ["sold out"]})", true, 7},
               {R"({"code": "sold out"})", true, -1},
               {R"({"code": 5000000000})", true, -1},
               {R"({"data": {"skin_idx": "third"}})", true, -1},
               {R"({"code": 7})", false, -1},
               {"", true, -1},
               {"<html>", true, -1}};
  for (const auto& [reply, success, code] : cases) {
    host.Serve("nimbra/skin/activate_skin", reply, success);
    std::vector<int> codes;
    const auto query = NimbraApi::nimbra_skin_activate_skin::CreateQuery()->SendRequest(
        DataAPIManager::S(), {},
        {this, [&](const auto* response) { codes.push_back(response ? response->code() : -1); }});
    // The reply needs frames to arrive, and the list of codes must hold one entry by then, neither
    // none nor two.
    Frames(2);
    EXPECT_TRUE(query->IsDone) << reply;
    EXPECT_THAT(codes, testing::ElementsAre(code)) << reply;
  }
  // Fields that were not set are sent with their defaults.
  EXPECT_EQ(host.Heard("PostRequest").at(0).Text(1), R"({"species_name":"","skin_idx":0})");

  // This one's message has no code.
  host.Serve("nimbra/query_playground_ticket",
             R"({"code": "fine", "playground_ticket": {"num": 3}})");
  const auto tickets =
      NimbraApi::Nimbra_Query_Playround_Ticket::CreateQuery()->SendRequest(DataAPIManager::S());
  Frames(2);
  ASSERT_TRUE(tickets->QueryRespons);
  EXPECT_EQ(tickets->QueryRespons->playground_ticket().num(), 3);
}

TEST_F(DataAPIManagerTest, TheMappingIsFetchedFromTheFirstAddressOrIsEmpty) {
  const std::string address = Publish("m.json", "the mapping");
  WebServer server;
  // Makes a reply whose address answers 503 for the given number of attempts and then "late". Two
  // failures are outlasted by the third attempt; after three the loader gives up with an empty
  // mapping.
  const auto inTrouble = [&](const char* path, int times) {
    return R"({"data": [{"res_url": ")" + server.On(path, [times](const auto& request) {
      return request.attempt > times ? WebServer::Reply{"late"} : WebServer::Reply{.status = 503};
    }) + R"("}]})";
  };
  const std::pair<std::string, const char*> cases[] = {
      {R"({"data": [{"res_url": ")" + address + R"("}, {"res_url": "x"}]})", "the mapping"},
      {R"({"data": [{"res_url": ")" + address + R"(.gone"}]})", ""},
      {inTrouble("/shortly", 2), "late"},
      {inTrouble("/long", 3), ""},
      {R"({"data": []})", ""},
      {R"({"data": [{"url": ")" + address + R"("}]})", ""},
      {R"({"data": 1})", ""}};
  // An empty text stands for each failure, so the callback needs no second path. Only the first
  // address counts: the "x" behind it is not tried.
  for (const auto& [reply, mapping] : cases) {
    host.Serve("nimbra/res_mapping", reply);
    EXPECT_EQ(Await(DataAPIManager::S().RequestAssetPathAPI("2.1", false, Keep())), mapping);
  }
  EXPECT_EQ(host.calls.at(0).Text(0), "nimbra/res_mapping?app_version=2.1");
  EXPECT_EQ(Logged(".gone got error:"), 1);
  EXPECT_EQ(Logged("nimbra/res_mapping: unknown fields: url"), 1);
  // The two are the empty list and the entry that has url in place of res_url. The data that is a
  // number gets a message of its own.
  EXPECT_EQ(Logged("nimbra/res_mapping has no \"data\" with a \"res_url\""), 2);
  EXPECT_EQ(Logged("nimbra/res_mapping: data: expected a list, found number"), 1);
}

TEST_F(DataAPIManagerTest, TheTestApiGetsATokenThatIsNeverShown) {
  // sizeof counts the closing zero, so the cut is one longer than the literal and keeps the slash
  // after the host.
  const std::string root = Publish("api/x", "answer").substr(0, sizeof "http://published.test");
  BuiltIn().Define("Settings.json", WriteJson({{"QUILLORY_KESTOVO_API", root},
                                               {"TEST_API_APP_KEY", "key"},
                                               {"TEST_API_TOKEN_FORMAT", "{1}/{0}"}}));
  // In the format, {1} is the timestamp and {0} the key, so "{1}/{0}" puts the timestamp first
  // before hashing.
  const std::string token = Md5Tool::GetMd5Hash("1772445600/key");
  const std::string rest = "timestamp=1772445600&appkey=1772445600&a=1";
  EXPECT_EQ(DataAPIManager::GetTestKestovoAPI("api/x", {"a", "1"}).ToUrl(),
            root + "api/x?token=" + token + "&" + rest);

  DataAPIManager& service = DataAPIManager::S();
  EXPECT_EQ(Await(service.RequestTestKestovoAPI("api/x", Keep(), {"a", "1"})), "answer");
  // The saved copy has the token left out of both its name and its first line, and slashes in the
  // name become underscores. The answer follows on the second line.
  EXPECT_EQ(ReadFile(home.Path() / ("http:__published.test_api_x?" + rest + ".txt")),
            root + "api/x?" + rest + "\nanswer");
  EXPECT_EQ(Await(service.RequestSkinConfigAPI(true, Keep())), "");
  EXPECT_EQ(Logged(token), 0);
  EXPECT_THAT(host.calls, testing::IsEmpty());

  // No file can have so long a name.
  const DataAPIManager::Pairs lengthy = {"a", std::string(300, 'a')};
  // Saving is a side matter: when it fails, that is logged once and the caller still gets the
  // answer.
  EXPECT_EQ(Await(service.RequestTestKestovoAPI("api/x", Keep(), lengthy)), "answer");
  EXPECT_EQ(Logged("Can't write"), 1);
}

}  // namespace
}  // namespace nimbra

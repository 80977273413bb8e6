/*
 * Checks how a request is put together and how it ends, with no network behind it. HoldingChannel
 * notes what was sent and keeps each request open, so a test decides when Answer comes and with
 * what. An answer marks the request as done, lets a waiting routine go on and then calls back, if
 * the caller still exists.
 */
#include "nimbra/service/NimbraApi.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

struct HoldingChannel : IChannel {
  void ProcessRequest(std::shared_ptr<APIRequest> api) override {
    // A request without a body is noted as GET, so one string shows path, query and body.
    sent.push_back(api->API() + " " + api->Body().value_or("GET"));
    open.push_back(std::move(api));
  }

  std::vector<std::string> sent;
  std::vector<std::shared_ptr<APIRequest>> open;
};

class RequestTest : public SystemTest {
 protected:
  HoldingChannel channel;
};

// Setting species_name again replaces its value but keeps its place before b, and an empty value
// still appears as "b=". The purchase without a message throws before it reaches the channel,
// hence three entries and not four.
TEST_F(RequestTest, SendsPathQueryAndBody) {
  NimbraApi::nimbra_skin_get_skins::CreateQuery()
      ->AddParam("species_name", "Zibbo")
      ->AddParam("b", "")
      ->AddParam("species_name", "a b&c")
      ->SendRequest(channel, {});
  NimbraApi::nimbra_skin_get_skins::CreateQuery()->SendRequest(channel);
  RPC::RE_SkinPurchase purchase;
  purchase.set_name("Corvan");
  NimbraApi::nimbra_skin_purchase_skin::CreateQuery()->SendRequest(channel, purchase);
  EXPECT_THROW(NimbraApi::nimbra_skin_purchase_skin::CreateQuery()->SendRequest(channel),
               std::invalid_argument);

  EXPECT_EQ(channel.sent,
            (std::vector<std::string>{
                "nimbra/skin/get_skins?species_name=a b&c&b= GET", "nimbra/skin/get_skins GET",
                R"(nimbra/skin/purchase_skin {"species_name":"Corvan","skin_idx":0})"}));
}

TEST_F(RequestTest, EveryAnswerEndsTheRequestBeforeItsOneCallback) {
  const std::pair<const char*, std::optional<int>> cases[] = {
      {R"({"day_remain_star":7,"new":1})", 7},
      {"{}", 0},
      {"", std::nullopt},
      {"<html>", std::nullopt},
      {R"({"day_remain_star":"7","star_num":57.0,"star_num_accumulate":null,"msg":{}})", 7},
      {R"({"day_remain_star":7,"star_num":[]})", std::nullopt},
      {R"({"day_remain_star":7.5})", std::nullopt},
      {R"({"day_remain_star":5000000000})", std::nullopt}};
  for (const auto& [reply, expected] : cases) {
    const auto query = NimbraApi::Vembo_User_Zibbo_growning_Star::CreateQuery();
    std::vector<std::optional<int>> heard;
    query->SetCallBack(this, [&](const RPC::ZibboGrowingStar* stars) {
      // IsDone is already set here, so a callback may rely on it. The throw that follows must not
      // escape from Answer or keep the wait from ending.
      EXPECT_TRUE(query->IsDone);
      heard.push_back(stars ? std::optional(stars->day_remain_star()) : std::nullopt);
      throw std::runtime_error("the caller's own trouble");
    });
    const Wait wait = SendWithWait(query, channel);
    EXPECT_FALSE(wait.await_ready());

    channel.open.back()->Answer(reply);
    EXPECT_TRUE(wait.await_ready());
    EXPECT_EQ(heard, std::vector{expected}) << reply;
  }
  // Eight callbacks throw and four more errors come from reading, twelve in all.
  EXPECT_EQ(errors.size(), std::size(cases) + 4);  // each callback, and what can't be read
}

TEST_F(RequestTest, ACallerThatIsGoneIsNotCalledBack) {
  SceneObject* caller = Screen("<Object/>");
  NimbraApi::nimbra_user_get_ticket::CreateQuery()
      ->SetCallBack(caller, [](const auto*) { ADD_FAILURE(); })
      ->SendRequest(channel);
  // The callback is tied to this object, so destroying it silences the callback, yet the request
  // must still finish for anyone else who watches it.
  caller->Destroy();
  channel.open.back()->Answer("{}");
  EXPECT_TRUE(channel.open.back()->IsDone);
}

}  // namespace
}  // namespace nimbra

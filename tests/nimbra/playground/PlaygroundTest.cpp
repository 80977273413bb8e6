#include "tests/nimbra/playground/PlaygroundTest.h"

#include "engine/core/World.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {

PlaygroundTest::PlaygroundTest() { lesson = ReadSample("lessons/playground.json"); }

void PlaygroundTest::Offer(const Texts& games, const std::string& version) {
  Json game = Config()["lessons"][0];
  game["session_version"] = version;
  Config()["lessons"].clear();
  for (const std::string& type : games) {
    game["session_name"] = type;
    Config()["lessons"].push_back(game);
  }
}

void PlaygroundTest::HaveTickets(int count) {
  host.Serve("nimbra/query_playground_ticket",
             WriteJson({{"playground_ticket", {{"num", count}}}}));
}

void PlaygroundTest::HaveBeenHere() {
  host.Serve("nimbra/playground_misc_event_get", R"({"data": {"id": 1}})");
}

void PlaygroundTest::OpenMap() {
  Open([] { OpenPlayground(); });
}

void PlaygroundTest::Open(void (*place)()) {
  host.calls.clear();
  NothingOpened().Add(this, place);
  StartCourse(Publish("playground.json", WriteJson(lesson)) + ",6;0");
  ASSERT_TRUE(PlayUntil([this] { return host.Count("DoneLoad") > 0; }));
}

void PlaygroundTest::EnterGame(const std::string& game, const std::string& version) {
  Offer({game}, version);
  OpenMap();
  ASSERT_TRUE(LobbyScene::Current()->EnterGame(LobbyScene::Current()->LobbyData.config().games(0)));
  ASSERT_TRUE(PlayUntil([] { return Shown("PauseButton"); }));
  Frames(2);
}

bool PlaygroundTest::PlayToTheReward(double seconds) {
  return PlayUntil([] { return Shown("WinRoot"); }, seconds);
}

Json PlaygroundTest::FinishGame() {
  EXPECT_TRUE(PlayToTheReward());
  child.reset();
  Play(1);
  if (Shown("WinRoot")) Tap("bt_exit");
  Play(2);
  EXPECT_TRUE(Shown("PlayGroundPanel"));
  const std::vector<Json> games = Tracked("PlayGroud_GameInfo");
  return games.empty() ? Json() : games.back();
}

SceneObject* PlaygroundTest::Shown(const std::string& path) {
  for (SceneObject* root : World::Current().Roots()) {
    if (SceneObject* found = root->Find(path)) return found->IsShown() ? found : nullptr;
  }
  return nullptr;
}

std::string PlaygroundTest::TextIn(const std::string& path) {
  return Shown(path) ? Shown(path)->FindBelow<Text>()->GetText() : "(hidden)";
}

std::vector<Json> PlaygroundTest::Posted(const std::string& endpoint) const {
  std::vector<Json> bodies;
  for (const HostCall& call : host.Heard("PostRequest")) {
    if (call.Text(0) == "nimbra/" + endpoint) bodies.push_back(ParseJson(call.Text(1)).value());
  }
  return bodies;
}

}  // namespace nimbra

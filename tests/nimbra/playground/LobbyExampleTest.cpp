// The game in the comment of LobbyGame.h.
#include "examples/LobbyGame.h"
#include "nimbra/playground/lobby/GameRunner.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "tests/nimbra/playground/PlaygroundTest.h"

namespace nimbra {
namespace {

// The included text becomes the initializer, so it must be a string literal and nothing else; the
// semicolon stands on a line of its own because the directive takes up the whole one before.
constexpr char kScreen[] =
#include "examples/LobbyGame.screen"
    ;

using LobbyExampleTest = PlaygroundTest;

// The game is handed to GameRunner directly, with the config of the offered SodaGame. Its screen
// is defined after Restart and before the start.
TEST_F(LobbyExampleTest, EveryChildPlaysItToItsReward) {
  for (const ChildKind kind : kChildren) {
    SCOPED_TRACE(ToString(kind));
    Restart(DefaultOptions());
    BuiltIn().Define("UI/UIFindIt.xml", kScreen);
    Offer({"SodaGame"});
    OpenMap();
    LobbyScene& scene = *LobbyScene::Current();
    const auto game = std::make_shared<FindIt>();
    game->Scene = &scene;
    game->Config = scene.LobbyData.config().games(0);
    scene.object->Add<GameRunner>()->StartRunGame(game, scene);
    ASSERT_TRUE(PlayUntil([] { return Shown("PauseButton"); }));
    Seat(kind);
    Play(1);
    Look(ToString(kind));
    EXPECT_TRUE(PlayToTheReward());
    EXPECT_GT(game->RightClick, 1);
    EXPECT_EQ(Logged("Exception") + Logged(" is null"), 0);
  }
}

}  // namespace
}  // namespace nimbra

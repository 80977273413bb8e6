/*
 * Plays the playground's games from the entrance to the reward, first against rules that hold for
 * each entry of kGames, then against rules of single games. A test enters a game, waits until
 * something is on offer, and then seats a simulated child or touches things itself; child.reset()
 * takes the child away where only the test's own touches may count. Results come from the report
 * of FinishGame, the calls to the host, the log and the scene. Words and pages are changed in
 * Config() before the game is entered, and Restart with host.calls.clear() keeps several runs in
 * one test apart.
 */
#include <gmock/gmock.h>

#include "engine/core/Assets.h"
#include "engine/core/World.h"
#include "engine/draw/RawImage.h"
#include "engine/draw/Texture.h"
#include "engine/draw/View.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "nimbra/playground/games/beach/FillLayOut.h"
#include "nimbra/playground/games/drum/DrumCardItem.h"
#include "nimbra/playground/games/ghost/GhostItem.h"
#include "nimbra/playground/lobby/LobbyScene.h"
#include "nimbra/props/beach/Beach.h"
#include "nimbra/props/fire/FireEngine.h"
#include "nimbra/props/jigsaw/Jigsaw.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/playground/PlaygroundTest.h"
#include "tests/stage/nimbra/Samples.h"
#include "tools/course/Guide.h"

namespace nimbra {
namespace {

// --- What holds for every game ---

using Game = std::pair<std::string, std::string>;  // type and version
// clang-format off
const Game kGames[] = {
    {"DrumGame", ""},
    {"FireFightingGame", ""},
    {"FireFightingGame", "L0"},
    {"GhostGame", ""},
    {"WashClothes", ""},
    {"ZibboRunGame", ""},
    {"ZibboRunGame", "L0"},
    {"PuzzleGame", ""},
    {"SandyBeach", ""},
    {"SodaGame", ""},
    {"PlaneGame", ""},
    {"TrainGame", ""},
};
// clang-format on

class EveryGameTest : public PlaygroundTest, public testing::WithParamInterface<Game> {
 protected:
  // One whole run with a fresh start. The host's calls are cleared, because exactly one
  // "playground_end" is expected and an earlier run would have left its own.
  void PlayWith(ChildKind kind) {
    Restart(DefaultOptions());
    host.calls.clear();
    EnterGame(GetParam().first, GetParam().second);
    Seat(kind);
    // Only the child who errs is watched on the way, at most eight times and 4.3 s apart; reaching
    // the reward ends the loop early. FinishGame plays whatever is left.
    for (int shot = 0; kind == ChildKind::Wrong && shot < 8 && !PlayToTheReward(4.3); ++shot)
      Look(std::to_string(shot));
    EXPECT_EQ(FinishGame()["finished"], 1);
    EXPECT_EQ(Posted("playground_end").size(), 1u);
    for (const char* trouble : {"Exception", " is null", "has no animation"})
      EXPECT_EQ(Logged(trouble), 0) << trouble;
  }
};

TEST_P(EveryGameTest, EveryChildPlaysItToItsReward) {
  for (const ChildKind kind : kChildren) {
    SCOPED_TRACE(ToString(kind));
    PlayWith(kind);
  }
}

TEST_P(EveryGameTest, ItEndsWithOneWordAndOnePageAndWithNone) {
  // First a single entry is left, moved from key "1" to "0", and then the whole part is missing.
  // The game has to reach its end both times.
  for (const char* part : {"words", "book_pages"}) Config()[part] = {{"0", Config()[part]["1"]}};
  PlayWith(ChildKind::Right);
  for (const char* part : {"words", "book_pages"}) Config().erase(part);
  PlayWith(ChildKind::Right);
}

TEST_P(EveryGameTest, LeftAtAnyMomentItLeavesOnlyTheMapBehind) {
  for (const double played : {0.0, 4.0, 13.0, 21.0, 29.0}) {
    SCOPED_TRACE(played);
    Restart(DefaultOptions());
    host.calls.clear();
    EnterGame(GetParam().first, GetParam().second);
    Seat(ChildKind::Right);
    // The game was over before this moment came, so there is no pause button to leave by, and the
    // later moments would find none either.
    if (PlayUntil([] { return !Shown("PauseButton"); }, played)) break;
    // The child must let go first, or its touches would get in the way of the two taps that leave
    // the game.
    child.reset();
    AwaitHand();
    Tap("PauseButton");
    Tap("ExitButton");
    Play(1);
    // Searches the whole world and not just the map, so a sound that outlives its game is found
    // wherever it hangs. The music alone may go on.
    std::vector<const AudioSource*> playing;
    for (SceneObject* root : World::Current().Roots()) {
      std::ranges::copy_if(root->FindAllBelow<AudioSource>(), std::back_inserter(playing),
                           &AudioSource::IsPlaying);
    }
    EXPECT_THAT(playing, testing::ElementsAre(&AudioManager::S().Music()));
    EXPECT_THAT(Posted("playground_end"), testing::IsEmpty());
    EXPECT_EQ(Logged("Exception") + Logged(" is null"), 0);
  }
}

// Each sentence gets a clip named after its key. What a right and a wrong child hear is put
// together, as praise and correction may need different children. The comparison works both ways:
// a key that is heard but not in the table fails too.
TEST_P(EveryGameTest, ItReadsTheKeysThatTheTableOfModulesNames) {
  std::vector<std::filesystem::path> sources;
  const course::Guide guide(Samples() / "MODULES.md", sources);
  const Texts keys{"start_sentence", "feedback_positive", "feedback_negative", "end_sentence"};
  for (const std::string& key : keys) Config()["lessons"][0][key] = Lines({key}, 0.5f);
  std::set<std::string> heard;
  for (const ChildKind kind : {ChildKind::Right, ChildKind::Wrong}) {
    PlayWith(kind);
    for (const std::string& clip : Heard()) heard.insert(clip);
  }
  for (const std::string& key : keys)
    EXPECT_EQ(heard.contains(key), guide.Keys(GetParam().first).contains(key)) << key;
}

// The version is part of the name, so that "FireFightingGame" and "FireFightingGameL0" stay
// distinct.
INSTANTIATE_TEST_SUITE_P(Games, EveryGameTest, testing::ValuesIn(kGames),
                         [](const auto& info) { return info.param.first + info.param.second; });

// --- Their own rules ---

class LobbyGamesTest : public PlaygroundTest {
 protected:
  // Counts the shown objects among the first moves on offer. It restarts by itself, so it can be
  // called again for another game after the words were changed.
  int FirstOptions(const std::string& game, const std::string& version) {
    Restart(DefaultOptions());
    EnterGame(game, version);
    SecondsUntil([] { return !desktop::OnOffer().empty(); });
    return std::ranges::count_if(desktop::OnOffer(),
                                 [](const auto& move) { return move.object->IsShown(); });
  }
};

TEST_F(LobbyGamesTest, TheMascotExplainsAGameThreeTimes) {
  for (const int before : {2, 3}) {
    Restart(DefaultOptions());
    host.calls.clear();
    Prefs().SetInt("GhostGame", before);
    EnterGame("GhostGame");
    Play(1);
    EXPECT_EQ(Shown("ZibboSpine") != nullptr, before == 2);
    // Entering alone does not raise the count; after one second it is unchanged. With 2 before, it
    // reaches 3 during the explanation, and with 3 it stays there.
    EXPECT_EQ(Prefs().GetInt("GhostGame"), before);
    Play(10);
    EXPECT_EQ(Prefs().GetInt("GhostGame"), 3);
  }
}

TEST_F(LobbyGamesTest, WordsAreCountedAndSaidAgainAtEachGamesOwnPace) {
  const struct {
    const char* game;
    int words, wrongOfEach;
    float again;  // beyond the 5 s; below 0: not even for her speech
  } cases[] = {{"FireFightingGame", 6, 2, -1}, {"PlaneGame", 8, 2, 1}, {"TrainGame", 16, 1, 0}};
  for (const auto& [game, words, wrongOfEach, again] : cases) {
    SCOPED_TRACE(game);
    Restart(DefaultOptions());
    host.calls.clear();
    EnterGame(game);
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
    // Remembers how often the line has been logged and waits for one more, so earlier entries do
    // not end the wait.
    const auto untilLogged = [this](const char* line) {
      return SecondsUntil([this, line, before = Logged(line)] { return Logged(line) > before; });
    };
    EXPECT_NEAR(untilLogged("PlayBlendByUrl"), 5, 0.1);
    const double speech = untilLogged("BlendShapeDriver - finished");
    // The wait begins when her speech ends. Below 0 the pause is counted from the start of the
    // speech, so only 5 - speech is left; otherwise it is 5 + again, for example 6 s in PlaneGame.
    EXPECT_NEAR(untilLogged("PlayBlendByUrl"), again < 0 ? 5 - speech : 5 + again, 0.2);

    Seat(ChildKind::Wrong);
    const Json report = FinishGame();
    EXPECT_EQ(report["rightclick"], words);
    // For example, 8 words with 2 mistakes each give 16 wrong clicks in PlaneGame, and 16 words
    // with 1 each give the same in TrainGame.
    EXPECT_EQ(report["wrongclick"], words * wrongOfEach);
  }
}

TEST_F(LobbyGamesTest, NobodyIsAskedByEarForAWordWithoutARecording) {
  for (auto& [key, word] : Config()["words"].items())
    if (key != "1") word["normal_audio"] = word["normal_json"] = "";
  for (const char* game : {"PlaneGame", "ZibboRunGame"}) {
    SCOPED_TRACE(game);
    Restart(DefaultOptions());
    host.calls.clear();
    EnterGame(game);
    Seat(ChildKind::Right);
    EXPECT_EQ(FinishGame()["rightclick"], 2) << "once on each of two ways";
  }
}

TEST_F(LobbyGamesTest, TheWaterReachesEachFireThatGoesOut) {
  EnterGame("FireFightingGame");
  Seat(ChildKind::Right);
  const std::vector<SkeletonView*> fires = Shown("FirePanel")->FindAllBelow<SkeletonView>();
  SkeletonView& water = *Shown("ZibboCar")->FindBelow<FireEngine>()->WaterSpine;
  for (const SkeletonView* fire : fires) {
    ASSERT_TRUE(PlayUntil([&] { return fire->Animation() == "hit"; }));
    // The fourth column of the bone's matrix is its position within the water's skeleton. It is
    // taken to the world and then into the fire's own space, so the limit of 40 is in the fire's
    // units.
    const Vec3 splash = water.object->ToWorld(Vec3((*water.BoneMatrix("splash"))[3]));
    EXPECT_LT(glm::length(fire->object->ToLocal(splash)), 40) << fire->object->name;
  }
}

TEST_F(LobbyGamesTest, NoWrongWordReadsLikeTheRightOne) {
  // The words become "Ball" and "ball" by turns. They differ only in their capital, so none may
  // stand beside another as a wrong choice and a single option remains.
  for (int i = 0; Json & word : Config()["words"]) word["word"] = i++ % 2 ? "ball" : "Ball";
  for (const auto& [game, version] : {std::pair{"ZibboRunGame", ""},
                                      {"ZibboRunGame", "L0"},
                                      {"FireFightingGame", ""},
                                      {"FireFightingGame", "L0"},
                                      {"TrainGame", ""},
                                      {"PlaneGame", ""}}) {
    SCOPED_TRACE(game);
    EXPECT_EQ(FirstOptions(game, version), 1);
  }
}

TEST_F(LobbyGamesTest, WordsWithOneDrawingAreApartWhereTheyAreWritten) {
  // All words share one drawing. Three options remain in the plain FireFightingGame, but only one
  // in its "L0" version, where the words cannot be told apart.
  for (Json& word : Config()["words"]) word["pic-cartoon-choose"] = "http://samples.test/one.png";
  EXPECT_EQ(FirstOptions("ZibboRunGame", ""), 2);
  EXPECT_EQ(FirstOptions("FireFightingGame", ""), 3);
  EXPECT_EQ(FirstOptions("FireFightingGame", "L0"), 1);
}

TEST_F(LobbyGamesTest, ADrumScoresByHowNearTheLineItsCardIs) {
  EnterGame("DrumGame");
  // Waits until some card is within 8 units of the given height above the line, then taps the drum
  // on that card's side. The margin is needed because a falling card moves on between frames and
  // may skip the exact height.
  const auto hitAt = [&](float above) {
    const DrumCardItem* card = nullptr;
    const auto height = [&] {
      return card->object->LocalPosition().y - Shown("PrefectPos")->LocalPosition().y;
    };
    EXPECT_TRUE(PlayUntil([&] {
      for (const DrumCardItem* one : Shown("Cards")->FindAllBelow<DrumCardItem>(Among::Shown)) {
        card = one;
        if (std::abs(height() - above) < 8) return true;
      }
      return false;
    }));
    const float x = card->object->LocalPosition().x;
    Tap(x < 0 ? "Drums/Left" : x > 0 ? "Drums/Right" : "Drums/Middle");
    return TextIn("Score");
  };
  // The score adds up: nothing at 300, then 5, 10 and 15 points the nearer the card is. The tap at
  // 300 must not use up the card, since the next one hits it again at 200.
  EXPECT_EQ(hitAt(300), "0");
  EXPECT_EQ(hitAt(200), "5");  // the same card
  EXPECT_EQ(hitAt(80), "15");
  EXPECT_EQ(hitAt(10), "30");
  EXPECT_TRUE(PlayToTheReward());
  EXPECT_EQ(TextIn("WinRoot/Heading/Title"), "Well played!");
  const Json game = FinishGame();
  // The three hits that scored. After them nobody drums, and what goes by untouched drives up the
  // wrong count.
  EXPECT_EQ(game["rightclick"], 3);
  EXPECT_GT(game["wrongclick"], 40);
}

TEST_F(LobbyGamesTest, AWordWithoutAPhotoFallsOntoItsDrumAsADrawing) {
  for (Json& word : Config()["words"]) word["pic-cartoon-live"] = "";
  EnterGame("DrumGame");
  const auto cards = [] { return Shown("Cards")->FindAllBelow<DrumCardItem>(Among::Shown); };
  ASSERT_TRUE(PlayUntil([&] { return !cards().empty(); }));
  EXPECT_GT(cards()[0]->object->FindBelow<RawImage>()->texture->Width(), 1);
}

TEST_F(LobbyGamesTest, AHandDrumsInTimeForAChildWhoHasHitNothing) {
  EnterGame("DrumGame");
  ASSERT_TRUE(PlayUntil([] { return Shown("HandLeader"); }));
  // The hand's side tells which drum it means. Following it scores, and the first hit sends it
  // away.
  const float x = Shown("HandLeader")->LocalPosition().x;
  Tap(x < 0 ? "Drums/Left" : x > 0 ? "Drums/Right" : "Drums/Middle");
  EXPECT_EQ(TextIn("Score"), "5");
  EXPECT_FALSE(Shown("HandLeader"));
}

TEST_F(LobbyGamesTest, OnlyWhoHasHitNothingIsNotToldToHavePlayedWell) {
  EnterGame("DrumGame");
  // No child is seated, so the song runs through without a single hit.
  EXPECT_TRUE(PlayToTheReward());
  Look("nothing hit");
  EXPECT_EQ(TextIn("WinRoot/Heading/Title"), "Good try!");
  FinishGame();

  Seat(ChildKind::Right);
  LobbyScene& map = *LobbyScene::Current();
  // Entered again from the same map without a restart, so the title of the first reward must not
  // linger.
  ASSERT_TRUE(map.EnterGame(map.LobbyData.config().games(0)));
  EXPECT_TRUE(PlayToTheReward());
  EXPECT_EQ(TextIn("WinRoot/Heading/Title"), "Well played!");
}

TEST_F(LobbyGamesTest, EveryGhostIsNamedOnceAndVainTouchesCountAsWrong) {
  // With one word for all ghosts, each naming logs the same recording, and the 12 entries can be
  // compared with the 12 right clicks.
  Config()["words"] = {{"0", Config()["words"]["0"]}};
  EnterGame("GhostGame");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  // Four taps into the corner, where no ghost is. The child may add vain touches of its own, so
  // the count is only bounded from below.
  for (int i = 0; i < 4; ++i) Service<Hand>().Tap({5, 5});
  Play(1);
  Seat(ChildKind::Right);
  const Json game = FinishGame();
  EXPECT_EQ(game["rightclick"], 12);
  EXPECT_GE(game["wrongclick"], 4);
  EXPECT_EQ(Logged("PlayBlendByUrl - " + TextOf(Config()["words"]["0"]["normal_json"])), 12);
}

TEST_F(LobbyGamesTest, ATouchInTheLightIsNoWrongTry) {
  EnterGame("GhostGame");
  for (int round = 0; round < 3; ++round) {
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
    const std::vector<GhostItem*> ghosts = Shown("MovePanel")->FindAllBelow<GhostItem>();
    Service<Input>().Press(ScreenCenter(*ghosts[0]->object));
    // One finger stays down and is led from ghost to ghost. It moves to the ghost's current place
    // in each frame, so a ghost that wanders is still followed until it is caught.
    for (const GhostItem* ghost : ghosts) {
      ASSERT_TRUE(PlayUntil([&] {
        Service<Input>().Move(ScreenCenter(*ghost->object));
        return !ghost->IsHiding();
      }));
    }
    Service<Input>().Release(ScreenCenter(*ghosts[0]->object));  // not before the last is caught
    // Ten taps over three seconds, all beside the ghosts, while the light is on. None of them may
    // be counted.
    for (int i = 0; i < 10; ++i) {
      Play(0.3);
      Service<Hand>().Tap({5, 5});
    }
  }
  EXPECT_EQ(FinishGame()["wrongclick"], 0);
}

TEST_F(LobbyGamesTest, AThumbThatRestsWhileTheLightsGoOutIsNoTorch) {
  EnterGame("GhostGame");
  ASSERT_TRUE(PlayUntil([] { return Shown("DrawPanel"); }));
  Service<Input>().Press({5, 5}, 1);
  Frames();
  // Makes sure that finger 1 really rests on something; otherwise the test would pass without
  // trying anything.
  ASSERT_TRUE(Service<Input>().TouchOf(1)->event.pressed);
  Seat(ChildKind::Right);
  EXPECT_TRUE(PlayToTheReward(200));
}

TEST_F(LobbyGamesTest, NothingIsOutOfReachAfterTheScreenHasChangedItsShape) {
  constexpr glm::ivec2 kPad{1024, 768}, kLong{2400, 720};
  const struct {
    const char* game;
    glm::ivec2 before, after;
  } cases[] = {{"GhostGame", kPad, kLong},
               {"GhostGame", kLong, kPad},
               {"PlaneGame", kLong, kPad},
               {"SandyBeach", kLong, kPad}};
  for (const auto& [game, before, after] : cases) {
    SCOPED_TRACE(Format("{0} {1}", game, after.x));
    Restart(DefaultOptions());
    host.calls.clear();
    // The shape is set before the game is entered and changed only once moves are on offer, so the
    // game has already laid itself out for the old one.
    stage->SetScreenSize(before);
    EnterGame(game);
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
    stage->SetScreenSize(after);
    Frames();
    // What is offered must have a point that a finger can touch, not merely be somewhere in the
    // scene.
    for (const Answers::Move& move : desktop::OnOffer())
      EXPECT_TRUE(ReachablePoint(*move.object)) << move.object->name;
    Seat(ChildKind::Right);
    EXPECT_TRUE(PlayToTheReward(200));
  }
}

TEST_F(LobbyGamesTest, TheWashTakesFiveSlowSpinsAndAWrongDropGoesBack) {
  EnterGame("WashClothes");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  const Vec3 home = Shown("Piece")->LocalPosition();
  // The wrong place for this piece. It has to be back at home after 2.6 s, with the hand showing
  // the way; it is also the one wrong click in the report below.
  Service<Hand>().Drag(*Shown("Piece"), *Shown("KuangSpine"));
  Play(2.6);
  EXPECT_EQ(Shown("Piece")->LocalPosition(), home);
  EXPECT_TRUE(Shown("HandLeader"));

  Seat(ChildKind::Right);
  // The child sorts the clothes up to the washing. The enlarged panel marks that step, and from
  // there on the test does the tapping.
  ASSERT_TRUE(PlayUntil([] { return Shown("BGPanel")->LocalScale().x > 1; }));
  child.reset();
  int spins = 0;
  // The pointer is far to the right and a tap is possible. Tapping only in this state makes each
  // spin a slow one.
  const auto offTheMark = [] {
    return Shown("Pointer") && Shown("Pointer")->LocalPosition().x > 290 &&
           !desktop::OnOffer().empty();
  };
  // Ends when ten seconds pass without another chance to tap; five spins must have been enough.
  for (; PlayUntil(offTheMark, 10); ++spins) Tap("XiYiJi");
  EXPECT_EQ(spins, 5);

  // Nobody taps a cloud, and yet the wash dries.
  Seat(ChildKind::Right);
  ASSERT_TRUE(PlayUntil([] { return Shown("BGPanel")->AnchoredPosition().x < -100; }));
  child.reset();
  EXPECT_GT(SecondsUntil([] { return !desktop::OnOffer().empty(); }), 4) << "the sun shines first";
  Play(12);
  Look("clouds");
  // The reward is still not reached after these 20 s, but FinishGame gets there without a touch.
  EXPECT_FALSE(PlayToTheReward(20));
  const Json game = FinishGame();
  EXPECT_EQ(game["rightclick"], 6);
  EXPECT_EQ(game["wrongclick"], 1);
}

TEST_F(LobbyGamesTest, WhatIsOverItsPlaceWhenTheFocusGoesStaysThereAndElsewhereItIsNoMistake) {
  for (const char* game : {"WashClothes", "PuzzleGame"}) {
    EnterGame(game);
    ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
    const Answers::Move move = desktop::OnOffer().at(0);
    // The first round lets go over the pause button, where the piece does not belong, and the
    // second over its own place. Losing the focus takes the place of the release both times.
    for (const SceneObject* place : Refs<SceneObject>{Shown("PauseButton"), move.onto}) {
      Service<Input>().Press(*ReachablePoint(*move.object));
      Frames();
      Service<Input>().Move(ScreenCenter(*place));
      Frames();
      stage->focusChanged(false);
      stage->focusChanged(true);
      Play(1);
    }
    // The piece is no longer on offer, so it has stayed where the second round left it.
    for (const Answers::Move& left : desktop::OnOffer()) EXPECT_NE(left.object, move.object);
    Seat(ChildKind::Right);
    EXPECT_EQ(FinishGame()["wrongclick"], 0);
  }
}

TEST_F(LobbyGamesTest, TheWashAlsoDriesWhereNoHandPointsAtTheClouds) {
  const std::string screen = "UI/UIWashClothesLobby.xml";
  const std::string text = ReadFile(Stage::Current().Options().resources / screen).value();
  // The screen without the attribute replaces the usual one and must be defined before the game
  // loads it.
  BuiltIn().Define(screen, Replace(text, " Hand=\"CloudHand\"", ""));
  EnterGame("WashClothes");
  Seat(ChildKind::Right);
  ASSERT_TRUE(PlayUntil([] { return Shown("BGPanel")->AnchoredPosition().x < -100; }, 200));
  child.reset();
  EXPECT_FALSE(PlayToTheReward(20));
  EXPECT_EQ(FinishGame()["finished"], 1);
  EXPECT_EQ(Logged("Exception"), 0);
}

TEST_F(LobbyGamesTest, ThePuzzlesSentenceFillsWithColourAndEveryDropCounts) {
  Config()["book_pages"] = {{"0", Config()["book_pages"]["1"]}};
  // The blanks at the ends must vanish and the line break must read as a space. The accented
  // letter takes more than one byte in UTF-8, so colouring must not cut through it.
  Config()["book_pages"]["0"]["line"] = " Café\nau lait ";
  EnterGame("PuzzleGame");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  const Jigsaw& board = *Shown("GameContent")->FindBelow<Jigsaw>();
  // A drop on the sentence instead of a slot: the single wrong click of the report.
  Service<Hand>().Drag(*board.Pieces[0]->object, *Shown("WordText"));
  Play(1);
  for (const int piece : {0, 1}) {
    Service<Hand>().Drag(*board.Pieces[piece]->object, *board.Slots[piece]->object);
    Play(1);
  }
  EXPECT_EQ(TextIn("WordText"), "<color=#00ACFF>Café</color><color=#878787> au lait</color>");
  Seat(ChildKind::Right);
  const Json game = FinishGame();
  EXPECT_EQ(game["rightclick"], 6 * 5);  // a puzzle's last swap brings two pieces home
  EXPECT_EQ(game["wrongclick"], 1);
}

TEST_F(LobbyGamesTest, TheBeachHasRubbishForEachSweptWordAndPassesOverPagesWithoutAny) {
  const Json page = Config()["book_pages"]["1"];
  Json& book = Config()["book_pages"] = {{"0", page}, {"1", page}, {"2", page}};
  // Fifteen words on the first page, none on the second, and a third that is to be skipped.
  book["0"]["line"] = "A b c d e f g h i j k l m n o.";
  book["1"]["line"] = "...";
  book["2"]["skip"] = true;
  EnterGame("SandyBeach");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  const Beach& beach = *Shown("RubbishPanel")->FindAbove<Beach>();
  const int points = beach.Sea->PointList.size();
  // One child of the panel is not rubbish and is taken off the count.
  const auto rubbish = [] { return Shown("RubbishPanel")->ChildCount() - 1; };
  // Word 0 first goes to slot 7, which is not its own, and all the rubbish must still be there
  // when the loop comes round. Its own slot 0 then clears one piece.
  for (const int slot : {7, 0}) {
    EXPECT_EQ(rubbish(), points);
    ASSERT_TRUE(PlayUntil(
        [&] { return Service<Hand>().Drag(*beach.Words[0]->object, *beach.Slots[slot]->object); }));
    Play(1.2);
  }
  EXPECT_EQ(rubbish(), points - 1);
  Seat(ChildKind::Right);
  // The right clicks match the places for rubbish, and the other two pages add none.
  EXPECT_EQ(FinishGame()["rightclick"], points);
}

// Turns an x in the object's own space into screen pixels, so that edges of objects with different
// parents and scales can be compared.
float OnScreen(const SceneObject& object, float x) {
  return ViewOf(object).WorldToScreen(object.ToWorld({x, 0, 0})).x;
}
float LeftEdge(const SceneObject& object) { return OnScreen(object, object.LocalRect().min.x); }
float RightEdge(const SceneObject& object) { return OnScreen(object, object.LocalRect().max.x); }

TEST_F(LobbyGamesTest, NoWordInTheSeaLiesBehindTheTeachersPictureTheSignOrAnotherWord) {
  Config()["book_pages"] = {{"0", Config()["book_pages"]["1"]}};
  for (const glm::ivec2 screen : {glm::ivec2(1280, 720), {1024, 768}, {1680, 720}}) {
    for (const char* line :
         {"A pig.", "The dog has a ball.", "Oh, the small pig is on a big farm."}) {
      SCOPED_TRACE(Format("{0} on {1}", line, screen.x));
      Config()["book_pages"]["0"]["line"] = line;
      Restart(DefaultOptions());
      host.calls.clear();
      stage->SetScreenSize(screen);
      EnterGame("SandyBeach");
      ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
      const Beach& beach = *Shown("RubbishPanel")->FindAbove<Beach>();
      Play(1);  // the picture goes back to the sign
      const float board = RightEdge(*beach.Zibbo->object->Parent()->Find("Sign/Board"));
      for (const BeachWord* word : beach.Words) {
        const SceneObject& tile = *word->object->Find("Tile");
        EXPECT_LT(RightEdge(tile), LeftEdge(*Shown("Portrait"))) << word->text;
        EXPECT_GT(LeftEdge(tile), board) << word->text;
        for (const BeachWord* other : beach.Words) {
          // Stopping at the word itself compares each pair just once.
          if (other == word) break;
          const SceneObject& its = *other->object->Find("Tile");
          // Two tiles are apart if one ends before the other begins, or if their heights differ by
          // more than a scaled tile.
          EXPECT_TRUE(RightEdge(tile) < LeftEdge(its) || RightEdge(its) < LeftEdge(tile) ||
                      std::abs(tile.Position().y - its.Position().y) >
                          tile.WorldScale().y * tile.Size().y)
              << word->text << " " << other->text;
        }
      }
    }
  }
}

TEST_F(LobbyGamesTest, TheBeachsWordsShrinkOntoOneLineOrBreakIntoSeveral) {
  FillLayOut& layOut = *SceneObject::Make("Panel")->Add<FillLayOut>();
  layOut.object->SetSize({400, 300});
  layOut.ItemSpace = {20, 10};
  layOut.LeftSpace = layOut.RightSpace = 10;
  for (int i = 0; i < 3; ++i) SceneObject::Make("Word", layOut.object);
  const std::vector<SceneObject*> words = layOut.object->Children();
  layOut.RelayOut(words);
  EXPECT_FLOAT_EQ(words[2]->LocalScale().x, 1.1f);
  // The middle word sits at 0 and the third one step to the right: 130 is a word of 100 at scale
  // 1.1 plus the gap of 20.
  EXPECT_NEAR(words[2]->LocalPosition().x, 130, 0.01);

  layOut.ControlLine = FillLayOut::LineControl::TwoLine;
  layOut.Alignment = FillLayOut::ChildAlignment::MiddleLeft;
  layOut.RelayOut(words);
  // Two words fit in the first row and the third begins the next. The step of 170 is a word of 150
  // plus the gap of 20, and -115 less half a word is -190, the left edge at -200 plus the margin
  // of 10.
  EXPECT_EQ(words[1]->LocalPosition(), Vec3(55, 42.5f, 0));
  EXPECT_EQ(words[2]->LocalPosition(), Vec3(-115, -42.5f, 0));
}

TEST_F(LobbyGamesTest, ALongSentenceCanBeReadInTheSandInTwoRows) {
  Config()["book_pages"] = {{"0", Config()["book_pages"]["1"]}};
  Config()["book_pages"]["0"]["line"] =
      "Look, Mum! A very big elephant is sitting on Grandmother’s new blue sofa.";
  EnterGame("SandyBeach");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  Look("long");
  const Beach& beach = *Shown("RubbishPanel")->FindAbove<Beach>();
  ASSERT_EQ(beach.Slots.size(), 13u);
  // The curly apostrophe of the line arrives as a straight one.
  EXPECT_EQ(beach.Slots[9]->text, "Grandmother's");
  const Rect sand = beach.FixationTextParent->LocalRect();
  std::set<float> rows;
  for (const BeachSlot* slot : beach.Slots) {
    const Vec3 place = slot->object->LocalPosition();
    const float scale = slot->object->LocalScale().x;
    // Half the scaled size. If two opposite corners lie in the sand, the whole word does.
    const Vec3 half(slot->object->Size() * scale / 2.0f, 0);
    EXPECT_TRUE(sand.Contains(place - half) && sand.Contains(place + half)) << slot->text;
    EXPECT_GE(scale, 0.9f);
    rows.insert(place.y);
  }
  EXPECT_EQ(rows.size(), 2u);
}

TEST_F(LobbyGamesTest, TheSodaIsAsGoodAsTheWordWasSaid) {
  EnterGame("SodaGame");
  using Microphone = desktop::Microphone;
  // What the child says and the animation that must follow. The null entry stands for a child who
  // stays silent, which pours the same as a wrong word.
  const std::pair<void (Microphone::*)(), const char*> turns[] = {
      {&Microphone::SayRight, "qishui3"},
      {&Microphone::SayNearly, "qishui2"},
      {&Microphone::SayWrong, "qishui1"},
      {nullptr, "qishui1"}};
  const SkeletonView* mascot = Shown("ZibboSpine")->Get<SkeletonView>();
  const auto isAsked = [this] { return standIn->microphone.Waiting(); };
  for (const auto& [say, pouring] : turns) {
    ASSERT_TRUE(PlayUntil(isAsked));
    // Three seconds pass before the pause and three more after the last break. The microphone must
    // still be waiting then, so each break has to start the time afresh.
    Play(3);  // half of the time is over
    Tap("PauseButton");
    EXPECT_FALSE(isAsked());
    Tap("ContionButton");
    ASSERT_TRUE(PlayUntil(isAsked));
    // The same without the pause screen: the microphone closes for a moment and opens again
    // without a tap.
    stage->backgroundChanged(false);  // after a call, which opens no pause
    Frames();
    EXPECT_FALSE(isAsked());
    ASSERT_TRUE(PlayUntil(isAsked));
    Play(3);
    if (say) (standIn->microphone.*say)();
    ASSERT_TRUE(PlayUntil([&] { return mascot->Animation().starts_with("qishui"); }));
    EXPECT_EQ(mascot->Animation(), pouring);
  }
}

TEST_F(LobbyGamesTest, ASodaWaitsForAHostThatJudgesSlowly) {
  EnterGame("SodaGame");
  ASSERT_TRUE(PlayUntil([this] { return standIn->microphone.Waiting(); }));
  // The host takes the request to stop and does nothing, so the verdict comes only after the bar
  // has run out. It still has to decide the pouring.
  host.On("ForceVadStop", [](const HostCall&) {});
  Play(7);  // the time bar has run out
  standIn->microphone.SayRight();
  const SkeletonView* mascot = Shown("ZibboSpine")->Get<SkeletonView>();
  ASSERT_TRUE(PlayUntil([&] { return mascot->Animation().starts_with("qishui"); }));
  EXPECT_EQ(mascot->Animation(), "qishui3");
}

TEST_F(LobbyGamesTest, OnTheBeachAWordLeavesNoGapWhereItsTwinLies) {
  Config()["book_pages"] = {{"0", Config()["book_pages"]["1"]}};
  Config()["book_pages"]["0"]["line"] = "a cat and a dog";
  EnterGame("SandyBeach");
  ASSERT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
  const Beach& beach = *Shown("RubbishPanel")->FindAbove<Beach>();
  // Words 0 and 3 are both "a" and both are dropped on slot 0. The second finds it filled and has
  // to land in slot 3, so that neither slot stays open.
  for (const int word : {0, 3}) {
    ASSERT_TRUE(PlayUntil(
        [&] { return Service<Hand>().Drag(*beach.Words[word]->object, *beach.Slots[0]->object); }));
    Play(1.2);
  }
  EXPECT_FALSE(beach.Slots[0]->CanEnter || beach.Slots[3]->CanEnter);
  EXPECT_EQ(beach.Words[3]->object->LocalPosition(), beach.Slots[3]->object->LocalPosition());
}

}  // namespace
}  // namespace nimbra

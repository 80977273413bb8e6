/*
 * Visits the playground's map as a child would, with taps and drags, and compares what is shown,
 * logged, posted and tracked with what should follow. What the visit starts from, the lesson and
 * the host's replies, is set up before OpenMap. From then on input alternates with Play or
 * PlayUntil, which give animations, loading and replies their time, while a check right after a
 * tap concerns its immediate effect. A game is reached through a building and the chooser it
 * opens, and leaving it leads back to the map.
 */
#include <gmock/gmock.h>

#include "engine/draw/Display.h"
#include "engine/model/ModelAnimation.h"
#include "engine/ui/Hand.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/course/Answers.h"
#include "nimbra/playground/Places.h"
#include "nimbra/playground/lobby/CarouselBase.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "tests/nimbra/playground/PlaygroundTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class LobbyTest : public PlaygroundTest {
 protected:
  // Without words a game is over at once.
  void OfferShortGames(const Texts& games) {
    // HaveBeenHere spares the test the guide of a first visit, under which other buildings and
    // buttons don't respond.
    Config().erase("words");
    Offer(games);
    HaveBeenHere();
  }
  static std::string MascotDoes() {
    // Both pointers are checked because PlayUntil also asks while the mascot is off the stage.
    // Such a moment counts as no match and the waiting goes on.
    const SceneObject* mascot = Shown("ROOT_ZIBBO");
    const auto clip = mascot ? mascot->FindBelow<ModelAnimation>()->Current() : nullptr;
    return clip ? clip->name : "";
  }
  // No time passes between the two taps, so the chooser has to accept input as soon as the
  // building has been tapped.
  void Pick(const std::string& building, const std::string& game) {
    Tap(building);
    Tap("PlayGroundGamePanel/" + game);
  }
};

TEST_F(LobbyTest, AChildPlaysUntilItsTicketsAreGoneAndLeaves) {
  OpenMap();
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Posted("playground_event"), SizeIs(1));
  // The visit starts with three tickets, and one game is played to its end for each of them.
  EXPECT_THAT(Posted("playground_end"), SizeIs(3));
  EXPECT_THAT(Tracked("PlayGroud_StayInfo"), SizeIs(1));
  Texts visits;
  for (const Json& post : Posted("playground_misc_event_add")) visits.push_back(post["event_type"]);
  EXPECT_THAT(visits, ElementsAre("enter_playground", "enter_playgroundFinish"));
}

TEST_F(LobbyTest, TheFirstVisitLeadsToOneGameAndNowhereElse) {
  // HaveBeenHere is left out on purpose, since the guide appears on a first visit.
  Offer({"GhostGame", "ZibboRunGame", "DrumGame"});
  OpenMap();
  Play(1.6);
  Look("guide");
  // Each of these would normally open something or end the visit. The check after the wait looks
  // for the chooser, the book, the ticket panel and an exit code, so a tap that got through late
  // is noticed too.
  for (const char* other : {"Museum", "Exit", "TitleImage", "Tickets"}) Tap(other);
  Play(5);
  EXPECT_FALSE(Shown("PlayGroundGamePanel") || Shown("TodaysBook") || Shown("AboutTickets") ||
               standIn->exitCode);

  Pick("Stadium", "ZibboRunGame");
  Play(0.6);
  Look("chooser");
  // The tap on ZibboRunGame must not have started it, because the guide is waiting for DrumGame.
  EXPECT_EQ(Logged("Enter game"), 0);
  Tap("PlayGroundGamePanel/DrumGame");
  Play(0.5);
  Look("loading");
  EXPECT_TRUE(PlayUntil([] { return Shown("UIDrumGameLobby"); }));
}

TEST_F(LobbyTest, AFingerThatSlipsStillTapsAGame) {
  Offer({"ZibboRunGame", "DrumGame"});
  HaveBeenHere();
  OpenMap();
  Tap("Stadium");
  Play(1);
  // The position is measured once and the drag keeps to it, so the chooser gets a second to come
  // to rest first.
  const Vec2 game = ScreenCenter(*Shown("PlayGroundGamePanel/ZibboRunGame"));
  Service<Hand>().Drag(game, game + Vec2(-20, 0));
  AwaitHand();
  Play(0.5);
  EXPECT_TRUE(Shown("LoadingPanel"));
}

TEST_F(LobbyTest, TheGameThatLoadsStandsOutAlsoWhenTheGuideMeantAnother) {
  Offer({"ZibboRunGame", "DrumGame"});
  OpenMap();
  Tap("Stadium");
  Play(0.5);
  EXPECT_TRUE(Shown("DrumGame/Glow"));
  Tap("PlayButton");
  EXPECT_FALSE(Shown("DrumGame/Glow"));
  EXPECT_TRUE(Shown("ZibboRunGame/Glow"));
  // Sibling order decides what lies on top: the game that loads comes after the mask and stays
  // bright, the other comes before it and is covered.
  EXPECT_GT(Shown("ZibboRunGame")->SiblingIndex(), Shown("maskPanel")->SiblingIndex());
  EXPECT_LT(Shown("DrumGame")->SiblingIndex(), Shown("maskPanel")->SiblingIndex());
}

TEST_F(LobbyTest, TheMapShowsWhatThereIsToPlayAndTodaysWords) {
  Offer({"GhostGame", "SodaGame", "FireFightingGame_L0"});
  HaveBeenHere();
  OpenMap();
  Play(1);
  Look("map");
  EXPECT_EQ(TextIn("lb_ticket"), "3");
  // A building with a playable game has an arrow, one without has a rest sign. The unknown
  // FireFightingGame_L0 is logged and doesn't count, so the Fireman rests although a game was
  // offered for it.
  EXPECT_TRUE(Shown("MuseumArrow") && Shown("SandBeachArrow/New") && Shown("FiremanRest"));
  EXPECT_FALSE(Shown("MuseumArrow/New") || Shown("MuseumRest") || Shown("FireArrow"));
  EXPECT_EQ(Logged("UnKnow Game   FireFightingGame_L0"), 1);

  Tap("Museum");
  EXPECT_FALSE(Shown("FiremanRest"));
  Tap("PlayGroundGamePanel/BackButton");
  EXPECT_TRUE(Shown("FiremanRest"));

  Tap("TitleImage");
  Look("book");
  EXPECT_EQ(TextIn("LW"), "L1W2");
  // The count is exact, 1 + 2 * 4 = 9 components, so an entry too many fails as well as one too
  // few.
  EXPECT_EQ(Shown("TodaysBook/Words")->FindAllBelow<Component>(Among::Shown).size(), 1u + 2 * 4);
  Tap("TodaysBook/BackButton");
  Tap("Tickets");
  Look("tickets");
  Tap("TicketIntroduceExit");
  Tap("Exit");
  EXPECT_EQ(PlayToExit(10), "0");
}

TEST_F(LobbyTest, AMapWithoutABookHasNothingInItsCoversPlace) {
  // The order matters: the picture is taken out of page 0 while there still is a page, then all
  // pages go. Config keeps the change through Restart.
  for (const char* missing : {"pic", "book_pages"}) {
    (missing == std::string("pic") ? Config()["book_pages"]["0"] : Config()).erase(missing);
    Restart(DefaultOptions());
    HaveBeenHere();
    OpenMap();
    Tap("TitleImage");
    Look(missing);
    EXPECT_TRUE(Shown("TodaysBook/Words"));
    EXPECT_FALSE(Shown("TheTexture")) << missing;
  }
}

TEST_F(LobbyTest, TheMascotGreetsAndGigglesAndEveryFifthTapTicklesHim) {
  HaveBeenHere();
  OpenMap();
  Play(1.5);
  Look("welcome");
  EXPECT_EQ(MascotDoes(), "playground_start");
  Play(10);
  EXPECT_EQ(MascotDoes(), "playground_idle");

  // Taps 1 to 4 bring the giggle and the fifth brings the tickling.
  for (int tap = 1; tap <= 5; ++tap) {
    Tap("bt_touchZibbo");
    Play(0.4);
    EXPECT_EQ(MascotDoes(), tap < 5 ? "playground_idle_touch_01" : "playground_idle_touch_02");
  }
  Look("tickled");
  Tap("bt_touchZibbo");  // too soon
  Play(0.4);
  // A sixth tap that counted would have started the giggle again, so the unchanged clip shows that
  // it was ignored.
  EXPECT_EQ(MascotDoes(), "playground_idle_touch_02");

  Tap("TitleImage");
  Play(2);
  EXPECT_EQ(MascotDoes(), "playground_lesson");
  Tap("TodaysBook/BackButton");
  Tap("Exit");
  Play(0.7);
  EXPECT_EQ(MascotDoes(), "playground_end");
}

TEST_F(LobbyTest, TheMascotLeavesBeforeAGameAlsoInTheMiddleOfHisIntroduction) {
  Offer({"ZibboRunGame", "DrumGame"});
  HaveBeenHere();
  OpenMap();
  // The moments are spread over his introduction, from its very start, where the voice must be
  // heard, to three seconds in. Five rounds are possible on three tickets because a game that is
  // left costs none.
  for (const double listened : {0.0, 1.0, 2.0, 2.5, 3.0}) {
    Tap("Stadium");
    Play(listened);
    EXPECT_TRUE(listened > 0 || AudioManager::S().ZibboVoice().IsPlaying());
    Tap("PlayGroundGamePanel/DrumGame");
    ASSERT_TRUE(PlayUntil([] { return MascotDoes() == "playground_out"; }, 1));
    // He is on his way out, so the voice must already be silent and the game must not be there
    // yet.
    EXPECT_FALSE(Shown("UIDrumGameLobby") || AudioManager::S().ZibboVoice().IsPlaying());
    ASSERT_TRUE(PlayUntil([] { return Shown("PauseButton"); }, 10));
    EXPECT_FALSE(Shown("ROOT_ZIBBO"));
    Tap("PauseButton");
    Tap("ExitButton");
    ASSERT_TRUE(PlayUntil([] { return MascotDoes() == "playground_idle"; }, 5));
  }
}

TEST_F(LobbyTest, NoButtonStaysDeadAfterATapThatLedNowhere) {
  Offer({"FireFightingGame_L0", "WashClothes"});
  std::optional<HostCall> held;
  int queries = 0;
  host.On("GetRequest", [&](const HostCall& call) {
    if (!call.Text(0).starts_with("nimbra/playground_misc_event_get")) return standIn->Call(call);
    // The first two queries are answered at once and the third is kept for later. The cast to void
    // is needed because both branches of the conditional must have the same type.
    ++queries == 3 ? void(held = call) : host.Respond(call, R"({"data": {"id": 1}})");
  });
  OpenMap();
  Pick("Fireman", "FireFightingGame_L0");
  EXPECT_EQ(Logged("No found by FireFightingGame_L0"), 1);
  Tap("PlayGroundGamePanel/WashClothes");
  ASSERT_TRUE(PlayUntil([] { return Shown("PauseButton"); }));
  Tap("PauseButton");
  Tap("ExitButton");

  // The map is there, but the service is slow.
  ASSERT_TRUE(PlayUntil([&] { return held.has_value(); }));
  // Both taps fall into the time when the third query is unanswered and lead nowhere. What counts
  // is that the building works again once the reply is in.
  Tap("Fireman");
  Tap("Exit");
  host.Respond(*held, "{}");
  Play(1);
  Tap("Fireman");
  EXPECT_TRUE(Shown("PlayGroundGamePanel"));
}

TEST_F(LobbyTest, TheTicketsDecideWhetherAGameStarts) {
  // A count of 0 refuses the game with a dialog, -1 refuses it without one, and 1 lets it start. A
  // reply that has no count, such as the busy one, doesn't keep the child from playing.
  const struct {
    const char* reply;
    bool starts, dialog;
  } cases[] = {{R"({"playground_ticket": {"num": 0}})", false, true},
               {R"({"playground_ticket": {"num": -1}})", false, false},
               {R"({"playground_ticket": {"num": 1}})", true, false},
               {R"({"code": "busy"})", true, false},
               {"", true, false}};
  OfferShortGames({"DrumGame"});
  for (const auto& [reply, starts, dialog] : cases) {
    Restart(DefaultOptions());
    host.calls.clear();
    host.Serve("nimbra/query_playground_ticket", reply, *reply != 0);
    OpenMap();
    Pick("Stadium", "DrumGame");
    EXPECT_EQ(Shown("UIPlayGroundNoTicket") != nullptr, dialog);
    Play(0.5);
    EXPECT_EQ(MascotDoes(), starts ? "playground_out" : "playground_no_ticket");
    if (dialog) Look("no-ticket");
    EXPECT_EQ(PlayToTheReward(10), starts);
    // A refused child must get out of the chooser and be able to open it again. With the dialog
    // up, its own button closes the chooser as well.
    if (starts) continue;
    Tap(dialog ? "UIPlayGroundNoTicket/BackButton" : "PlayGroundGamePanel/BackButton");
    EXPECT_FALSE(Shown("PlayGroundGamePanel"));
    Tap("Stadium");
    EXPECT_TRUE(Shown("PlayGroundGamePanel"));
  }
}

TEST_F(LobbyTest, ARewardThatFailsCanBeAskedForAgainOrGivenUp) {
  OfferShortGames({"DrumGame"});
  host.Serve("nimbra/playground_end", "", false);
  OpenMap();
  const auto offline = [] { return Shown("Off_load"); };
  Pick("Stadium", "DrumGame");
  ASSERT_TRUE(PlayUntil(offline));
  Look("offline");
  Tap("bt_Close");
  Play(2);

  Pick("Stadium", "DrumGame");
  ASSERT_TRUE(PlayUntil(offline));
  // The new reply takes the place of the failing one while the offline panel is up, so the retry
  // succeeds and its 7 stars show as +7.
  host.Serve("nimbra/playground_end", R"({"zibbo_ticket": {"star_delta": 7}})");
  Tap("bt_retry");
  ASSERT_TRUE(PlayToTheReward(5));
  EXPECT_EQ(TextIn("lb_text"), "+7");
  FinishGame();

  // Two games make three posts: the one given up, the one that failed, and its retry, which
  // carries an id of its own. Tracking has one entry per game, and only the retried one is
  // finished.
  const std::vector<Json> ends = Posted("playground_end"), games = Tracked("PlayGroud_GameInfo");
  ASSERT_THAT(ends, SizeIs(3));
  EXPECT_NE(ends[1]["id"], ends[2]["id"]);
  EXPECT_EQ(ends[2]["session"], "DrumGame");
  ASSERT_THAT(games, SizeIs(2));
  EXPECT_EQ(games[0]["finished"], 0);
  EXPECT_EQ(games[1]["finished"], 1);

  EXPECT_FALSE(Shown("ExitInfo"));
  Pick("Stadium", "DrumGame");
  FinishGame();
  EXPECT_TRUE(Shown("ExitInfo"));
}

TEST_F(LobbyTest, LeavingAGameCostsNothingAndLeavesNothingBehind) {
  EnterGame("SodaGame");
  // Leaving while the microphone is open is the hard case, since the recording has to be stopped
  // along with the game.
  ASSERT_TRUE(PlayUntil([this] { return standIn->microphone.Waiting(); }));
  Tap("PauseButton");
  Look("pause");
  // The pause stops the clock. If leaving didn't set the scale back to 1, the map would stand
  // still.
  EXPECT_EQ(Now().scale, 0);
  Tap("ExitButton");
  EXPECT_EQ(Now().scale, 1);
  EXPECT_EQ(RecordManager::S().CurrentState(), RecordManager::State::Idle);
  // Twenty seconds give any step still pending from the game the time to show itself.
  Play(20);
  EXPECT_FALSE(Shown("UISodaGameLobby") || Shown("UILobbyTeacher"));
  EXPECT_TRUE(AudioManager::S().Music().IsPlaying());
  EXPECT_THAT(Posted("playground_end"), IsEmpty());
  EXPECT_THAT(Tracked("PlayGroud_GameInfo"), SizeIs(1));
  EXPECT_EQ(TextIn("lb_ticket"), "3");
}

TEST_F(LobbyTest, AFewFilesThatCantBeHadEndNoVisitButManyDo) {
  NothingOpened().Add(this, [] { OpenPlayground(); });
  const std::string without = Replace(WriteJson(lesson), ".png", "-gone.png");
  StartCourse(Publish("playground.json", without) + ",6;0");
  EXPECT_EQ(PlayToExit(), "-3");
  // One missing sound is tolerated. The lesson has to be written and published again to take in
  // the change.
  Config()["words"]["0"]["normal_audio"] = "http://samples.test/gone.wav";
  StartCourse(Publish("playground.json", WriteJson(lesson)) + ",6;0");
  EXPECT_TRUE(PlayUntil([] { return Shown("PlayGroundPanel"); }));
}

TEST_F(LobbyTest, AGameWaitsForTheChildForEverButOnlyForAMinuteOnceItHasFailed) {
  EnterGame("FireFightingGame");
  Guarded([] { throw std::runtime_error("no flame"); });
  // Even after the error the game stays open for five minutes, because the child still has moves
  // to make.
  Play(300);
  EXPECT_TRUE(Shown("PauseButton"));
  // With the moves switched off nobody can carry the failed game on, and it must close after about
  // a minute without asking for a reward.
  for (const Answers::Move& move : desktop::OnOffer()) move.object->SetActive(false);
  EXPECT_NEAR(SecondsUntil([] { return Shown("PlayGroundPanel"); }, 90), 60, 5);
  EXPECT_THAT(Posted("playground_end"), IsEmpty());
}

TEST_F(LobbyTest, ACarouselSettlesOnTheNearestItemAndStopsAtItsEnds) {
  SceneObject* screen = Screen(R"(<Canvas><Image name="Wheel" anchor="fill">
      <CarouselBase MovePanelRect="Row"/><Object name="Row"/></Image></Canvas>)");
  CarouselBase& carousel = *screen->FindBelow<CarouselBase>();
  carousel.Init({screen, screen, screen}, 300, false);
  int settled = -1;
  carousel.EndDrag = {this, [&](int index) { settled = index; }};
  // The drags build on each other. From item 0, 80 pixels fall back and 130 reach item 1; 600 more
  // would run past the end and stop at item 2, where the row stands at -600; 600 back lead to item
  // 0.
  for (const auto& [pixels, index] : {std::pair{-80, 0}, {-130, 1}, {-600, 2}, {600, 0}}) {
    Service<Hand>().Drag({640, 360}, {640 + pixels, 360}, 20);
    Play(1);
    // Resetting to -1 makes a drag that reports nothing fail, even if it should end on the same
    // item as the last.
    EXPECT_EQ(std::exchange(settled, -1), index);
    EXPECT_NEAR(screen->Find("Row")->LocalPosition().x, -300 * index, 0.01);
  }
}

TEST_F(LobbyTest, TheMapStaysInSightUntilTheWardrobeLoads) {
  HaveBeenHere();
  OpenMap();
  TakePicture();  // from now on somebody looks
  ASSERT_TRUE(Service<Hand>().Tap(*Shown("PlayGroundPanel/Zibbo")));
  ASSERT_TRUE(PlayUntil([] { return !Shown("PlayGroundPanel"); }));
  // The map has gone and the wardrobe may still be loading. A picture in a single colour would
  // mean that the child sees an empty screen.
  for (int frame = 0; frame < 10; ++frame, Frames()) {
    const Pixels seen = TakePicture();
    EXPECT_FALSE(std::ranges::all_of(seen.data, [&](Rgba pixel) { return pixel == seen.data[0]; }))
        << frame;
  }
}

}  // namespace
}  // namespace nimbra

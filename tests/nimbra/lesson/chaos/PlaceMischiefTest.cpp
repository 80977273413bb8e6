// Mischief and damage in the playground: each game of each sample, and each of the other places.
#include <gmock/gmock.h>

#include "desktop/host/WebService.h"
#include "engine/io/Format.h"
#include "engine/media/AudioSource.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/playground/Places.h"
#include "tests/nimbra/lesson/chaos/PrankTest.h"
#include "tests/nimbra/playground/PlaygroundTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

using desktop::Account;

// Has to be at least the number of visits, or some would get no turn; the fixture's constructor
// checks this.
constexpr int kSeedsForAllVisits = 48;
constexpr int kStarsAtFirst = 20;
constexpr float kUnheard = 0.01f;  // the volume of what only wakes the host's sound

struct Visit {
  std::string name;
  void (*open)();
  Json course;
  bool hasGames = false;
};

// Makes one visit for each game of each sample, opened through the first entry of kPlaces, and
// then one for each place. Samples with three and two games and four places would give 3 + 2 + 4 =
// 9 visits. The places get the whole course of the sample read last.
std::vector<Visit> AllVisits() {
  const auto [map, openMap] = kPlaces[0];
  std::vector<Visit> visits;
  Json course;
  for (const std::string& sample : SamplesOfType({"6"})) {
    course = ReadSample("lessons/" + sample + ".json");
    for (const Json& game : Member(course, "config", "lessons")) {
      visits.push_back({sample + ": " + TextOf(game["session_name"]), openMap, course, true});
      // Only the visit's own copy is cut down to the one game. The loop is still walking through
      // the lessons of the original.
      visits.back().course["config"]["lessons"] = Json::array({game});
    }
  }
  for (const auto& [name, open] : kPlaces)
    visits.push_back({std::string(name), open, course, name == map});
  return visits;
}

// The web service is slow or away now and then. What it books is held against what the child has
// done and seen.
class PlaceMischiefTest : public PrankTest {
 protected:
  PlaceMischiefTest() {
    const std::vector<Visit> visits = AllVisits();
    EXPECT_LE(visits.size(), kSeedsForAllVisits);
    visit = visits[TakeTurns(visits.size())];

    // From here on requests may fail or come late; those made during the course's start are
    // answered at once.
    NothingOpened().Add(this, [this] {
      isInside_ = true;
      visit.open();
    });
    for (const char* method : {"GetRequest", "PostRequest"})
      host.On(method, [this](const HostCall& call) { ServeUnreliably(call); });
    host.On("EventTrack", [this](const HostCall& call) {
      if (call.Text(0) == "PlayGroud_GameInfo") CheckGame(ParseJson(call.Text(1)).value());
    });
    // Runs once a frame. The retry button is tried about once in two seconds, and an open purchase
    // is agreed to in a third of the frames, so some stay open long enough for pranks to hit them.
    Stage::Current().At(Phase::Cleanup).Add(this, [this] {
      CheckScreen();
      LookForProgress();
      if (Pick(2 * kSecond) == 0) Touch("bt_retry");
      if (Pick(3) == 0 && Shown("BuyRoot")) Touch("buy_OK");
    });
  }

  // Plays one visit and gives its exit code. The stars booked so far are written into the new
  // account, so a second visit goes on with the same balance, while the tickets start again at one
  // or two. The service has to exist before Begin(), because the request handler uses it without a
  // check.
  std::string PlayWithMischief(bool leaves) {
    // The service keeps its account in memory, so it is made anew for a gift of tickets.
    Account account = Account::Load(AccountFile());
    account.tickets = tickets_ = 1 + Pick(2);
    account.stars = stars_;
    account.Save(AccountFile());
    service_.emplace(AccountFile(), Samples(), replies);

    isInside_ = false;
    game_ = {};
    Begin(visit.course, false, "6");
    const std::string code = leaves ? PlayFits(pranks_, waysOut_) : PlayFits(pranks_);
    RecordProperty("exit", code);
    return code;
  }

  Visit visit;
  const std::filesystem::path replies = home.Path() / "replies";
  int gamesPlayedOut = 0;
  bool teacherWasSeen = false;

 private:
  // Of the game that is being played.
  struct Game {
    bool isOver = false;  // the child has played it to its end
    bool wasRefused = false;
    std::optional<int> reward;  // once it is booked
    bool rewardWasShown = false;
  };

  static SceneObject* Shown(const std::string& path) { return PlaygroundTest::Shown(path); }
  std::filesystem::path AccountFile() const { return home.Path() / "account.json"; }

  // A request that fails has not reached the service.
  void ServeUnreliably(const HostCall& call) {
    // Without a question mark find() gives npos, and substr() then keeps the whole address.
    const std::string api = call.Text(0).substr(0, call.Text(0).find('?'));
    const bool isPayment = api.ends_with("playground_end") || api.ends_with("purchase_skin");
    // 0 fails, 1 and 2 answer late, the rest answer at once. A payment thus fails one time in four
    // and is late two times in four; other requests fail one time in eight.
    const int mood = isInside_ ? Pick(isPayment ? 4 : 8) : -1;
    if (mood == 0) Note(api + " fails");
    const auto reply = mood == 0 ? std::nullopt : service_->Answer(call.Text(0), call.Text(1));
    // Booked when the service answers, not when the game hears of it, so the books are right even
    // while a late reply is on its way. A failed request arrives here as null.
    Book(api, call, ParseJson(reply.value_or("")).value_or(Json()));

    const auto respond = [=, this] { host.Respond(call, reply.value_or(""), reply.has_value()); };
    mood == 1 || mood == 2 ? Later(Gap(), respond) : respond();
    SignOfLife();
  }

  // Keeps the test's own accounts beside those of the service. With 20 stars and one ticket, a
  // game that brings 5 leaves 25 stars and none.
  void Book(const std::string& api, const HostCall& call, const Json& reply) {
    if (api == "nimbra/query_playground_ticket") knowsTickets_ = !reply.is_null();
    if (api == "nimbra/playground_end") {
      EXPECT_TRUE(game_.isOver) << "a ticket is spent on a game that was not played";
      EXPECT_FALSE(game_.reward) << "a game is paid twice";
      // A refusal leaves stars, tickets and reward alone, so the game may ask again; a later
      // success clears the mark.
      game_.wasRefused = reply.is_null();
      if (reply.is_null()) return;
      EXPECT_TRUE(tickets_ > 0 || !knowsTickets_) << "a game was played without a ticket";
      game_.reward = IntOf(Member(reply, "zibbo_ticket", "star_delta"));
      stars_ += *game_.reward;
      tickets_ = std::max(tickets_ - 1, 0);
    } else if (api == "nimbra/skin/purchase_skin" && Has(reply, "data")) {
      // The set is kept across visits, so buying the same thing again on the second visit fails as
      // well.
      EXPECT_TRUE(bought_.insert(call.Text(1)).second) << "bought twice: " << call.Text(1);
      const int left = IntOf(Member(reply, "data", "star_num"));
      EXPECT_TRUE(Shown("BuyRoot")) << "stars are spent unasked";
      // The price on the label has to equal the drop in stars: from 20 to 12 it must read 8. A
      // label that holds no number counts as 0.
      EXPECT_EQ(std::max(ParseInt(PlaygroundTest::TextIn("lb_buy_prices")).value_or(0), 0),
                std::max(stars_ - left, 0))
          << "it costs what the child has not agreed to";
      stars_ = left;
    }
  }

  // Runs when the game's own report is sent, and holds it against what was booked and shown. The
  // record is cleared at the end; otherwise the next game's reward would look like a second
  // payment.
  void CheckGame(const Json& report) {
    EXPECT_EQ(IntOf(Member(report, "finished")) == 1, game_.reward.has_value());
    EXPECT_EQ(game_.rewardWasShown, game_.reward.has_value());
    EXPECT_EQ(game_.isOver, game_.reward || game_.wasRefused) << "its reward was never asked for";
    gamesPlayedOut += game_.isOver;
    game_ = {};
  }

  void CheckScreen() {
    EXPECT_EQ(Shown("ContionButton") != nullptr, Now().scale == 0);
    if (!visit.hasGames) return;
    teacherWasSeen = teacherWasSeen || Shown("UITeacher");
    // Stays set once the label has been seen, even if it is gone by the time the payment is asked
    // for.
    game_.isOver |= Shown("lb_load") != nullptr;
    if (Shown("WinRoot")) {
      // If the reward is shown before it is booked, the expected text becomes "+-1", so a plain
      // positive number on the label fails.
      EXPECT_EQ(PlaygroundTest::TextIn("lb_text"), Format("+{0}", game_.reward.value_or(-1)));
      game_.rewardWasShown = true;
    }
    if (knowsTickets_ && Shown("PlayGroundGamePanel"))
      EXPECT_EQ(PlaygroundTest::TextIn("PlayGroundGamePanel/lb_ticket"), std::to_string(tickets_));
  }

  // Not every place has a teacher. The child gets on as long as it is asked something new, which it
  // may answer at once.
  void LookForProgress() {
    // The addresses serve only to tell things apart and are never followed, so it doesn't matter
    // if an object is gone by the next frame.
    std::vector<const void*> asked{standIn->microphone.Waiting()};
    for (const Answers::Move& move : desktop::OnOffer()) asked.push_back(move.object.Get());
    for (SceneObject* root : World::Current().Roots())  // a page that only asks for "next", too
      for (const WayOn* way : root->FindAllBelow<WayOn>(Among::Shown)) asked.push_back(way);
    // Stores this frame's list and compares it with the last one. Any difference in content or
    // order counts as progress.
    if (std::exchange(asked_, asked) != asked) SignOfLife();
  }

  // The saved account must agree with the stars booked here, and no source may play above the
  // volume that counts as unheard.
  void CheckReports() const override {
    EXPECT_EQ(Account::Load(AccountFile()).stars, stars_);
    for (SceneObject* root : World::Current().Roots()) {
      for (const AudioSource* source : root->FindAllBelow<AudioSource>())
        EXPECT_FALSE(source->IsPlaying() && source->volume > kUnheard)
            << source->object->name << " sounds on";
    }
  }

  // Around a game's first and last frames, and while the service is asked.
  void AwaitATenderMoment() override {
    // Gives up after a fixed number of checks, since a place without games may never show either
    // of these.
    const auto stage = [] {
      return std::pair(Shown("PauseButton") != nullptr, Shown("PlayGroundPanel") != nullptr);
    };
    int patience = 40 * kSecond;
    WatchUntil([&, before = stage()] { return stage() != before || --patience == 0; });
  }

  // On anything but the ways out, for as long as it is there.
  void Drum() {
    std::vector<Touchable> things = Touchables();
    std::erase_if(things, [](const Touchable& thing) { return thing.object->FindAbove<WayOut>(); });
    if (things.empty()) return;
    // Held as a Ref because the first tap may remove the thing, and the later ones must then be
    // left out.
    const Ref<SceneObject> thing = things[Pick(things.size())].object;
    for (int taps = 1 + Pick(3); taps > 0; --taps) {
      WatchUntil([] { return !Service<Hand>().Busy(); });
      if (thing) Service<Hand>().Tap(*thing);
    }
  }

  void TapTwice() {
    // The second tap follows without waiting for the hand. If either is turned down, the next
    // right answer is tried.
    for (const Answers::Move& move : desktop::OnOffer()) {
      if (move.right && Service<Hand>().Tap(*move.object) && Service<Hand>().Tap(*move.object))
        return;
    }
  }

  void LeaveTheGame() {
    Touch("PauseButton");
    // At least four frames for the panel to open, and at times several seconds.
    Watch(4 + Gap());
    Touch("PausePanel/ExitButton");
  }

  const std::vector<Prank> pranks_{
      {"pause button", [] { Touch("PauseButton"); }},
      {"pause button", [] { Touch("PauseButton"); }},
      {"go on", [] { Touch("ContionButton"); }},
      {"leave the game",
       [this] {
         // Held back to one time in three, or few games would be played to their end.
         if (Pick(3) == 0) LeaveTheGame();
       }},
      {"drumming", [this] { Drum(); }},
      {"a double tap", [this] { TapTwice(); }},
      backKey,
      background,
      notice,
      otherScreen,
      anotherFinger,
      anotherFinger,
      noEffects,
  };
  const std::vector<Prank> waysOut_{
      {"leave",
       [this] {
         LeaveTheGame();
         Watch(Gap());
         // Each place has its own exit; Touch() passes over those that aren't there.
         for (const char* exit : {"PlayGroundPanel/Exit", "bt_exit", "Hud/ExitButton"}) Touch(exit);
       }},
      hostEndsIt,
      liveClass,
  };

  std::optional<desktop::WebService> service_;
  bool isInside_ = false;  // the course's start is over
  std::vector<const void*> asked_;
  Game game_;
  int tickets_ = 0;
  bool knowsTickets_ = false;  // without the service's word a child may play for nothing
  int stars_ = kStarsAtFirst;
  std::set<std::string> bought_;
};

// The first visit is broken off and the second played out on the same books, so a reward or
// purchase lost or doubled between them shows up as a wrong balance. "0" is accepted the first
// time too, as the way out may come to nothing.
TEST_P(PlaceMischiefTest, APlaceIsLeftAnyhowThenVisitedAgainAndNothingIsLostOrPaidTwice) {
  SCOPED_TRACE(visit.name);
  ASSERT_THAT(PlayWithMischief(true), testing::AnyOf("-6", "-9", "0"));
  ASSERT_EQ(PlayWithMischief(false), "0");
  if (!visit.hasGames) return;
  // Counts the games of both visits.
  EXPECT_GT(gamesPlayedOut, 0);
  EXPECT_TRUE(teacherWasSeen);
}

TEST_P(PlaceMischiefTest, WithDamagedContentItIsRefusedOrPlayedToItsEnd) {
  SCOPED_TRACE(visit.name);
  std::string harm = visit.hasGames ? Damage(visit.course, 6) : "";
  // A place without games has no game data to damage, so its skins are always damaged; with games
  // that happens one time in three.
  if (!visit.hasGames || Pick(3) == 0) {
    Json skins = ReadSample("skins.json");
    harm += Damage(skins, 6);
    // Written before the visit starts, since the service is given this folder when it is made.
    WriteFile(replies / "nimbra/skin/get_asset.json", WriteJson(skins));
  }
  SCOPED_TRACE(harm);
  EXPECT_THAT(PlayWithMischief(false), testing::AnyOf("0", "-2", "-3", "-7"));
}

INSTANTIATE_TEST_SUITE_P(Seeds, PlaceMischiefTest, testing::ValuesIn(Seeds(kSeedsForAllVisits)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace nimbra

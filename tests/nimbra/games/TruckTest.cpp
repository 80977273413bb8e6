/*
 * Plays two variants of a picture game on a ten-page book and checks their rounds, card counts,
 * clips and tap reports. A test adds modules to the lesson, waits with AwaitQuestion() for the
 * page that is asked, answers with Make() and compares what was heard and reported. Cards are
 * counted by the scene part they hang under, so the moment within a round matters.
 */
#include <set>

#include "engine/io/Preferences.h"
#include "nimbra/props/FreightCard.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kTruck[] = "PaintingGameModule";
constexpr char kLevelOne[] = "PaintingGameLessonModule_L1";

class TruckTest : public BookGameTest {
 protected:
  TruckTest() { SetBook(10); }

  std::vector<FreightCard*> CardsOn(const char* part) {
    return Reach().object->Find(part)->FindAllBelow<FreightCard>();
  }
};

TEST_F(TruckTest, ThePagesDecideTheRoundsAndThePicturesOfEach) {
  // Entries that are no number or lie outside the book are dropped: "3", "x", "7", "44" leave
  // pages 3 and 7, hence two rounds. One page is too few for kTruck but enough for kLevelOne,
  // where an empty list counts like no list.
  const struct {
    const char* game;
    std::optional<Texts> range;
    size_t rounds, pictures;
  } cases[] = {{kTruck, {}, 4, 3},
               {kTruck, Texts{"3", "x", "7", "44"}, 2, 2},
               {kTruck, Texts{"3"}, 0, 0},
               {kLevelOne, {}, 4, 2},
               {kLevelOne, Texts{"3"}, 1, 2},
               {kLevelOne, Texts{}, 4, 2}};
  for (const auto& [game, range, rounds, pictures] : cases) {
    SCOPED_TRACE(Format("{0}, {1} rounds", game, rounds));
    Config()["lessons"] = Json::array();
    log.clear();
    Add(game, range);
    std::set<std::string> asked;
    for (size_t round = 0; round < rounds; ++round) {
      asked.insert(AwaitQuestion());
      EXPECT_EQ(CardsOn("CardMovePanel").size(), pictures);
      EXPECT_EQ(CardsOn("CardParent").size(), round);
      Make(true);
      EXPECT_EQ(CardsOn("CardParent").size(), round);  // it still flies, before the truck
      EXPECT_EQ(CardsOn("Body").size(), round + 1);
    }
    EXPECT_EQ(PlayLesson(), rounds > 0 ? "0" : "-4");
    EXPECT_EQ(asked.size(), rounds);
    // The lesson's start and end are two clips and each round adds two: 4 rounds give 10, a
    // skipped game leaves 2.
    EXPECT_EQ(Heard().size(), 2 + 2 * rounds);
    EXPECT_EQ(Heard().back(), "end");
  }
}

TEST_F(TruckTest, PicturesShrinkOnlyWhenTheirRowIsAsWideAsTheModule) {
  // The expected scales are 1.1 * 1.4 = 1.54 at 1440 and 1.1 * 1.25 = 1.375 at 1260.
  for (const auto& [width, scale] : {std::pair{1440.0f, 1.4f}, {1260.0f, 1.25f}}) {
    Config()["lessons"] = Json::array();
    Add(kTruck);
    SceneObject& module = *Reach().object;
    module.SetSize({width, 1080});
    AwaitQuestion();
    for (const FreightCard* card : CardsOn("CardMovePanel"))
      EXPECT_NEAR(card->object->LocalScale().x, 1.1f * scale, 0.01) << width;
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayLesson(), "0");
    Restart(DefaultOptions());
  }
}

TEST_F(TruckTest, AWrongPictureIsReportedAndDimmedAndRestartsTheClock) {
  Add(kTruck);
  const std::string page = AwaitQuestion();
  SecondsUntil([&] { return HandShows(); }, 3);
  EXPECT_EQ(Prefs().GetInt("PaintingGame"), 3);
  Make(false);
  EXPECT_FALSE(HandShows());
  EXPECT_EQ(std::ranges::count_if(CardsOn("CardMovePanel"), &FreightCard::CanBeTouched), 2);
  // Heard so far are the start and the page; the third clip is the page again, five seconds after
  // the wrong tap.
  EXPECT_NEAR(SecondsUntil([&] { return Heard().size() == 3; }), 5, 0.2);
  EXPECT_THAT(Heard(), ElementsAre("start", page, page));

  Make(true);
  const std::vector<Json> taps = Reports(E_DATA_TYPE::LoadandShip);
  ASSERT_EQ(taps.size(), 2);
  EXPECT_EQ(taps[0]["TargetWord"], LineOf(page));
  EXPECT_NE(taps[0]["Word"], LineOf(page));
  EXPECT_EQ(taps[1]["Word"], LineOf(page));
}

TEST_F(TruckTest, OnlyAtLevelOneATapCountsWhileSheReadsAndTheHandOutlastsAWrongOne) {
  Lines({"long"}, 4);
  // All pages share one clip of four seconds, against which the first accepted move is measured:
  // after 0.9 seconds at level one, after the whole clip in the other game.
  for (Json& page : Config()["book_pages"])
    page["read_json"] = Config()["animojis"]["long"]["facetracking"];
  Add(kLevelOne, Texts{"1", "2"});
  Add(kTruck);

  Reach();
  AwaitClip("long");
  EXPECT_NEAR(SecondsUntil([&] { return Reach<GameModule>().TakesMoves(); }), 0.9, 0.15);
  Make(false);
  EXPECT_TRUE(HandShows());
  Make(true);
  AwaitQuestion();
  EXPECT_FALSE(HandShows());
  Make(true);

  SecondsUntil([&] { return StartedModules().size() == 2; });
  AwaitClip("long");
  EXPECT_NEAR(SecondsUntil([&] { return Reach<GameModule>().TakesMoves(); }), 4, 0.15);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
}

}  // namespace
}  // namespace nimbra

/*
 * Plays the train, ship and monster word games and checks their rounds, timing, clips, reports and
 * stored counters. The fixture's Add() sets the number of words and puts a module into the lesson;
 * OpenCards() then plays on until cards accept a touch. From there a test taps through Make(),
 * drags a card onto a car or monster, or seats a child who finishes the game. New rounds bring new
 * cards, so a test fetches them again after each round that it plays through.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Preferences.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "nimbra/games/vehicles/CargoCard.h"
#include "nimbra/games/vehicles/CargoMonster.h"
#include "nimbra/games/vehicles/TrainGame.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/props/railway/TrainCar.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAreArray;

class VehicleGamesTest : public BookGameTest {
 protected:
  void Add(const std::string& name, int words, const std::optional<Texts>& range = {}) {
    SetWordCount(words);
    BookGameTest::Add(name, range);
    // back() is the entry that the call above has just added, so the order of these two matters.
    // The clip marks the step from one round to the next and is counted by some tests.
    Config()["lessons"].back()["feedback_level_up"] = Lines({"up"});
  }

  // Plays until cards can be touched, and gives them.
  std::vector<CargoCard*> OpenCards() {
    Reach();
    std::vector<CargoCard*> cards;
    // Each check fills the list anew, so what is returned are the cards that were touchable at the
    // moment when the waiting ended, not those of an earlier frame.
    SecondsUntil([&] {
      cards = AllShown<CargoCard>();
      std::erase_if(cards, [](const CargoCard* card) { return !card->CanBeTouched(); });
      return !cards.empty();
    });
    return cards;
  }
  static std::string PictureOn(const CargoCard* card) {
    return std::filesystem::path(card->object->FindBelow<RawImage>()->texture->name).stem();
  }
  // Going by the pictures, as a child does.
  CargoCard& CardOf(const std::string& word) {
    // The hyphen ends the word in names such as cat-square, so a longer word that merely begins
    // with the same letters is not taken for it. A missing card throws, which spares the callers a
    // null check.
    for (CargoCard* card : AllShown<CargoCard>())
      if (PictureOn(card).find(word + "-") != std::string::npos) return *card;
    throw std::runtime_error("No card shows " + word);
  }
  static std::string WordOn(const Component* part) {
    return part->object->FindBelow<Text>()->GetText();
  }

  std::vector<bool> Outcomes(E_DATA_TYPE code) const {
    std::vector<bool> right;
    // A move is right when the chosen word equals the wanted one as text; the order is that of the
    // reports.
    for (const Json& move : Reports(code)) right.push_back(move["Word"] == move["TargetWord"]);
    return right;
  }
  void Drag(const CargoCard& card, const Component& onto) {
    // The base class must be named here, since this overload hides its Drag().
    LessonTest::Drag(*card.object, *onto.object);
  }
};

TEST_F(VehicleGamesTest, AGameWithTooFewWordsIsSkippedInSilence) {
  // Two words are too few for these ship games. The two games below do play with so few, so their
  // range names a word that does not exist and leaves them with none.
  for (const char* name : {"ShipGameLessonModule_L1", "VocabularyShipGameModule"}) Add(name, 2);
  for (const char* name : {"VocabularyTrainGameModule", "ShipitGameModule"})
    Add(name, 2, Texts{"7"});
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), IsEmpty());
}

struct Moves {
  const char* name;
  E_DATA_TYPE report;
  // How many reports a play without mistakes makes, written as a sum over its rounds: 2 + 3 + 3 is
  // three rounds with two, three and three matches.
  int right;
};
class TwinWordsTest : public VehicleGamesTest, public testing::WithParamInterface<Moves> {};

TEST_P(TwinWordsTest, OfWordsThatReadAlikeAnyPictureIsRight) {
  Add(GetParam().name, 4);
  for (Json& word : Config()["words"]) word["name"] = "orange";
  // Where all wait at once, each gets the picture of the next.
  const std::vector<CargoCard*> cards = OpenCards();
  const std::vector<DropTarget*> targets = AllShown<DropTarget>();
  // Movable comes first, so the targets are looked at only where cards can be dragged. Both
  // targets must be open at once; a train that opens one car at a time is left to the child below.
  const bool isDragged = cards[0]->Movable && targets[0]->CanEnter && targets[1]->CanEnter;
  for (size_t i = 0; isDragged && i < targets.size(); ++i) {
    // Shifts by one and wraps around: with four targets the first gets the second's picture and
    // the last gets the first's. A game that compared indices instead of words would refuse them
    // all.
    const int next = targets[(i + 1) % targets.size()]->TheIndex;
    Drag(**std::ranges::find(cards, next, &CargoCard::Word), *targets[i]);
  }

  // The drags above have been right already, so a child who answers correctly ends that game;
  // elsewhere a child who looks for wrong pictures must fail to find one.
  FinishWith(isDragged ? ChildKind::Right : ChildKind::Wrong);
  EXPECT_THAT(Reports(GetParam().report), SizeIs(GetParam().right));
  EXPECT_EQ(TimesHeard("oops"), 0);
}

INSTANTIATE_TEST_SUITE_P(
    Vehicles, TwinWordsTest,
    testing::Values(Moves{"TrainGameLessonModule_L1", E_DATA_TYPE::LoadIt, 4 + 4},
                    Moves{"VocabularyTrainGameModule", E_DATA_TYPE::LoadIt, 4},
                    Moves{"VocabularyTrainGameModule_Listening", E_DATA_TYPE::LoadIt, 4},
                    Moves{"ShipGameLessonModule_L1", E_DATA_TYPE::ShipIt, 3 + 3},
                    Moves{"VocabularyShipGameModule", E_DATA_TYPE::ShipIt, 2 + 3 + 3},
                    Moves{"ShipitGameModule", E_DATA_TYPE::WordInfo, 3 + 3}),
    [](const auto& info) { return info.param.name; });

// --- The train that is tapped ---

TEST_F(VehicleGamesTest, ItsTreesStandWhereThePlaceBeforeItHadThem) {
  Add("TrainGameLessonModule_L1", 3);
  SceneObject& game = *Reach().object;
  SceneObject& place = *LessonPanel::OfLesson()->object->Find("Coast");
  for (const char* grove : {"Left", "Right"})
    EXPECT_EQ(game.Find(grove)->Size(), place.Find(grove)->Size()) << grove;
}

TEST_F(VehicleGamesTest, EachTrainAsksEveryWordOnceAndCheersForItsLastCarItself) {
  Add("TrainGameLessonModule_L1", 3);
  FinishWith(ChildKind::Wrong);
  const Texts asked = Reported(E_DATA_TYPE::WordInfo, "Word");
  ASSERT_THAT(asked, SizeIs(6));
  // The number is an offset into the six words: 0 to 2 belong to the first train, 3 to 5 to the
  // second. The order within a train is free.
  for (const int train : {0, 3})
    EXPECT_THAT(std::span(asked).subspan(train, 3),
                UnorderedElementsAreArray({"cat", "dog", "fish"}));
  // Two trains with three cars each, whose last cars get no such clip: 2 * (3 - 1) = 4.
  EXPECT_EQ(TimesHeard("good"), 4);
  EXPECT_EQ(TimesHeard("oops"), std::ranges::count(Outcomes(E_DATA_TYPE::LoadIt), false));
  // Guards the comparison above, which would also hold if the child had made no mistake.
  EXPECT_GT(TimesHeard("oops"), 0);
  EXPECT_EQ(Prefs().GetInt("TrainWord_LV1"), 1);
  EXPECT_THAT(Stars(), IsEmpty());
}

TEST_F(VehicleGamesTest, TheWordComesAgainFiveSecondsAfterHerOrAWrongTapButNotAfterTheRightOne) {
  Add("TrainGameLessonModule_L1", 2);
  // The ten seconds at the end leave time for a repetition that should not come.
  Config()["lessons"].back()["end_sentence"] = Lines({"long-end"}, 10);
  OpenCards();
  const std::string word = Heard().back();
  EXPECT_TRUE(HandShows());
  SecondsUntil([&] { return TimesHeard(word) == 2; });
  // Measured from the start of the repetition: one second of speech, then five of quiet.
  EXPECT_NEAR(SecondsUntil([&] { return TimesHeard(word) == 3; }), 1 + 5, 0.15);
  // Part of the quiet has passed when the wrong tap comes. The full five seconds measured after it
  // show that the tap starts the wait anew.
  Play(3);
  Make(false);
  EXPECT_FALSE(HandShows());
  EXPECT_THAT(OpenCards(), SizeIs(1));
  EXPECT_NEAR(AwaitClip(word), 5, 0.2);
  Make(true);

  // The very last car is loaded while she repeats its word.
  for (int car = 0; car < 2; ++car) Make(true);
  // One car was loaded further up and two just now, so of two trains with two cars each the fourth
  // car is left.
  OpenCards();
  const std::string last = Heard().back();
  const int said = TimesHeard(last);
  SecondsUntil([&] { return TimesHeard(last) > said; });
  Make(true);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(TimesHeard(last), said + 1);
}

TEST_F(VehicleGamesTest, AWordThatAHastyTapCutsOffIsSaidAgain) {
  Add("TrainGameLessonModule_L1", 2);
  // The clip of four seconds is still running when the tap below comes, which is what cuts it off.
  Lines({"slow"}, 4);
  for (Json& word : Config()["words"])
    word["normal_json"] = Config()["animojis"]["slow"]["facetracking"];
  Make(false);
  EXPECT_THAT(Heard(), ElementsAre("start", "slow", "oops"));
  EXPECT_NEAR(AwaitClip("slow"), 5, 0.2);
}

TEST_F(VehicleGamesTest, SheDoesNotGoOnDoubtingTheLastPictureOfATrain) {
  Add("TrainGameLessonModule_L1", 2);
  Make(true);
  Make(false);
  // Without this check the one after the right tap would prove nothing, as she might have been
  // silent already.
  EXPECT_TRUE(Running()->IsTeacherSpeaking());
  Make(true);
  EXPECT_FALSE(Running()->IsTeacherSpeaking());
}

TEST_F(VehicleGamesTest, TheYoungestGetPhotosOnTheSecondTrainAndTheDayEndsAfterTheThird) {
  Add("TrainGameLessonModule_L0", 1);
  Animate(0);
  // Asks for more trains than will come: after the three below the lesson ends all the same.
  Reach<TrainGame>().GameCount = 5;
  for (const char* picture : {"cat-square", "cat-live", "cat-live"}) {
    const std::vector<CargoCard*> cards = OpenCards();
    ASSERT_THAT(cards, SizeIs(1));
    EXPECT_THAT(PictureOn(cards[0]), EndsWith(picture));
    Make(true);
  }
  EXPECT_EQ(PlayLesson(), "0");
}

// --- The train that is loaded by dragging ---

struct Trains {
  const char* name;
  int words;
  // One entry for each train, with the number of cards that it offers.
  std::vector<size_t> pictures;
};
class TrainRoundsTest : public VehicleGamesTest, public testing::WithParamInterface<Trains> {};

TEST_P(TrainRoundsTest, MoreWordsBringMoreTrains) {
  Add(GetParam().name, GetParam().words);
  for (const size_t pictures : GetParam().pictures) {
    EXPECT_THAT(OpenCards(), SizeIs(pictures));
    // A train is full after four loads, so a fifth picture is left over and must not be waited
    // for.
    for (size_t car = 0; car < std::min<size_t>(pictures, 4); ++car) Make(true);
  }
  EXPECT_EQ(PlayLesson(), "0");
  // The clip plays between trains and not after the last one, so a single train has none.
  EXPECT_EQ(TimesHeard("up"), std::ssize(GetParam().pictures) - 1);
  EXPECT_THAT(Outcomes(E_DATA_TYPE::LoadIt), Each(true));
}

// The test names are made from the number of words alone and must be unique, so no two rows may
// have the same number.
INSTANTIATE_TEST_SUITE_P(Vehicles, TrainRoundsTest,
                         testing::Values(Trains{"VocabularyTrainGameModule", 2, {2}},
                                         Trains{"VocabularyTrainGameModule", 4, {4}},
                                         Trains{"VocabularyTrainGameModule", 5, {4, 5}},
                                         Trains{"VocabularyTrainGameModule", 8, {4, 5, 5}},
                                         Trains{
                                             "VocabularyTrainGameModule_Listening", 6, {4, 4, 4}}),
                         [](const auto& info) { return Format("{0}Words", info.param.words); });

TEST_F(VehicleGamesTest, AWrongDropIsReportedAndFliesHomeAndSheEncouragesOnlyAfterADrop) {
  Add("VocabularyTrainGameModule", 5, Texts{"0", "2"});
  OpenCards();
  const std::vector<TrainCar*> cars = AllShown<TrainCar>();
  ASSERT_THAT(cars, SizeIs(2));
  CargoCard& card = CardOf(WordOn(cars[0]));
  const Vec2 home = ScreenCenter(*card.object);
  // A drop beside the cars is no answer: nothing is reported, and ten seconds later she has still
  // not encouraged the child.
  Service<Hand>().Drag(home, home + Vec2(-200, 0));  // onto nothing
  Play(10);
  EXPECT_EQ(TimesHeard("courage"), 0);
  EXPECT_THAT(Reports(E_DATA_TYPE::LoadIt), IsEmpty());
  Tap("Target02/Plate");
  AwaitClip(WordOn(cars[1]) + "-normal");

  Drag(card, *cars[1]);
  EXPECT_NEAR(SecondsUntil([&] { return card.CanBeTouched(); }), 1, 0.15);
  EXPECT_LT(glm::distance(ScreenCenter(*card.object), home), 1);
  EXPECT_NEAR(AwaitClip("courage"), 5, 0.15);
  EXPECT_THAT(Reported(E_DATA_TYPE::LoadIt, "TargetWord"), ElementsAre(WordOn(cars[1])));
  // Both drags so far picked up the picture of the first car, one entry for each. The tap on the
  // plate of the other car adds none.
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"),
              ElementsAre(WordOn(cars[0]), WordOn(cars[0])));

  const std::string last = WordOn(cars[1]);
  Drag(card, *cars[0]);
  Drag(CardOf(last), *cars[1]);
  EXPECT_EQ(PlayLesson(), "0");
  const Texts heard = Heard();
  EXPECT_THAT(std::span(heard).last(3), ElementsAre(last + "-normal", "good", "end"));
  // The default of -1 tells a stored 0 from a key that was never written.
  EXPECT_EQ(Prefs().GetInt("TrainGame", -1), 0);
}

TEST_F(VehicleGamesTest, WithoutTheHandThePicturesThemselvesAskToBeTouched) {
  Prefs().SetInt("TrainGame", 5);
  Add("VocabularyTrainGameModule", 4);
  OpenCards();
  // The lesson has four words, so the fifth card is an extra one that shows what to do.
  EXPECT_NEAR(SecondsUntil([] { return AllShown<CargoCard>().size() == 5; }), 6, 0.2);
  EXPECT_FALSE(HandShows());
  FinishWith(ChildKind::Right);
}

TEST_F(VehicleGamesTest, AWaitingChildSeesTheMonstersArrowAndNoPictureGivesItselfAway) {
  Add("ShipitGameModule", 3);
  AwaitQuestion();
  const size_t cards = AllShown<CargoCard>().size();
  EXPECT_EQ(Running()->object->Find("Arrow")->Get<Graphic>()->color.a, 1);
  for (int second = 0; second < 20; ++second, Play(1))
    EXPECT_THAT(AllShown<CargoCard>(), SizeIs(cards));
}

TEST_F(VehicleGamesTest, AHungryMonstersWordComesAgainAfterEightSecondsOfQuiet) {
  Add("ShipitGameModule", 3);
  AwaitQuestion();
  const std::string word = Heard().back();
  // This span begins after the word was said; the next one begins with the repetition, whose clip
  // takes a second, hence 1 + 8.
  EXPECT_NEAR(SecondsUntil([&] { return TimesHeard(word) == 2; }), 8, 0.2);
  EXPECT_NEAR(SecondsUntil([&] { return TimesHeard(word) == 3; }), 1 + 8, 0.2);
  Play(3);
  Make(false);
  SecondsUntil([] { return !Running()->IsTeacherSpeaking(); });
  EXPECT_NEAR(AwaitClip(word), 8, 0.2);
}

TEST_F(VehicleGamesTest, ARowOfFiveClosesUpOnce) {
  Add("VocabularyTrainGameModule", 5);
  for (int car = 0; car < 4; ++car) Make(true);
  const std::vector<CargoCard*> cards = OpenCards();
  const float fourthPlace = ScreenCenter(*cards[3]->object).x;
  int loaded = 0;
  // Goes along the row and loads the first two cards that have a car. Of five cards one has none,
  // so both loads come from the first three places and the fifth card is still in the row to be
  // measured.
  for (int i = 0; loaded < 2; ++i) {
    for (const TrainCar* car : AllShown<TrainCar>()) {
      if (&CardOf(WordOn(car)) != cards[i]) continue;
      Drag(*cards[i], *car);
      Play(0.6);
      // The first load moves the fifth card to the fourth place, and the second must leave it
      // there.
      EXPECT_NEAR(ScreenCenter(*cards[4]->object).x, fourthPlace, 1);
      ++loaded;
    }
  }
}

TEST_F(VehicleGamesTest, WhenListeningOnlyTheCarThatSheNamesTakesAPicture) {
  Add("VocabularyTrainGameModule_Listening", 2);
  OpenCards();
  const std::vector<TrainCar*> cars = AllShown<TrainCar>();
  const std::string asked = Heard().back() == "cat-normal" ? "cat" : "dog";
  const std::string other = asked == "cat" ? "dog" : "cat";
  // The second car has not been named yet, so the drop is neither right nor wrong and goes
  // unreported.
  Drag(CardOf(other), *cars[1]);
  EXPECT_THAT(Reports(E_DATA_TYPE::LoadIt), IsEmpty());
  Drag(CardOf(other), *cars[0]);
  // A wrong drop does not give the word away: the plate stays scaled to nothing until the right
  // picture has come.
  EXPECT_EQ(cars[0]->Plate->LocalScale().x, 0);
  Drag(CardOf(asked), *cars[0]);
  AwaitClip(other + "-normal");
  EXPECT_EQ(WordOn(cars[0]), asked);
  Drag(CardOf(other), *cars[1]);
  EXPECT_EQ(PlayLesson(), "0");
  // The word that was asked first stands twice because the wrong drop made her say it again.
  EXPECT_THAT(Heard(), ElementsAre("start", asked + "-normal", asked + "-normal", "good",
                                   other + "-normal", "good", "end"));
}

TEST_F(VehicleGamesTest, WhenListeningTheWordComesAgainForAChildWhoMissedIt) {
  Add("VocabularyTrainGameModule_Listening", 2);
  OpenCards();
  const std::string asked = Heard().back();
  const std::vector<TrainCar*> cars = AllShown<TrainCar>();
  EXPECT_NEAR(SecondsUntil([&] { return TimesHeard(asked) == 2; }), 10, 0.2);
  Drag(CardOf(asked == "cat-normal" ? "dog" : "cat"), *cars[0]);
  Play(21);
  const Texts heard = Heard();
  // After a wrong drop encouragement and word take turns for as long as the child does nothing.
  EXPECT_THAT(std::span(heard).last(5), ElementsAre(asked, "courage", asked, "courage", asked));
}

TEST_F(VehicleGamesTest, TheLastTrainCanBeToldToStay) {
  Add("TrainGameLessonModule_L1", 1);
  Reach<TrainGame>().HasEndingCardAnim = false;
  for (int train = 0; train < 2; ++train) Make(true);
  const SceneObject& car = *AllShown<TrainCar>()[0]->object;
  // Taken once both trains, of one car each, are loaded; the car must still be there when the end
  // is spoken.
  const float station = car.Position().x;
  AwaitClip("end");
  EXPECT_NEAR(car.Position().x, station, 0.2);
}

// --- The ships ---

TEST_F(VehicleGamesTest, TheBoatsWordsAreReadByTheChildAndSaidOnlyAfterTheRightTap) {
  Add("ShipGameLessonModule_L1", 3);
  AwaitQuestion();
  const std::string word = WordOn(AllShown<CargoMonster>()[0]);
  // Short enough to fall into the time in which the cards take no touch, so the right tap below
  // has no effect.
  Play(0.35);
  Tap(CardOf(word).object->name);  // the cards are bumping
  Play(10);
  Make(false);
  Make(false);
  Tap(CardOf(word).object->name);
  // Ten seconds of waiting have brought no repetition and the early tap no answer: the word is
  // heard for the first time after the tap that is right.
  EXPECT_THAT(Heard(), ElementsAre("start", "oops", "oops", word + "-normal"));
  EXPECT_THAT(Reported(E_DATA_TYPE::ShipIt, "TargetWord"), ElementsAre(word, word, word));

  FinishWith(ChildKind::Right);
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"),
              UnorderedElementsAreArray({"cat", "cat", "dog", "dog", "fish", "fish"}));
  EXPECT_EQ(TimesHeard("good"), 0);
}

TEST_F(VehicleGamesTest, TheTramcarComesThreeTimesAndHaltsItsCirclingWhileAMonsterReacts) {
  Add("VocabularyShipGameModule", 4);
  for (const auto [pictures, monsters] : {std::pair{2, 2}, {4, 3}}) {
    EXPECT_THAT(OpenCards(), SizeIs(pictures));
    ASSERT_THAT(AllShown<CargoMonster>(), SizeIs(monsters));
    const CargoMonster& first = *AllShown<CargoMonster>()[0];
    // A tap on the monster counts as answered when it adds a clip at once, without time being
    // played in between.
    const auto tapIsAnswered = [&] {
      const size_t heard = Heard().size();
      Tap(first.object->name);
      return Heard().size() > heard;
    };
    EXPECT_TRUE(tapIsAnswered());
    Make(true);
    EXPECT_FALSE(tapIsAnswered());
    // Starts at 1 because the first match of the round has been made above.
    for (int match = 1; match < monsters; ++match) Make(true);
  }

  Make(false);
  const SceneObject& monster = *AllShown<CargoMonster>()[0]->object;
  // The monster stands still for at least 0.8 seconds after the wrong tap and has moved on again
  // 1.8 seconds after it.
  const float halted = monster.Position().x;
  Play(0.8);
  EXPECT_EQ(monster.Position().x, halted);
  Play(1);
  EXPECT_GT(monster.Position().x, halted);

  FinishWith(ChildKind::Right);
  // Two and three matches from the loop, then the wrong tap and the three matches of the last
  // round.
  EXPECT_THAT(Outcomes(E_DATA_TYPE::ShipIt), ElementsAre(1, 1, 1, 1, 1, 0, 1, 1, 1));
  EXPECT_EQ(TimesHeard("up"), 2);
  EXPECT_EQ(Prefs().GetInt("ShipGame"), 2);
}

TEST_F(VehicleGamesTest, SheStopsEncouragingWithTheRoundsLastMatch) {
  Add("VocabularyShipGameModule", 4);
  OpenCards();
  EXPECT_NEAR(AwaitClip("courage"), 6, 0.15);
  Make(true);
  // The second match ends the first round, which has two monsters. The way to the next round must
  // pass without another word of encouragement.
  Make(true);
  EXPECT_THAT(OpenCards(), SizeIs(4));
  EXPECT_EQ(TimesHeard("courage"), 1);
}

TEST_F(VehicleGamesTest, APictureOverItsMonsterLandsWhenTheAppLosesItsFocusButNotInAPause) {
  Add("VocabularyShipGameModule", 4);
  OpenCards();
  const CargoMonster& monster = *AllShown<CargoMonster>()[0];
  const CargoCard& card = CardOf(WordOn(&monster));
  const auto holdOver = [&] {
    // The button stays down, so the picture hangs over the monster until something else ends the
    // drag.
    Service<Input>().Press(ScreenCenter(*card.object));
    Service<Input>().Move(ScreenCenter(*monster.object));
    Frames(2);
  };
  holdOver();
  // The same key opens and closes the pause. The release falls in between and must not count as a
  // drop.
  Service<Input>().PressKey(Key::Escape);
  Play(1);
  Service<Input>().Release(ScreenCenter(*monster.object));
  Service<Input>().PressKey(Key::Escape);
  Play(1);
  EXPECT_FALSE(card.object->IsWithin(monster.Tray));
  EXPECT_THAT(Outcomes(E_DATA_TYPE::ShipIt), IsEmpty());
  AwaitClip("courage");

  holdOver();
  // No release follows here: losing the focus itself ends the drag, and the picture lands where it
  // is held.
  stage->focusChanged(false);
  Frames(2);
  EXPECT_TRUE(card.object->IsWithin(monster.Tray));
  EXPECT_THAT(Outcomes(E_DATA_TYPE::ShipIt), ElementsAre(true));
}

TEST_F(VehicleGamesTest, ShipItGoesOnThroughItsWordsAndTheThirdWrongTapCostsTheStar) {
  // "9" names no word and is dropped. The first round takes cat, dog and fish although the range
  // begins with "4", and the five words that remain are filled up with cat to make two rounds of
  // three.
  Add("ShipitGameModule", 6, Texts{"4", "0", "9", "1", "2", "3"});
  Texts asked;
  for (const int mistakes : {2, 3, 0, 1, 2, 0}) {
    asked.push_back(AwaitQuestion());
    for (int tap = 0; tap < mistakes; ++tap) Make(false);
    // The third mistake ends the question by itself and the word is said once more, so there is no
    // right tap left to make.
    if (mistakes < 3) Make(true);
    EXPECT_EQ(Heard().back(), mistakes < 3 ? "good" : asked.back());
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(std::span(asked).first(3),
              UnorderedElementsAreArray({"cat-normal", "dog-normal", "fish-normal"}));
  EXPECT_THAT(std::span(asked).last(3),
              UnorderedElementsAreArray({"bird-normal", "pig-normal", "cat-normal"}));
  EXPECT_THAT(Stars(), ElementsAre(2, 3));
  // Six questions were asked, but the one that ended with three mistakes makes no report.
  EXPECT_THAT(Reports(E_DATA_TYPE::WordInfo), SizeIs(5));
  // There were 2 + 3 + 1 + 2 = 8 wrong taps; the third one on the same word is answered with the
  // word itself, which leaves 7.
  EXPECT_EQ(TimesHeard("oops"), 7);
}

TEST_F(VehicleGamesTest, ShipItsPicturesStayWithTheirMonstersAndOneThatShakesTakesNoTap) {
  Add("ShipitGameModule", 3);
  const std::string asked = AwaitQuestion();
  const std::string word = asked.substr(0, asked.find('-'));
  const CargoCard& wrong = CardOf(word == "cat" ? "dog" : "cat");
  // The second tap meets the picture while it still shakes, so it counts neither as a clip nor as
  // a mistake.
  for (int tap = 0; tap < 2; ++tap) {
    Service<Hand>().Tap(*wrong.object);
    AwaitHand();
  }
  Frames(2);
  EXPECT_EQ(TimesHeard("oops"), 1);

  // With the one above these make three mistakes, which ends the question and sends the picture to
  // its monster.
  Make(false);
  Make(false);
  EXPECT_NE(AwaitQuestion(), asked);
  EXPECT_TRUE(CardOf(word).object->FindAbove<CargoMonster>());
  EXPECT_THAT(OpenCards(), SizeIs(2));
}

TEST_F(VehicleGamesTest, TheBackdropIsLeftOutOnlyWhileTheSeaHidesAllOfIt) {
  Add("VocabularyShipGameModule", 4);
  Add("TrainGameLessonModule_L0", 4);
  Seat(ChildKind::Right);
  const Ref<LessonModule> game = &Reach();
  const CanvasGroup& backdrop = *game->object->Root()->Find("Places")->Get<CanvasGroup>();
  const CanvasGroup& sea = *game->object->Find("Board")->Get<CanvasGroup>();
  SecondsUntil([&] { return backdrop.alpha == 0; });
  EXPECT_EQ(sea.alpha, 1);

  const float place = game->object->LocalPosition().x;
  SecondsUntil([&] { return backdrop.alpha == 1; });
  // The game must still exist when the backdrop returns, or the distance below could not be
  // measured: the backdrop has to be back before the sea has left the screen.
  ASSERT_TRUE(game);
  EXPECT_GT(std::abs(game->object->LocalPosition().x - place), 0.1);  // it slides away

  SecondsUntil([&] { return backdrop.alpha == 0; });
  // Switching the running game off must bring the backdrop back at once, with no frame played in
  // between.
  Running()->object->SetActive(false);
  EXPECT_EQ(backdrop.alpha, 1);
}

TEST_F(VehicleGamesTest, ShipItWithOneWordIsOneRowThatTakesNoTapWhileSheSpeaks) {
  Add("ShipitGameModule", 1);
  Reach();
  AwaitClip("cat-normal");
  // The clip has only begun, so this right tap must be lost.
  Tap("Item0");
  EXPECT_THAT(Reports(E_DATA_TYPE::WordInfo), IsEmpty());
  FinishWith(ChildKind::Right);
  EXPECT_THAT(Stars(), ElementsAre(1));
}

}  // namespace
}  // namespace nimbra

#include <gmock/gmock.h>

#include "engine/draw/RawImage.h"
#include "engine/ui/Hand.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/choice/PointRightPicModule.h"
#include "nimbra/lesson/parts/OptionCard.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class PointRightPicTest : public LessonTest {
 protected:
  PointRightPicTest() { SetWords({"cat", "dog", "fish", "pig", "hen"}); }

  void Add(const std::string& name = "PointRightPicModule", const Texts& range = {}) {
    WelcomeAfterAbsence();
    AddGame(name, {{"available_pages_range", range},
                   {"session_rule", Lines({"rule"})},
                   {"short_encourage", Lines({"courage"})},
                   {"feedback_command", Lines({"again"})}});
  }

  // Plays until the next cards are dealt, forgets what was heard before, and gives their word.
  std::string NextRound() {
    const size_t before = ReportedWords().size();
    Reach();
    EXPECT_TRUE(PlayUntil([&] { return ReportedWords().size() > before; }));
    heardBefore_ = Heard().size() - 1;
    return ReportedWords().back();
  }
  Texts HeardInRound() const {
    const Texts all = Heard();
    return {all.begin() + heardBefore_, all.end()};
  }

  static std::vector<OptionCard*> Cards() { return AllShown<OptionCard>(); }
  static std::string PictureOn(const OptionCard* card) {
    return std::filesystem::path(card->Picture->Picture->texture->name).stem();
  }
  Texts Pictures() const {
    Texts names;
    for (const OptionCard* card : Cards()) names.push_back(PictureOn(card));
    return names;
  }
  // Going by the pictures, as a child does.
  OptionCard& Card(bool right) const {
    for (OptionCard* card : Cards()) {
      const bool shows = PictureOn(card).find(ReportedWords().back() + "-") != std::string::npos;
      if (shows == right && card->CanBeTapped()) return *card;
    }
    throw std::runtime_error("There is no such card");
  }
  void TapCard(bool right) { Tap(Card(right).object->name); }

 private:
  size_t heardBefore_ = 0;
};

TEST_F(PointRightPicTest, EachWrongTapCostsAStarAndTheThirdShowsTheAnswer) {
  Add();
  const SceneObject& lift = *Reach().object->Find("Lift");
  const float wholeRope = lift.Size().y;
  for (int mistakes = 0; mistakes <= 3; ++mistakes) {
    SCOPED_TRACE(mistakes);
    const std::string word = NextRound();
    Texts expected{word + "-slow"};
    Play(1.2);
    for (int i = 1; i <= mistakes; ++i) {
      TapCard(false);
      if (i == 3) break;
      Play(3.5);
      expected.insert(expected.end(), {"oops", "again", word + "-normal"});
    }
    if (mistakes < 3) {
      TapCard(true);
      AwaitClip("good");
      expected.push_back("good");
    }
    expected.push_back(word + "-normal");
    ASSERT_TRUE(PlayUntil([&] { return HeardInRound().size() >= expected.size(); }));
    EXPECT_EQ(HeardInRound(), expected);
    EXPECT_THAT(Pictures(), ElementsAre(EndsWith(word + "-choose")));
  }
  EXPECT_EQ(Stars(), (std::vector{3, 2, 1}));
  EXPECT_NEAR(lift.Size().y, wholeRope - 290 * 3 / 5.0f, 1) << "three of five were found";

  std::vector<bool> picks;
  for (const Json& pick : Reports(E_DATA_TYPE::PickResult))
    picks.push_back(pick.at("Word") == pick.at("TargetWord"));
  EXPECT_THAT(picks, ElementsAre(1, 0, 1, 0, 0, 1, 0, 0, 0));
}

TEST_F(PointRightPicTest, TwoCardsAreLargerAndAWrongOneStepsBackFromThat) {
  SetWords({"cat", "dog"});
  Add();
  NextRound();
  Play(1.2f);
  const float room = Reach().object->Size().x;
  const float size = Cards()[0]->object->Size().x;
  const auto shown = [&](const OptionCard& card) {
    return size * card.object->WorldScale().x / Reach().object->WorldScale().x / room;
  };
  EXPECT_NEAR(shown(*Cards()[0]), 0.35, 0.02);
  OptionCard& wrong = Card(false);
  TapCard(false);
  Play(0.5f);
  EXPECT_NEAR(shown(wrong), 0.8 * 0.35, 0.02);
}

TEST_F(PointRightPicTest, TapsCountOnlyWhenItIsTheChildsTurn) {
  Add();
  NextRound();
  Play(0.5);
  TapCard(true);  // she is still saying the word
  Play(0.7);
  const std::string wrong = Card(false).object->name;
  Tap(wrong);
  TapCard(true);  // she is reacting
  AwaitClip("again");
  Tap(wrong);  // it is dark
  EXPECT_EQ(Reports(E_DATA_TYPE::PickResult).size(), 1u);

  TapCard(true);
  TapCard(true);  // it is flying
  NextRound();
  EXPECT_EQ(Reports(E_DATA_TYPE::PickResult).size(), 2u);
  EXPECT_EQ(Stars(), std::vector{2});
  Play(0.5);
  for (const OptionCard* card : Cards()) {
    EXPECT_TRUE(card->CanBeTapped());
    EXPECT_EQ(card->object->LocalScale(), Vec3(1));
    EXPECT_EQ(card->Picture->Picture->color, kWhite);
  }
}

TEST_F(PointRightPicTest, AnIdleChildIsEncouragedAndThenShownTheAnswer) {
  Add();
  const std::string word = NextRound();
  const double start = Now().time;
  AwaitClip("courage");
  EXPECT_NEAR(Now().time - start, 8, 0.2);
  AwaitClip(word + "-normal");
  ASSERT_TRUE(PlayUntil([&] { return Cards().size() == 1; }));
  EXPECT_NEAR(Now().time - start, 16, 0.2);
  EXPECT_EQ(std::ranges::count(HeardInRound(), "courage"), 1);
  EXPECT_THAT(Pictures(), ElementsAre(EndsWith(word + "-choose")));
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), IsEmpty());
  EXPECT_THAT(Reports(E_DATA_TYPE::PickResult), IsEmpty());
}

TEST_F(PointRightPicTest, WhoeverHasTriedMayThinkAsLongAsItLikesForTheStarsThatAreLeft) {
  Add();
  const std::string word = NextRound();
  Play(5);
  TapCard(false);
  AwaitClip("again");
  AwaitClip("courage");
  AwaitClip(word + "-normal");
  for (int time = 0; time < 30; ++time) {
    const size_t before = Heard().size();
    EXPECT_NEAR(SecondsUntil([&] { return Heard().size() > before; }), 1 + 8, 0.2);
    EXPECT_EQ(Heard().back(), word + "-normal");
  }
  EXPECT_EQ(std::ranges::count(HeardInRound(), "courage"), 1);
  TapCard(true);
  ASSERT_TRUE(PlayUntil([&] { return !Stars().empty(); }));
  EXPECT_THAT(Stars(), ElementsAre(2));
}

TEST_F(PointRightPicTest, AsksEachWordOfItsRangeOnceAmongTheOthers) {
  Config()["words"]["1"]["choose_pic"] = "N";
  Add("PointRightPicModule", {"3", "1", "0", "3", "2", "9"});
  EXPECT_EQ(Reach().TotalStar, 9);
  for (int round = 0; round < 3; ++round) {
    NextRound();
    EXPECT_THAT(Pictures(), UnorderedElementsAre(EndsWith("cat-choose"), EndsWith("fish-choose"),
                                                 EndsWith("pig-choose")));
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(ReportedWords(), UnorderedElementsAre("cat", "fish", "pig"));
}

TEST_F(PointRightPicTest, APictureOfTheSameWordIsNoWrongOne) {
  SetWords({"cat", "cat"});
  Add();
  NextRound();
  EXPECT_EQ(Cards().size(), 1u);
}

// "a" doesn't lie beside "A".
TEST_F(PointRightPicTest, TheLastAnswerDoesNotStayWhereFewerCardsFollow) {
  SetWords({"A", "a", "cat", "dog"});
  constexpr int kPlays = 12;
  for (int play = 0; play < kPlays; ++play) Add();
  for (int round = 0; round < 4 * kPlays; ++round) {
    const size_t cards = ToLower(NextRound()) == "a" ? 3 : 4;
    Play(1.2);
    EXPECT_EQ(Cards().size(), cards);
    TapCard(true);
  }
}

TEST_F(PointRightPicTest, OneWordIsOneCardAndNoWordIsNoRound) {
  Config()["words"]["1"]["choose_pic"] = "n";
  Add("PointRightPicModule", {"0"});
  Add("PointRightPicModule", {"1"});
  Seat(ChildKind::Wrong);
  NextRound();
  EXPECT_THAT(Pictures(), ElementsAre(EndsWith("cat-choose")));
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(),
              ElementsAre("start", "cat-slow", "good", "cat-normal", "end", "start", "end"));
}

TEST_F(PointRightPicTest, TheYoungestGetEveryWordTwiceTheSecondTimeAmongPhotos) {
  SetWords({"cat", "dog", "fish", "pig"});
  Config()["words"]["3"]["choose_pic"] = "n";
  Config()["words"]["2"].erase("pic-cartoon-live");
  for (const char* word : {"1", "2"})
    Config()["words"][word]["pic-cartoon-select"] = Picture("dog");
  Add("PointRightPicModule_Lv0", {"0", "1"});
  Seat(ChildKind::Right);
  EXPECT_EQ(Reach().TotalStar, 9);

  Texts words;
  for (int i = 0; i < 3; ++i) {
    words.push_back(NextRound());
    EXPECT_THAT(Pictures(), testing::AllOf(testing::SizeIs(2), Each(EndsWith("-choose"))));
    EXPECT_EQ(NextRound(), words.back());
    EXPECT_THAT(Pictures(),
                testing::AllOf(testing::SizeIs(2),
                               Each(testing::AnyOf(EndsWith("-live"), EndsWith("fish-choose")))));
  }
  EXPECT_THAT(words, UnorderedElementsAre("cat", "dog", "fish"));
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), std::vector(6, 3));
}

TEST_F(PointRightPicTest, AChildWhoWasAwayHearsTheRuleAndTheWordAgainAndKeepsTheRoundsStars) {
  Add();
  const std::string word = NextRound();
  Play(1.2);
  TapCard(false);
  AwaitClip("again");
  GoAway();
  Play(30);
  ComeBack();
  AwaitClip(word + "-slow");
  Play(7);
  EXPECT_THAT(HeardInRound(),
              ElementsAre(word + "-slow", "oops", "again", "welcome", "rule", word + "-slow"));

  // Away during her praise: it goes on from there.
  TapCard(true);
  AwaitClip("good");
  GoAway();
  Play(30);
  EXPECT_EQ(Heard().back(), "good");
  ComeBack();
  AwaitClip("welcome");
  AwaitClip(word + "-normal");
  EXPECT_NE(NextRound(), word);
  EXPECT_EQ(Stars(), std::vector{2});
}

// The game starts no recording, but whoever does may hand it the result.
struct Listener : LessonModule {
  using LessonModule::OnRequestReturn;
};

TEST_F(PointRightPicTest, SpokenAnswersCountLikeTapsButAreNotReported) {
  Add();
  NextRound();
  const auto hear = [&]<class Answer>(Answer answer) {
    void (LessonModule::*hook)(Answer) = &Listener::OnRequestReturn;
    (Running()->*hook)(answer);
    Play(2.5);
  };
  const auto darkCards = [&] {
    return std::ranges::count(Cards(), false, &OptionCard::CanBeTapped);
  };
  hear(Const::S().RIGHT_SCORE);
  EXPECT_EQ(darkCards(), 0);
  OptionCard& wrong = Card(false);
  const std::string letter(1, 'a' + wrong.object->SiblingIndex());
  hear.operator()<const std::string&>(letter);
  EXPECT_FALSE(wrong.CanBeTapped());
  hear(Const::S().RIGHT_SCORE + 1);
  EXPECT_EQ(Stars(), std::vector{1});
  EXPECT_THAT(Reports(E_DATA_TYPE::PickResult), IsEmpty());
}

TEST_F(PointRightPicTest, NeedsNoSentences) {
  AddModule("PointRightPicModule");
  Seat(ChildKind::Wrong);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(ReportedWords().size(), 5u);
}

}  // namespace
}  // namespace nimbra

// Lessons whose words nobody can tell apart by what is asked.
#include <set>

#include "nimbra/games/kit/memory/MemoryCard.h"
#include "nimbra/games/vehicles/CargoCard.h"
#include "nimbra/props/railway/TrainCar.h"
#include "tests/nimbra/games/CardGameTest.h"

namespace nimbra {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::SizeIs;

// Builds lessons from words that share their text, sound or picture. The tests below let a child
// play them through and check that nobody is blamed for a choice that could not be told from the
// right one. Most run once for each game named in the list after them.
class AlikeWordsTest : public CardGameTest {
 protected:
  void AddGame(const std::string& name) {
    // The base call comes first because the lines below go to the last lesson in the list, which
    // must be the new one.
    CardGameTest::AddGame(name);
    for (const char* key : {"command_sentence", "feedback_command", "short_encourage",
                            "feedback_encourage", "feedback_level_up", "end_praise"})
      Config()["lessons"].back()[key] = Lines({key});
  }
  // Two words given the same name look the same in these three kinds of picture. Their text stays
  // different.
  void GivePicture(int word, const std::string& name) {
    for (const std::string kind : {"color", "choose", "live"})
      WordData(word)["pic-cartoon-" + kind] = Picture(name + "-" + kind);
  }
};

class NothingIsWrongTest : public AlikeWordsTest,
                           public testing::WithParamInterface<const char*> {};

// The words differ only in case and a mark at the end. Even a child who tries to be wrong must
// hear no "oops" and get full stars, and the reports must name the word that was asked for.
TEST_P(NothingIsWrongTest, WhereAllWordsReadAlike) {
  SetWords({"Cat", "cat", "CAT", "cat!"});
  AddGame(GetParam());
  FinishWith(ChildKind::Wrong);
  EXPECT_EQ(TimesHeard("oops"), 0);
  EXPECT_THAT(Stars(), Each(3));
  // A game need not write both kinds of report. A kind without any passes unchecked.
  for (const E_DATA_TYPE choice : {E_DATA_TYPE::PickResult, E_DATA_TYPE::BubbleTouch})
    for (const Json& report : Reports(choice)) EXPECT_EQ(report["Word"], report["TargetWord"]);
}

// The module's name becomes the name of the test, so a failure tells which game it was.
INSTANTIATE_TEST_SUITE_P(Games, NothingIsWrongTest,
                         testing::Values("PointRightPicModule", "PointRightPicModule_Lv0",
                                         "PointRightPicModule_6Select", "BubbleTouchGameModule",
                                         "FireFightingGameModule", "WhoIsTrueGameModule",
                                         "ZibboRun_Reading", "ZibboRun_Listening",
                                         "ZibboRunGameModule_L1"),
                         [](const auto& info) { return std::string(info.param); });

class WhoIsRightTest : public AlikeWordsTest, public testing::WithParamInterface<const char*> {};

TEST_P(WhoIsRightTest, IsToldSo) {
  // Three kinds of twins in one lesson: "A" and "a" differ in case, "a" comes twice, and "mum" and
  // "mother" share a picture. A child who answers rightly may take either twin and must not be
  // told it was wrong.
  SetWords({"A", "a", "mum", "mother", "a"});
  GivePicture(3, "mum");
  AddGame(GetParam());
  FinishWith(ChildKind::Right);
  EXPECT_EQ(TimesHeard("oops"), 0);
  EXPECT_THAT(Stars(), Each(3));
  // Both names in a report must agree even where a twin was at hand.
  for (const E_DATA_TYPE choice : {E_DATA_TYPE::LoadIt, E_DATA_TYPE::ShipIt, E_DATA_TYPE::Alphabet})
    for (const Json& report : Reports(choice)) EXPECT_EQ(report["Word"], report["TargetWord"]);
}

INSTANTIATE_TEST_SUITE_P(
    Games, WhoIsRightTest,
    testing::Values("TrainGameLessonModule_L0", "TrainGameLessonModule_L1",
                    "VocabularyTrainGameModule", "VocabularyTrainGameModule_Listening",
                    "ShipGameLessonModule_L1", "VocabularyShipGameModule", "ShipitGameModule",
                    "CatchingThiefGameModule", "FlipCardGameModule", "FlipCardGameModule_L1",
                    "WhoIsTrueGameModule", "WhoIsFalseModule", "VocabJudgementModule",
                    "ZibboRun_Reading", "ZibboGetBigerGameModule", "SelectSpellingModule"),
    [](const auto& info) { return std::string(info.param); });

class HeardOnlyTest : public AlikeWordsTest, public testing::WithParamInterface<const char*> {};

// "sun" and "son" are spelled differently but get the same sounds, so comparing the text would not
// find them alike. Only "cat" may lie beside either as a wrong choice.
TEST_P(HeardOnlyTest, BesideAWordLiesNoneThatSoundsLikeIt) {
  SetWords({"sun", "son", "cat"});
  for (const int word : {0, 1})
    WordData(word)["phonemes"] = Json::parse(R"([[["s", ["S"]], ["?n", ["AH", "N"]]]])");
  AddGame(GetParam());
  FinishWith(ChildKind::Wrong);
  // Holds pairs of the word chosen and the word asked for, the right choices included.
  std::set<Texts> mistaken;
  for (const E_DATA_TYPE choice :
       {E_DATA_TYPE::PickResult, E_DATA_TYPE::BubbleTouch, E_DATA_TYPE::LoadIt})
    for (const Json& report : Reports(choice))
      mistaken.insert({TextOf(report["Word"]), TextOf(report["TargetWord"])});
  // Three words give at most three right pairs, such as sun for sun. A fourth proves that the
  // child did go wrong, without which the next check would say nothing.
  EXPECT_GT(mistaken.size(), 3u) << "beside the right ones";
  EXPECT_FALSE(mistaken.contains({"son", "sun"}) || mistaken.contains({"sun", "son"}));
}

INSTANTIATE_TEST_SUITE_P(Games, HeardOnlyTest,
                         testing::Values("PointRightPicModule", "PointRightPicModule_Lv0",
                                         "BubbleTouchGameModule", "TrainGameLessonModule_L1"),
                         [](const auto& info) { return std::string(info.param); });

class AskedByPictureTest : public AlikeWordsTest,
                           public testing::WithParamInterface<const char*> {};

// Carrot and orange get one picture for choosing and lose their live ones, so that no picture of
// that kind tells them apart. The cow is the only fair wrong choice for either.
TEST_P(AskedByPictureTest, BesideAWordLiesNoneOfTheSameFigure) {
  const Texts words{"carrot", "orange", "cow"};
  SetWords(words);
  for (const int word : {0, 1}) {
    WordData(word)["pic-cartoon-select"] = Picture("carrot");
    WordData(word).erase("pic-cartoon-live");
  }
  AddGame(GetParam());
  // The game is played twice to gather more wrong choices.
  AddGame(GetParam());
  FinishWith(ChildKind::Wrong);
  std::set<Texts> mistaken;
  for (const E_DATA_TYPE choice : {E_DATA_TYPE::PickResult, E_DATA_TYPE::LoadIt})
    for (const Json& report : Reports(choice))
      mistaken.insert({TextOf(report["Word"]), TextOf(report["TargetWord"])});
  // These reports give places in the word list instead of texts, so they are turned into words
  // before they join the others.
  for (const Json& run : Reports(E_DATA_TYPE::ZibboRun))
    mistaken.insert({words.at(run["SelectIndex"]), words.at(run["TargetIndex"])});
  // The cow must have been taken for one of the two at least once. Otherwise the absence of the
  // other pair would prove nothing.
  EXPECT_TRUE(mistaken.contains({"cow", "orange"}) || mistaken.contains({"cow", "carrot"}));
  EXPECT_FALSE(mistaken.contains({"carrot", "orange"}) || mistaken.contains({"orange", "carrot"}));
}

INSTANTIATE_TEST_SUITE_P(Games, AskedByPictureTest,
                         testing::Values("PointRightPicModule", "PointRightPicModule_Lv0",
                                         "TrainGameLessonModule_L0", "TrainGameLessonModule_L1",
                                         "ZibboRun_Reading"),
                         [](const auto& info) { return std::string(info.param); });

// Four words with two of one figure leave three cards: cow, duck and either carrot or orange.
// Eight plays are looked at, each as the only lesson in the list.
TEST_F(AlikeWordsTest, AHungryMonsterSeesNoSecondPictureOfItsFigure) {
  SetWords({"carrot", "orange", "cow", "duck"});
  for (const int word : {0, 1}) WordData(word)["pic-cartoon-select"] = Picture("carrot");
  for (int play = 0; play < 8; ++play) {
    AddGame("ShipitGameModule");
    Offer(true);
    const std::vector<CargoCard*> cards = AllShown<CargoCard>();
    ASSERT_THAT(cards, SizeIs(3));
    // Words 0 and 1 are the two that look alike, and exactly one of them may be offered.
    EXPECT_EQ(std::ranges::count_if(cards, [](auto* card) { return card->Word() <= 1; }), 1);
    FinishWith(ChildKind::Right);
    Config()["lessons"] = Json::array();
  }
}

class MuteWordsTest : public AlikeWordsTest, public testing::WithParamInterface<const char*> {};

// Only "dog" keeps its normal clip. A game that asks by ear must keep to it and still come to its
// end.
TEST_P(MuteWordsTest, AreNotAskedByEar) {
  SetWords({"cat", "dog", "fish", "bird"});
  for (const int word : {0, 2, 3}) WordData(word).erase("normal_audio");
  AddGame(GetParam());
  FinishWith(ChildKind::Right);
  EXPECT_GT(TimesHeard("dog-normal"), 0);
  // Counts cannot be negative, so a sum of 0 means that none of the three was heard.
  EXPECT_EQ(TimesHeard("cat-normal") + TimesHeard("fish-normal") + TimesHeard("bird-normal"), 0);
}

INSTANTIATE_TEST_SUITE_P(Games, MuteWordsTest,
                         testing::Values("TrainGameLessonModule_L1",
                                         "VocabularyTrainGameModule_Listening",
                                         "ZibboRun_Listening", "ZibboRunGameModule_L1"),
                         [](const auto& info) { return std::string(info.param); });

// The lesson is limited to words 0 and 1, which read alike, so neither can serve as a wrong choice
// for the other. The game has to take "ball" from outside the range, and the report of the wrong
// pick shows that it did.
TEST_F(AlikeWordsTest, ARangeOfEqualWordsBorrowsAnotherOfTheLesson) {
  SetWords({"A", "a", "ball"});
  // The base version is named because the fixture's own AddGame takes no range and hides it.
  CardGameTest::AddGame("BubbleTouchGameModule", {"0", "1"});
  for (int turn = 0; turn < 2; ++turn) {
    Pick(false);
    EXPECT_EQ(Reported(E_DATA_TYPE::BubbleTouch, "Word").back(), "ball");
    for (int pop = 0; pop < 3; ++pop) Pick(true);
  }
  EXPECT_EQ(PlayLesson(), "0");
}

// In the first game pictures are the answer. Asked for "dog", all three words can be offered, but
// asked for "mum" or "mother" the twin is left out and two moves remain. In the second game a
// wrong pick is still answered with "oops".
TEST_F(AlikeWordsTest, WordsWithOnePictureAreTwinsOnlyWherePicturesAreTheAnswer) {
  SetWords({"mum", "mother", "dog"});
  GivePicture(1, "mum");
  AddGame("PointRightPicModule");
  AddGame("FireFightingGameModule");
  for (int round = 0; round < 3; ++round) {
    Offer(true);
    Answers answers;
    // The cast is to a reference, so a module that asks nothing throws here instead of giving an
    // empty list.
    dynamic_cast<AsksChild&>(Reach()).ListAnswers(answers);
    EXPECT_THAT(answers.moves,
                SizeIs(Reported(E_DATA_TYPE::WordInfo, "Word").back() == "dog" ? 3 : 2));
    Pick(true);
  }
  // The second game must have started before the wrong pick, or the pick would go to the first.
  SecondsUntil([this] { return StartedModules().size() == 2; });
  Pick(false);
  EXPECT_EQ(Heard().back(), "oops");
}

// Of the four, each is like the next, but the first is not like the last.
TEST_F(AlikeWordsTest, AChainOfTwinsLeavesNoCardOverAndEachCarKeepsItsWord) {
  const Texts words{"peach", "Peach", "nectarine", "Nectarine"};
  SetWords(words);
  // Words 0 and 1 read alike, 2 and 3 as well, and this picture joins 1 and 2 into one chain.
  GivePicture(2, "Peach");
  AddGame("VocabularyTrainGameModule");
  Offer(true);
  const std::vector<CargoCard*> cards = AllShown<CargoCard>();
  const std::vector<TrainCar*> cars = AllShown<TrainCar>();
  for (int word = 0; word < 4; ++word) {
    const TrainCar* car = *std::ranges::find(cars, word, &TrainCar::TheIndex);
    // Each car gets the card of the next word, and car 3 gets card 0. That last pair, "peach" on
    // "Nectarine", is alike only through the words between. Were it refused, one card would be
    // left without a car and the lesson could not end.
    Drag(*(*std::ranges::find(cards, (word + 1) % 4, &CargoCard::Word))->object, *car->Slot);
    // The clip is that of the car's word, not of the card laid on it.
    EXPECT_EQ(Heard().back(), words[word] + "-normal");
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Reports(E_DATA_TYPE::LoadIt), SizeIs(4));
}

// Here looks decide. "A" and "a" read alike but are different to the eye, so they are no pair.
// "ant" and "emmet" share a picture, so a card of one goes with a card of the other.
TEST_F(AlikeWordsTest, CardsThatLookAlikeAreAPairButAIsNotSmallA) {
  SetWords({"A", "a", "ant", "emmet"});
  GivePicture(3, "ant");
  AddGame("FlipCardGame_LV");
  Offer(true);
  const auto turnUp = [this](int word) {
    for (MemoryCard* card : AllShown<MemoryCard>()) {
      // Passes over cards that cannot be clicked now, such as one already turned up, so asking
      // twice for a word finds its other card.
      if (card->Index != word || !card->CanClick) continue;
      Touch(*card->object);
      return Play(1.5);
    }
    ADD_FAILURE() << "no card of " << word;
  };
  // Touched in twos: 0 with 1 fails, 2 with 3 fits, and the cards left of 3 and 2 fit again. The
  // reports below follow that order.
  for (const int word : {0, 1, 2, 3, 3, 2}) {
    // Waits until every card is either open or ready to be touched, so that the next touch is not
    // lost while cards are still moving.
    SecondsUntil([] {
      return std::ranges::all_of(AllShown<MemoryCard>(),
                                 [](auto* card) { return card->CanClick || card->HasShow; });
    });
    turnUp(word);
  }
  EXPECT_THAT(Reported<bool>(E_DATA_TYPE::FlipItSecond, "IsCorrect"),
              ElementsAre(false, true, true));
  FinishWith(ChildKind::Right);
}

}  // namespace
}  // namespace nimbra

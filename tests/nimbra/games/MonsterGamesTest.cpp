/*
 * Checks two games in which one of three monsters holds up the right answer: the word that was
 * said, or the one that is misspelt. Lesson tests find the right or wrong monster with Offer,
 * touch it, and compare labels and heard clips. The rest call Misspell and OtherFirstLetters
 * directly; their results are random, so those tests draw many times and check what may and may
 * not turn up.
 */
#include <regex>

#include "engine/ui/Text.h"
#include "nimbra/games/monsters/WhoIsTrue_Click.h"
#include "nimbra/lesson/parts/FirstLetters.h"
#include "nimbra/lesson/parts/Misspell.h"
#include "nimbra/props/PointingHand.h"
#include "tests/nimbra/games/CardGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class MonsterGamesTest : public CardGameTest {
 protected:
  static std::string LabelOf(SceneObject& monster) {
    return monster.Get<WhoIsTrue_Click>()->TheWord->GetText();
  }
  static Texts Labels() {
    Texts labels;
    for (WhoIsTrue_Click* monster : AllShown<WhoIsTrue_Click>())
      labels.push_back(LabelOf(*monster->object));
    return labels;
  }
};

TEST_F(MonsterGamesTest, TheRangeIsAskedAmongAllWordsAndTheRightTapNeedNotWaitForHer) {
  // The three words have indexes 0 to 2, so 7 matches none and "dog" is the only one asked. The
  // other two still serve as wrong choices.
  AddGame("WhoIsTrueGameModule", {"1", "7"});
  SceneObject& wrong = Offer(false);
  EXPECT_THAT(Labels(), UnorderedElementsAre("cat", "dog", "fish"));
  EXPECT_EQ(LabelOf(Offer(true)), "dog");
  Touch(wrong);
  // The second tap on the same wrong monster must stay without an answer, which is why "oops" is
  // heard once below.
  Touch(wrong);
  // Asserted, since the right tap proves nothing about interrupting her unless she is speaking at
  // this moment.
  ASSERT_TRUE(Running()->IsTeacherSpeaking());
  Pick(true);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "dog-normal", "oops", "good", "end"));
}

TEST_F(MonsterGamesTest, AnIdleChildHearsFourReadingsSeesTwoHandsAndIsAnsweredFor) {
  AddGame("WhoIsTrueGameModule", {"0"});
  Offer(true);
  // Running totals, not readings for each hand: three by the first hand and five by the second,
  // with none added before the game answers by itself.
  for (const size_t readings : {3, 5}) {
    SecondsUntil([] { return !AllShown<PointingHand>().empty(); });
    EXPECT_EQ(HeardLike("cat").size(), readings);
    EXPECT_TRUE(AllShown<PointingHand>()[0]->object->IsWithin(&Offer(true)));
    SecondsUntil([] { return AllShown<PointingHand>().empty(); });
  }
  EXPECT_NEAR(AwaitClip("good"), 4, 0.3);
  EXPECT_EQ(HeardLike("cat").size(), 5);
}

TEST_F(MonsterGamesTest, FourWordsAtMostAreMisspeltWhateverTheRange) {
  SetWordCount(6);
  AddGame("WhoIsFalseModule", {"0"});
  std::set<std::string> asked;
  for (int round = 0; round < 4; ++round) {
    SceneObject& right = Offer(true);
    const std::string word = Heard().back().substr(0, Heard().back().find('-'));
    EXPECT_NE(LabelOf(right), word);
    // Two monsters spell the word correctly and one does not, and here the misspelt one is the
    // right answer.
    EXPECT_THAT(Labels(), UnorderedElementsAre(word, word, LabelOf(right)));
    asked.insert(word);
    Touch(right);
  }
  PlayLesson();
  EXPECT_EQ(asked.size(), 4);
  EXPECT_EQ(HeardLike("good").size(), 4);
}

TEST_F(MonsterGamesTest, AFoundMistakeIsMarkedAndThenPutRight) {
  SetWords({"cat", "dog", "fish"});
  AddGame("WhoIsFalseModule");
  SceneObject& right = Offer(true);
  const std::string wrong = LabelOf(right);
  const std::string word = Heard().back().substr(0, Heard().back().find('-'));
  // Fetched before the tap, while the label is still hidden, and read again later as its text
  // changes.
  const Text& verdict = *right.Find("Right/Label")->Get<Text>();
  // Drops the color tags, so that "c<color=...>o</color>t" reads "cot".
  const auto shown = [&verdict] {
    return std::regex_replace(verdict.GetText(), std::regex("<[^>]*>"), "");
  };
  Touch(right);
  EXPECT_TRUE(verdict.object->IsShown());
  EXPECT_EQ(shown(), wrong);
  // The tags stand around the one letter that differs.
  const size_t at = std::ranges::mismatch(wrong, word).in1 - wrong.begin();
  // If "cat" became "cot", the first difference is at 1: the text starts with "c<color=" and ends
  // with "o</color>t".
  EXPECT_THAT(verdict.GetText(), testing::StartsWith(wrong.substr(0, at) + "<color="));
  // The inner brackets join the strings first. Without them the letter would be added to the
  // literal's address as a number.
  EXPECT_THAT(verdict.GetText(),
              testing::EndsWith(wrong[at] + ("</color>" + wrong.substr(at + 1))));
  Play(1);
  EXPECT_EQ(shown(), word);
}

TEST_F(MonsterGamesTest, AMisspellingChangesOneWholeCharacter) {
  for (int i = 0; i < 300; ++i) {
    // The second argument is the last letter that may be put in, so "z" never appears, nor does
    // the letter that was there.
    EXPECT_THAT(Misspell("a", 'y'), testing::MatchesRegex("[b-y]"));
    // "é" takes two bytes in UTF-8. It is either kept or replaced whole, since changing one byte
    // would leave broken text.
    EXPECT_THAT(Misspell("né", 'y'), testing::MatchesRegex("[a-mo-y]é|n[a-y]"));
    EXPECT_EQ(Misspell("ha ha", 'y')[2], ' ');
  }
}

TEST_F(MonsterGamesTest, NoMonsterHoldsUpARudeWord) {
  const auto misspellings = [](const std::string& word) {
    std::set<std::string> seen;
    // A four-letter word has fewer than a hundred such misspellings, so this many draws should
    // bring up every one that is allowed.
    for (int i = 0; i < 2000; ++i) seen.insert(Misspell(word, 'y'));
    return seen;
  };
  const std::set<std::string> seen = misspellings("Crab");
  // This also changes the last letter, which shows that the place itself is open and just the one
  // result is held back.
  EXPECT_THAT(seen, testing::Contains("Crag"));
  EXPECT_THAT(seen, testing::Not(testing::Contains("Crap")));

  // Nor does any of these letters lie beside the first one of its word.
  for (const auto& [word, letter] : {std::pair<std::string, char>{"duck", 'f'},
                                     {"digger", 'n'},
                                     {"bike", 'k'},
                                     {"moon", 'c'},
                                     {"think", 'c'},
                                     {"pitch", 'b'}}) {
    const std::string rude = letter + word.substr(1), harmless = "h" + word.substr(1);
    EXPECT_THAT(OtherFirstLetters(word), testing::Not(testing::Contains(letter))) << word;
    EXPECT_THAT(OtherFirstLetters(word), testing::Contains('h')) << word;
    // The number, the plural ending and the exclamation mark must not hide the word from the
    // check. For "duck" the harmless form is "2 hucks!".
    const std::set<std::string> plurals = misspellings("2 " + word + "s!");
    EXPECT_THAT(plurals, testing::Not(testing::Contains("2 " + rude + "s!")));
    EXPECT_THAT(plurals, testing::Contains("2 " + harmless + "s!"));
  }

  // A lesson's own word is misspelt whatever it is, and what has no letter stays.
  EXPECT_THAT(misspellings("cock"),
              testing::AllOf(testing::Contains("rock"), testing::Not(testing::Contains("cock"))));
  EXPECT_EQ(Misspell(" ", 'y'), " ");
  // With no word to compare there is nothing to exclude, so the whole alphabet remains.
  EXPECT_EQ(OtherFirstLetters("").size(), 26);
}

TEST_F(MonsterGamesTest, WithTwoWordsNothingIsSaid) {
  SetWordCount(2);
  AddGame("WhoIsTrueGameModule");
  AddGame("WhoIsFalseModule");
  EXPECT_EQ(PlayLesson(), "-4");
  // Two words cannot fill three monsters, and the game gives up before its opening sentence.
  EXPECT_THAT(Heard(), testing::IsEmpty());
}

TEST_F(MonsterGamesTest, WithNothingToAskBothSentencesAreSaidOnce) {
  // Three entries are enough to get past that limit, so both modules start, find nothing to ask
  // and close again.
  SetWords({"", "", ""});
  AddGame("WhoIsTrueGameModule", {"9"});
  AddGame("WhoIsFalseModule");
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_THAT(Heard(), ElementsAre("start", "end", "start", "end"));
}

}  // namespace
}  // namespace nimbra

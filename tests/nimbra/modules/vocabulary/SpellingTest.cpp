/*
 * Checks how a word's letter groups become a phoneme string, coloured text and timed spelling, and
 * how the weakest sound or word is picked for practice. The string tests put one word at index 0;
 * the spelling test runs the routine on a lesson module and compares label calls, clips and time.
 * The practice tests write scores into RecordManager before asking, and since choices are counted,
 * the table tests call Reset before each case.
 */
#include "engine/io/Format.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/ISpellAlphabet.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhonemeUtil.h"
#include "nimbra/modules/vocabulary/spelling/RepeatWordUtil.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

constexpr char kIceCream[] =
    R"([["ice", ["AY", "S"]], [" ", []], ["cream", ["K", "R", "IY", "M"]]])";

// The groups are wrapped in one more array, so a word holds a list of group lists. Empty text
// leaves the key out, which makes a word without sounds.
Json Word(const std::string& name, const std::string& groups) {
  Json word = {{"name", name}};
  if (!groups.empty()) word["phonemes"] = Json::array({*ParseJson(groups)});
  return word;
}

class WordSpellingTest : public SystemTest {
 protected:
  void SetWord(const std::string& name, const std::string& groups) {
    LessonAssetsUrlManager::S().Init({{"config", {{"words", {{"0", Word(name, groups)}}}}}});
  }
};

TEST_F(WordSpellingTest, ThePhonemeStringPartsWordsWithCommas) {
  // A space or a sign becomes a comma, and the sign's own sound X is dropped. The silent e adds no
  // sound but leaves the blank after the last K.
  const std::pair<const char*, const char*> cases[] = {
      {kIceCream, "AY S,K R IY M"},
      {R"([["c", ["K"]], ["a", ["EY"]], ["k", ["K"]], ["e", []]])", "K EY K "},
      {R"([["é", ["EY"]], ["!", ["X"]]])", "EY,"},
      {R"([["1", ["W"]]])", ""},
      {"", ""}};
  for (const auto& [groups, phonemes] : cases) {
    SetWord("word", groups);
    EXPECT_EQ(WordSpellingUtil::GetPhonemesString(0), phonemes);
  }
}

TEST_F(WordSpellingTest, TheChosenPhonemeAndItsLaterOccurrencesAreDark) {
  // Black turns into + and grey into -, so "+a-n" means a dark a and a grey n.
  const auto highlight = [](const RepeatPhoneme& repeat) {
    const std::string text = Replace(WordSpellingUtil::HighlightPhoneme(0, repeat), "</color>", "");
    return Replace(Replace(text, "<color=#000000ff>", "+"), "<color=#d8d8d8ff>", "-");
  };
  // The " ah" matches AH despite its blank and small letters. Occurrence 1 skips it, which leaves
  // only na dark.
  SetWord("banana",
          R"([["b", ["B"]], ["a", [" ah"]], ["n", ["N"]], ["a", ["AE"]], ["na", ["N", "AH"]]])");
  EXPECT_EQ(highlight({"AH", 0}), "-b+a-n-a+na");
  EXPECT_EQ(highlight({"AH", 1}), "-b-a-n-a+na");
  EXPECT_EQ(highlight({"ZH", 0}), "-b-a-n-a-na");
  SetWord("banana", "");
  EXPECT_EQ(highlight({"AH", 0}), "banana");
}

// --- Spelling with the teacher ---

class NotingLabel : public ISpellAlphabet {
 public:
  void SetWordColor(int index, int length) override { notes += Format("{0}+{1} ", index, length); }
  void ResetWordColor() override { notes += "plain "; }

  std::string notes;
};

using SpellPhonemesTest = LessonTest;

TEST_F(SpellPhonemesTest, EachGroupLightsUpAndEachWordOfAPhraseIsRead) {
  WordData(0).update(Word("ice cream", kIceCream));
  WordData(0)["alphabets"] = {{"ice", "ice"}, {"cream", "cream"}};
  WordData(1).update(Word("ék", R"([["é", ["AY"]], ["k", ["K"]]])"));
  Lines({"ay", "k", "ice", "cream"});
  Config()["phonemes"] = {{"AY", "ay"}, {"K", "k"}};
  Define<Puppet>();
  AddModule("Puppet");
  LessonModule& module = Reach();
  Play(3);

  // The phrase takes four clips of 1.2 s and four waits of 0.4 s, 6.4 s together. In the second
  // word k lights at 1, so positions count characters, not UTF-8 bytes. The third word has no
  // groups and finishes without touching the colours.
  const struct {
    const char *lit, *played;
    double seconds;
  } words[] = {{"0+3 0+3 3+1 4+5 4+5 plain done", "ay ice k cream", 4 * 1.2 + 4 * 0.4},
               {"0+1 1+1 plain done", "ay k", 2 * 1.2},
               {"done", "", 0}};
  for (int word = 0; const auto& expected : words) {
    log.clear();
    auto* label = SceneObject::Make("Label")->Add<NotingLabel>();
    const double start = Now().time;
    const RoutineHandle spelling = module.StartRoutine(WordSpellingUtil::SpellPhonemes(
        &module, word++, label, {label, [label] { label->notes += "done"; }}));
    ASSERT_TRUE(PlayUntil([&] { return !spelling.Running(); }));
    EXPECT_EQ(label->notes, expected.lit);
    EXPECT_EQ(Join(Heard(), " "), expected.played);
    EXPECT_NEAR(Now().time - start, expected.seconds, 0.15);
  }
}

// --- What to practise ---

using PracticeTest = SystemTest;

TEST_F(PracticeTest, TheWeakestPhonemeIsChosen) {
  RepeatPhonemeUtil::_blackList() = {"Zh"};
  // Equal scores go to the first sound; 0.3 is weak enough and 0.4 is not. In the last case the
  // unreadable K:loud still counts as an occurrence, so K:0.2 is number 1.
  const std::pair<const char*, RepeatPhoneme> cases[] = {
      {"K:0.1,T:0.1", {"K", 0}},
      {" ah:0.3,N:0.9,AH:0.8,N:0.9,AH:1.0", {"AH", 1}},
      {"ZH:0,S:0.3", {"S", 0}},
      {"K:0.4", {}},
      {"", {}},
      {"K:loud,T,:0,K:0.2", {"K", 1}}};
  for (const auto& [scores, expected] : cases) {
    RepeatPhonemeUtil::Reset();
    RecordManager::S().PhonemesString = scores;
    EXPECT_EQ(RepeatPhonemeUtil::FindPhoneme(), expected) << scores;
  }
  EXPECT_EQ(Logged("has no score"), 2);
}

TEST_F(PracticeTest, TheWeakestWordIsChosenAndKeywordsComeFirst) {
  // A keyword goes first only while it is weak: cat at 0.3 beats sat at 0.1, but at 0.4 it gives
  // way. "The" is passed over even at 0, and sat:0 is ignored when the text has no sat.
  const struct {
    const char *text, *scores, *keywords, *expected;
  } cases[] = {{"The Cat sat.", "the:0,cat:0.3,sat:0.1", "null", "sat"},
               {"The Cat sat.", "the:0,cat:0.3,sat:0.1", R"([" CAT"])", "cat"},
               {"The Cat sat.", "the:0,cat:0.4,sat:0.1", R"(["cat"])", "sat"},
               {"The cat", "the:0,cat:0.9,sat:0", "[]", ""},
               {"\"Go,\t dog!\"", "go:0.9,dog:0.1", "null", "dog"},
               {"Go dog", "go:?,dog:0.1", "null", "dog"},
               {"Go", "", "null", ""}};
  for (const auto& [text, scores, keywords, expected] : cases) {
    RepeatWordUtil::Reset();
    RecordManager::S().ReturnedString = scores;
    EXPECT_EQ(RepeatWordUtil::FindWord(text, *ParseJson(keywords)), expected) << scores;
  }
}

TEST_F(PracticeTest, NoChildIsAskedForAnythingMoreThanTwice) {
  RecordManager::S().PhonemesString = "B:0.9,AE:0.2,T:0.1";
  RecordManager::S().ReturnedString = "big:0.1,dog:0.2";
  for (const char* child : {"1", "2"}) {
    // Reset is not called here: the new save path alone gives the second child a fresh count.
    ApplicationManager::S().UserData = std::make_shared<Lecture::AppUserData>();
    ApplicationManager::S().UserData->set_savepath(child);
    std::string chosen;
    // T is weakest and comes twice, then AE twice. B at 0.9 is not weak, so the fifth round finds
    // nothing and adds a bare "/".
    for (int i = 0; i < 5; ++i) {
      chosen += RepeatPhonemeUtil::FindPhoneme().Phoneme + "/";
      chosen += RepeatWordUtil::FindWord("big dog", nullptr) + " ";
    }
    EXPECT_EQ(chosen, "T/big T/big AE/dog AE/dog / ") << child;
  }
}

}  // namespace
}  // namespace nimbra

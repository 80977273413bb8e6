/*
 * Plays whole lessons with a simulated child to pin down three mascot games: a race between lanes,
 * a run past hurdles and a game of growing. The tests finish the lesson config through Add, wait
 * for clips or shown parts, answer with Make, and then compare the heard clips, the reports, the
 * stored counters and what stands on screen. Waits return the seconds they took, measured from the
 * end of the step before, so putting another wait or Play in between changes the expected numbers.
 */
#include "engine/io/Preferences.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/games/race/ZibboRunGameModule.h"
#include "nimbra/games/race/ZiboRunGame.h"
#include "nimbra/props/track/TrackCard.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

class MascotGamesTest : public BookGameTest {
 protected:
  // The base call appends the module's entry, so it has to come before the loop that writes into
  // the last one. A line's clip bears the name of its key, which lets a test wait for "end_praise"
  // directly.
  void Add(const std::string& name, int words, const std::optional<Texts>& range = {}) {
    SetWordCount(words);
    BookGameTest::Add(name, range);
    for (const char* key : {"feedback_command", "end_encourage", "end_praise"})
      Config()["lessons"].back()[key] = Lines({key});
  }

  static std::string TextIn(const std::string& path) {
    return Part(path).FindBelow<Text>()->GetText();
  }
  // Hidden cards are left out, so an empty list means that no card is on display, even if the part
  // still holds some.
  static Texts WordsIn(const std::string& path) {
    Texts words;
    for (const TrackCard* card : Part(path).FindAllBelow<TrackCard>(Among::Shown))
      words.push_back(card->Word->GetText());
    return words;
  }
  // Cuts the clip's name at its first hyphen: "dog-normal" becomes "dog". Without a hyphen the
  // whole name comes back, because find then gives npos.
  std::string AwaitWord() {
    const std::string clip = AwaitQuestion();
    return clip.substr(0, clip.find('-'));
  }
  static int Runners() { return Part("Field").FindAllBelow<SkeletonView>(Among::Shown).size(); }
  // Collects skeletons by address, so a set as large as Runners() proves that no two runners share
  // one.
  static std::set<const Skeleton*> Kinds() {
    std::set<const Skeleton*> kinds;
    for (const SkeletonView* runner : Part("Field").FindAllBelow<SkeletonView>(Among::Shown))
      kinds.insert(runner->GetSkeleton().get());
    return kinds;
  }
  // The count is taken when the lambda is built, so earlier hearings of the same clip do not end
  // the wait.
  double AwaitAgain(const std::string& clip) {
    return SecondsUntil([&, before = TimesHeard(clip)] { return TimesHeard(clip) > before; });
  }
};

TEST_F(MascotGamesTest, ARaceWithoutEnoughWordsIsSkippedInSilence) {
  const struct {
    const char *game, *type;
    int words;
    const char* logged;
  } cases[] = {
      {"ZibboRun_Reading", "vocabulary", 1, "needs 2 words, has 1"},
      {"ZibboRunGameModule_L1", "vocabulary", 3, "needs 4 words, has 3"},
      {"ZibboRun_Listening", "mix", 4, "current Type isMix"},
      {"ZibboRunGameModule_L1", "reading", 4, "currse module dont has _available_pages_range_"},
  };
  for (const auto& one : cases) Add(one.game, one.words);
  // A copy, because the loop below restarts everything and then puts back one entry at a time.
  const Json modules = Config()["lessons"];
  for (int i = 0; const auto& one : cases) {
    SCOPED_TRACE(i);
    Restart(DefaultOptions());
    log.clear();
    lesson["type"] = one.type;
    // The Add calls left the count at the last case's 4, so a case that needs 1 or 3 words has to
    // set its own again.
    SetWordCount(one.words);
    Config()["lessons"] = Json::array({modules[i++]});
    StartCourse(Publish(Format("case{0}.json", i), lesson.dump()) + ",1");
    EXPECT_EQ(PlayToExit(), "-4");
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_GE(Logged(one.logged), 1);
  }
}

// --- The race against the others ---

TEST_F(MascotGamesTest, AWonRaceLosesARunnerEachRoundAndListsItsWordsToBeHeardAgain) {
  lesson["book_meta"]["book_level"] = 3;
  Add("ZibboRun_Listening", 8);
  Texts asked;
  // Five rounds run with 5, 4, 3, 2 and 1 runners. "good" follows the first four only, since the
  // fifth right answer leads to "end_praise" instead.
  for (int round = 0; round < 5; ++round) {
    asked.push_back(AwaitWord());
    EXPECT_EQ(Runners(), 5 - round);
    EXPECT_THAT(Kinds(), SizeIs(5 - round));
    EXPECT_EQ(HandShows(), round == 0);
    Make(true);
  }
  AwaitClip("end_praise");
  EXPECT_EQ(TimesHeard("good"), 4);
  EXPECT_EQ(WordsIn("Results"), asked);
  EXPECT_THAT(std::set(asked.begin(), asked.end()), SizeIs(5));

  Play(1 + 2);
  // Results count from zero in the order of asking, so Result3 is the fourth word asked.
  Tap("Result3");
  AwaitClip(asked[3] + "-normal");
  EXPECT_NEAR(AwaitClip("end"), 1 + 3, 0.2);
  EXPECT_EQ(Prefs().GetInt("ZiboRunGame_All"), 12);
  // The default of -1 tells a stored zero from a key that was never written.
  EXPECT_EQ(Prefs().GetInt("ZiboRunGame_AllSpeak", -1), 0);
}

TEST_F(MascotGamesTest, EachWrongLaneCostsALifeAndTheThirdEndsTheRace) {
  Add("ZibboRun_Reading", 2);
  for (const std::string lives : {"X2", "X1", "X0"}) {
    Reach();
    SecondsUntil([] { return Part("Buttons").IsShown(); });
    AwaitQuestion();
    // All five are back although the game before lost one to a right answer, so a new game starts
    // with a full field.
    EXPECT_EQ(Runners(), 5);
    Make(true);  // it does not count for the next game
    AwaitQuestion();
    // Read before the wrong answer, because the report and the clip checked below concern this
    // word and not the next one.
    const std::string missed = TextIn("Sign");
    Make(false);
    const Json report = Reports(E_DATA_TYPE::ZibboRun).back();
    EXPECT_EQ(report["IsCorrect"], false);
    // With two words the wrong choice can only be the other one: if "dog" is missed, the target is
    // 1 and the selection 0.
    EXPECT_EQ(report["TargetIndex"], missed == "cat" ? 0 : 1);
    EXPECT_EQ(report["SelectIndex"], missed == "cat" ? 1 : 0);

    AwaitClip(lives == "X0" ? "end_encourage" : "feedback_command");
    // The last clip is the feedback just awaited, so the one before it must be the missed word
    // being read out.
    EXPECT_EQ(Heard().rbegin()[1], missed + "-normal");
    EXPECT_EQ(TextIn("Lives"), lives);
    EXPECT_EQ(Part("CryZibbo").IsShown(), lives == "X0");
  }
  EXPECT_TRUE(Part("Tears").IsShown());
  EXPECT_NEAR(AwaitClip("end"), 1 + 3, 0.2);
  EXPECT_FALSE(Part("Tears").IsShown()) << "she has comforted him";
  EXPECT_TRUE(Part("Comfort").IsShown());
  EXPECT_EQ(TimesHeard("oops") + TimesHeard("end_praise"), 0);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(MascotGamesTest, TheIdleChildHearsTheWordAgainAndAReplayLeavesTheNextGameAlone) {
  Prefs().SetInt("ZiboRunGame_All", 12);
  Add("ZibboRun_Listening", 3);
  // Without this line a miss has no spoken command, and the game still has to go on to the missed
  // word and the next question.
  Config()["lessons"].back().erase("feedback_command");
  const std::string word = AwaitQuestion();
  // The first repeat comes after four seconds, the second five seconds later, and the hand about
  // one second after that.
  EXPECT_NEAR(AwaitAgain(word), 4, 0.15);
  EXPECT_NEAR(AwaitAgain(word), 1 + 4, 0.15);
  EXPECT_NEAR(SecondsUntil([&] { return HandShows(); }), 1, 0.3);
  Make(false);

  AwaitAgain(word);
  Play(2);
  Tap("Missed");
  AwaitAgain(word);
  const std::string next = AwaitQuestion();
  EXPECT_FALSE(Part("Middle").IsShown());
  // The usual four seconds again, so tapping the missed word left no earlier idle wait running.
  // Nor does that tap count as an answer, which is why there is one report.
  EXPECT_NEAR(AwaitAgain(next), 4, 0.15);
  EXPECT_THAT(Reports(E_DATA_TYPE::ZibboRun), SizeIs(1));
}

TEST_F(MascotGamesTest, AControlHasAWordSaidAgainButNeverChoosesALane) {
  Add("ZibboRun_Listening", 3);
  auto& race = Reach<ZibboRunGameModule>();
  ZiboRunGame& field = *race.object->FindBelow<ZiboRunGame>();
  const std::string word = AwaitWord();
  // Clicking a result during a question must neither answer it nor stop the race from taking
  // moves.
  field.resultClick(0);
  EXPECT_TRUE(race.TakesMoves());

  Texts others{"cat", "dog", "fish"};
  std::erase(others, word);
  // The call writes the index of its pick into num, counted among the words not asked. If "dog" is
  // asked, the others are "cat" and "fish", and "fish" must come with 1. An index left at -1 would
  // make at() throw.
  for (int i = 0, num = -1; i < 20; ++i) {
    const std::string other = race.BackOtherWord(num);
    EXPECT_EQ(other, others.at(num));
  }

  for (int life = 0; life < 3; ++life) Make(false);
  AwaitClip("end_encourage");
  const std::string missed = Heard().rbegin()[1];
  AwaitQuestion();
  race.ButonClick_Speak();
  EXPECT_LT(AwaitAgain(missed), 0.2);
  AwaitQuestion();
  // Three words have the indexes 0 to 2, so 3 must pass without effect and leave the next click
  // working.
  field.resultClick(3);  // there is no such word
  field.resultClick(2);
  EXPECT_LT(AwaitAgain("fish-normal"), 0.2);
}

TEST_F(MascotGamesTest, InABookTheButtonsShowPageWordsAndNeverTheSameTwice) {
  lesson["type"] = "reading";
  SetBook(3);
  // Page 0 yields no word, which leaves four entries and so four rounds, but just two different
  // words. The repeated 2 must not put "word2" on both buttons.
  Add("ZibboRun_Listening", 3, Texts{"2", "2", "2", "0", "3"});
  for (int round = 0; round < 4; ++round) {
    AwaitQuestion();
    EXPECT_THAT(WordsIn("Buttons"), UnorderedElementsAre("word2", "word3"));
    Make(true);
  }
  AwaitClip("end_praise");
}

TEST_F(MascotGamesTest, ALaneFillsFromTheInsideAndARunnerFreesItsPlace) {
  // Builds the field on its own, without a lesson, so that runners can be placed by hand and their
  // exact positions checked.
  SceneObject* field = Screen(R"(<LessonModule.Race.Field size="1080,0">
      <ZiboRunGame LaneWidth="480" OneHeight="205" Ground="Ground"/>
      <EndlessStrip name="Ground"/></LessonModule.Race.Field>)");
  ZiboRunGame& game = *field->Get<ZiboRunGame>();
  std::vector<ZiboRunMonster*> runners;
  for (int i = 0; i < 5; ++i) {
    runners.push_back(Screen("<LessonModule.Race.Runner/>", field)->Get<ZiboRunMonster>());
    game.EnterLane(*runners.back(), Lane::Left);
  }
  Play(2.1);
  // A place is a column and a line. Runners 0 and 1 fill the innermost column, 2 and 3 the next,
  // and 4 starts the third, so it stands 240 further out than runner 1 and one line of 205 lower.
  EXPECT_EQ(runners[1]->object->LocalPosition(), Vec3(-180, 205, 0));
  EXPECT_EQ(runners[4]->object->LocalPosition(), Vec3(-420, 0, 0));
  for (const int nearer : {0, 2, 4}) {  // in front of those behind it, in whichever line
    for (const int further : {1, 3})
      EXPECT_GT(runners[nearer]->object->SiblingIndex(), runners[further]->object->SiblingIndex());
  }

  game.EnterLane(*runners[1], Lane::Right);
  EXPECT_EQ(game.GetIndex(Lane::Left), (ZiboRunGame::Place{0, 1}));
  // A search from {1, 0} only goes outward: {1, 0}, {1, 1} and {2, 0} are taken, so it ends at {2,
  // 1} and ignores the gap at {0, 1}.
  EXPECT_EQ(game.DealIndex(Lane::Left, {1, 0}), (ZiboRunGame::Place{2, 1}));
  for (int i = 0; i < 100; ++i) EXPECT_NE(ZiboRunGame::GetFalseWord("a"), "a");
}

// --- The run past the hurdles ---

TEST_F(MascotGamesTest, AWordGetsOneSecondChanceAndOnlyRightOnesGetACard) {
  Add("ZibboRunGameModule_L1", 5);
  Texts won;
  // A row holds the answers to one word: missed twice, right at the second try, right at once, and
  // missed twice again. The second and third words are therefore the ones won.
  for (const std::vector<bool>& taps :
       {std::vector{false, false}, {false, true}, {true}, {false, false}}) {
    const std::string word = AwaitWord();
    const Texts buttons = WordsIn("Buttons");
    for (const bool right : taps) {
      EXPECT_EQ(AwaitWord(), word);
      // The second chance must offer the same buttons in the same order, not a new draw.
      EXPECT_EQ(WordsIn("Buttons"), buttons);
      Make(right);
      if (!right)
        SecondsUntil([] { return Part("ZibboSpine").Get<SkeletonView>()->Animation() == "fall"; });
    }
    if (taps.back()) won.push_back(word);
  }
  SecondsUntil([] { return Part("EndZibbo").IsShown(); });
  EXPECT_EQ(WordsIn("TestResult"), won);
  AwaitQuestion();
  Tap("Result1");
  AwaitClip(won[1] + "-normal");
  EXPECT_NEAR(AwaitClip("end"), 1 + 5, 0.2);
  EXPECT_THAT(Reports(E_DATA_TYPE::ZibboRun), IsEmpty());
}

TEST_F(MascotGamesTest, AControlCanSendHimToTheLineOrEndTheRunInTheMiddleOfAQuestion) {
  for (const bool crossesLine : {true, false}) {
    // Both passes share one test, so the lessons and the log are emptied to let the second count
    // its clips from zero.
    Config()["lessons"] = Json::array();
    log.clear();
    Add("ZibboRunGameModule_L1", 4);
    const std::string won = AwaitWord();
    Make(true);
    const std::string open = AwaitQuestion();
    Running()->Perform(crossesLine ? "ZibboMoveOutDeal" : "CanContainEnd");
    const double seconds = AwaitClip("end");
    // Crossing the line takes longer because the finale with the won cards is still shown, while
    // the other command goes to the end without listing any.
    EXPECT_EQ(seconds > 5.5, crossesLine);
    EXPECT_EQ(WordsIn("TestResult"), crossesLine ? Texts{won} : Texts{});
    EXPECT_FALSE(Part("Buttons").IsShown());
    EXPECT_EQ(TimesHeard(open), 1);
    EXPECT_EQ(PlayLesson(), "0");
  }
}

TEST_F(MascotGamesTest, TheHurdleWordComesAgainAndTheSixthPlayHasNoHand) {
  // Five plays are already stored, so this is the sixth.
  Prefs().SetInt("ZibboRun_L1", 5);
  Add("ZibboRunGameModule_L1", 4);
  const std::string word = AwaitQuestion();
  EXPECT_FALSE(HandShows());
  EXPECT_NEAR(AwaitAgain(word), 4, 0.15);
  EXPECT_NEAR(AwaitAgain(word), 1 + 3, 0.15);
}

// --- Growing ---

struct Speaker {
  ChildKind kind;
  // Reports expected for three words: one for each when said right, two for each when the child
  // stays silent.
  int answers;
};
class GrowTest : public MascotGamesTest, public testing::WithParamInterface<Speaker> {};

TEST_P(GrowTest, ThreeWordsMakeHimNineUnitsTallerHoweverTheyAreSaid) {
  Add("ZibboGetBigerGameModule", 5);
  Reach();
  // Measured before the child is seated, so no answer can have made him grow yet. Three words then
  // add 2.7, or 0.9 for each.
  const float before = Part("Board/Zibbo").LocalScale().x;
  Seat(GetParam().kind);
  SecondsUntil([] {  // between two words he calls
    return std::ranges::any_of(
        AudioManager::S().object->FindAllBelow<AudioSource>(), [](const AudioSource* source) {
          // A source that is not playing is passed over before its clip is looked at.
          return source->IsPlaying() &&
                 source->clip->Name().starts_with("Sound/MonsterSound/LittleMonster_");
        });
  });
  SecondsUntil([] { return Part("Giant").IsShown(); }, 200);
  EXPECT_NEAR(Part("Board/Zibbo").LocalScale().x - before, 2.7, 0.01);
  EXPECT_EQ(Part("StarBar/Star2/Won").LocalScale().x, 1);

  std::set<std::string> words;
  const std::vector<Json> reports = Reports(E_DATA_TYPE::GetBigger);
  EXPECT_THAT(reports, SizeIs(GetParam().answers));
  for (const Json& report : reports) {
    // Silence is reported as wrong, and yet he grows as much as with right answers.
    EXPECT_EQ(report["IsCorrect"], GetParam().kind == ChildKind::Right);
    words.insert(report["TargetWord"].get<std::string>());
  }
  EXPECT_THAT(words, SizeIs(3));
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Children, GrowTest,
                         testing::Values(Speaker{ChildKind::Right, 3},
                                         Speaker{ChildKind::Silent, 6}));

TEST_F(MascotGamesTest, HeGrowsByABooksWordsAndWithoutAnyOnlyBothSentencesAreSaid) {
  lesson["type"] = "reading";
  SetBook(2);
  Add("ZibboGetBigerGameModule", 3, Texts{"0"});
  Add("ZibboGetBigerGameModule", 3);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  const Texts heard = Heard();
  // Asserted, because taking the first three of a shorter span would be undefined.
  ASSERT_THAT(heard, SizeIs(6));
  EXPECT_THAT(std::span(heard).first(3), ElementsAre("start", "end", "start"));
  EXPECT_THAT(HeardLike("word"), UnorderedElementsAre("word1", "word2"));
}

}  // namespace
}  // namespace nimbra

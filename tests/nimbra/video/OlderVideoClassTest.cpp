#include "engine/io/Preferences.h"
#include "nimbra/video/controls/VideoInteractionPoint.h"
#include "nimbra/video/older/ExerciseCard.h"
#include "nimbra/video/older/VideoClassManager.h"
#include "nimbra/video/older/VideoClassScene.h"
#include "tests/nimbra/video/VideoTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

constexpr char kTwoWords[] = R"("words": ["cat", "dog"], "answer_word": "dog")";
constexpr char kSpellA[] = R"("words": ["cat"], "spell_letters": {"cat": ["1", 7, 1]})";

class OlderVideoClassTest : public VideoTest {
 protected:
  void Leave() {
    const std::string question = Video()->ClassInteractions.empty() ? "PlainExit" : "Exit";
    if (!Part(question).IsShown()) static_cast<VideoClassManager*>(Video())->ShowExitPanel();
    Touch(question + "/No");
    ASSERT_EQ(PlayToExit(), "-6");
  }

  // The next start finds what is on the disk now, and nothing that a quitting app would add.
  void Kill() {
    StageOptions next = DefaultOptions();
    const std::string file = stage->Options().home / "preferences.json";
    std::optional<std::string> left = ReadFile(file + ".new");
    if (!left) left = ReadFile(file);
    ASSERT_TRUE(left);
    next.home = stage->Options().home / "next";
    ASSERT_TRUE(WriteFile(next.home / "preferences.json", *left));
    Restart(next);
  }
};

TEST_F(OlderVideoClassTest, EachExerciseReportsAndRewardsInItsOwnWay) {
  using enum ChildKind;
  const struct {
    const char *kind, *content;
    ChildKind child;
    const char* told;  // between its start and its end
  } cases[] = {
      {"SpellSubject", kSpellA, Right, "201 a/a, 204 cat/cat, stars 3"},
      {"SpellSubject", kSpellA, Silent, "204 /cat, 201 TimeOut/, stars 2"},
      {"SpellSubject", R"("words": ["I"])", Right, "201 I/I, 204 I/I, stars 3"},
      {"ReadSubject", kTwoWords, Right, "202 cat/cat, stars 3"},
      {"ReadSubject", kTwoWords, Silent, "202 /cat, stars 2"},
      {"ReadSentenceSubject", R"("sentences": ["hi"])", Right, "207 Hi there./, stars 3"},
      {"ReadSentenceSubject", R"("sentences": ["hi"])", Wrong, "207 /, stars 2"},
      {"RightOrWrongSubject", "", Silent, "stars 3"},
      {"QuestionSubject", kTwoWords, Right, "203 dog/dog, stars 3"},
      {"QuestionSubject", kTwoWords, Wrong, "203 cat/dog, stars 2"},
      {"QuestionSubject", kTwoWords, Silent, "203 TimeOut/dog, stars 2"},
      {"MatchingSubject", kTwoWords, Wrong, "205 cat/cat, 205 dog/dog, stars 3"},
      {"MatchingSubject", kTwoWords, Silent, "205 /cat, 205 /dog, stars 2"},
      {"MatchingSubject", R"("words": ["cat", "cat"])", Right, "205 cat/cat, 205 cat/cat, stars 3"},
      {"YesOrNoSubject", "", Wrong, "206 No/No, stars 3"},
      {"YesOrNoSubject", R"("directions": {})", Silent, "206 Yes/Yes, stars 3"},
      // These lack what they need.
      {"SpellSubject", "", Right, ""},
      {"QuestionSubject", R"("words": ["cat"])", Right, ""},
      {"ReadSentenceSubject", R"("sentences": ["unknown"])", Right, ""},
  };
  for (const auto& [kind, more, who, told] : cases) {
    SCOPED_TRACE(Format("{0} {1}", kind, told));
    Points() = Json::array({{{"session_name", "Never"}}});
    AddExercise(kind, 5, more);
    AddExercise(kind, 9.95, more);  // in the film's last frame
    Seat(who);
    Start(kOlder);
    ASSERT_EQ(PlayToExit(120), "0");
    const std::string result = *told ? told + std::string(", ") : "";
    const int stars = *told ? std::string(told).back() - '0' : 0;
    EXPECT_EQ(Join(Told(), ", "),
              Format("start {0}1, {1}end {0}1, start {0}2, {1}end {0}2, total {2}, CourseEnd 2",
                     kind, result, 2 * stars));
  }
}

TEST_F(OlderVideoClassTest, OfTwoPicturesThatNobodyCanTellApartEitherIsRight) {
  for (const char* words : {R"("words": ["dog", "pup"])", R"("words": ["cat", "Cat"])"}) {
    for (const char* side : {"Question/Content/Left", "Question/Content/Other"}) {
      Restart(DefaultOptions());
      Prefs().DeleteAll();  // no question whether to go on
      Points() = Json::array();
      AddExercise("QuestionSubject", 1, words);
      Start(kOlder);
      AwaitShown(side);
      Play(0.5);  // the mascot makes room
      Touch(side);
      ASSERT_TRUE(PlayUntil([this] { return !Stars().empty(); }));
      EXPECT_THAT(Stars(), ElementsAre(3));
    }
  }
}

TEST_F(OlderVideoClassTest, TheFilmGoesOnAfterAnExerciseThatHasLostAPart) {
  AddExercise("QuestionSubject", 1, kTwoWords);
  AddExercise("RightOrWrongSubject", 9);
  Seat(ChildKind::Right);
  Start(kOlder);
  PlayTo(0.5);
  Part("Question/Zibbo").Destroy();
  EXPECT_EQ(PlayToExit(150), "0");
  EXPECT_EQ(Join(Told(), ", "),
            "start QuestionSubject0, end QuestionSubject0, start RightOrWrongSubject1, stars 3, "
            "end RightOrWrongSubject1, total 3, CourseEnd 2");
}

TEST_F(OlderVideoClassTest, ACardTakesASlotFromItsTwinAndAWrongOneGoesHome) {
  AddExercise("SpellSubject", 1,
              R"("words": ["banana"], "spell_letters": {"banana": [0, 1, 3, 5]})");
  AddExercise("SpellSubject", 2, kSpellA);
  Start(kOlder);
  AwaitShown("Spell/Slots");
  Play(0.5);
  Shot("spell");
  std::vector<ExerciseCard*> cards = Part("Spell").FindAllBelow<ExerciseCard>();
  std::ranges::sort(cards, {}, &ExerciseCard::Written);  // a, a, a, b
  const auto drop = [&](int card, int slot) {
    Drag(ScreenCenter(*cards[card]->object), ScreenCenter(*Part("Slots").Child(slot)));
  };
  const Vec3 home = cards[3]->object->Position();
  drop(3, 1);
  EXPECT_EQ(cards[3]->object->Position(), home);
  drop(0, 1);
  drop(1, 1);
  EXPECT_EQ(cards[0]->FillIndex, -1);
  EXPECT_EQ(cards[1]->FillIndex, 1);
  EXPECT_THAT(Told(), ElementsAre("start SpellSubject0", "201 b/a", "201 a/a", "201 a/a"));
  EXPECT_GT(SecondsUntil([this] { return !Stars().empty(); }), 12) << "four cards have 15 s";
  EXPECT_FALSE(Part("Spell/Cards").IsShown()) << "the word is complete";
  EXPECT_TRUE(PlayUntil([] { return Part("Spell/Cards").IsShown(); })) << "the next one's";
}

TEST_F(OlderVideoClassTest, DoubleLettersCanBeSpeltOnAPadAndAGapIsNoTile) {
  StageOptions pad = DefaultOptions();
  pad.screen = {1024, 768};
  const std::pair<const char*, const char*> cases[] = {
      {R"("words": ["strawberries"], "spell_letters": {"strawberries": [2, 7, 8]})",
       "201 r/r, 201 r/r, 201 r/r, 204 strawberries/strawberries, stars 3"},
      {R"("words": ["a a"], "spell_letters": {"a a": [1]})",
       "201 a/a, 201 a/a, 204 a a/a a, stars 3"},
  };
  for (const auto& [word, told] : cases) {
    SCOPED_TRACE(word);
    Restart(pad);
    Points() = Json::array();
    AddExercise("SpellSubject", 1, word);
    Seat(ChildKind::Right);
    Start(kOlder);
    ASSERT_EQ(PlayToExit(60), "0");
    EXPECT_EQ(Join(Told(), ", "), Format("start SpellSubject0, {0}, end SpellSubject0, total 3, "
                                         "CourseEnd 2",
                                         told));
  }
}

TEST_F(OlderVideoClassTest, EveryExerciseOfAMomentIsAskedAlsoAtTheFilmsEnds) {
  for (const double time : {0.0, 5.0, 5.0, 5.2, 10.0, 10.4, 30.0})
    AddExercise("YesOrNoSubject", time);
  Seat(ChildKind::Right);
  Start(kOlder);
  ASSERT_EQ(PlayToExit(120), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3, 3, 3, 3));
  EXPECT_EQ(Told().back(), "CourseEnd 2");
}

TEST_F(OlderVideoClassTest, TwoFingersOnYesAndNoGiveOneAnswer) {
  AddExercise("YesOrNoSubject", 1);
  Start(kOlder);
  AwaitShown("YesOrNo/Yes");
  TouchBoth("YesOrNo/Yes", "YesOrNo/No");
  Play(3);
  EXPECT_THAT(Told(), ElementsAre("start YesOrNoSubject0", "206 Yes/Yes", "stars 3",
                                  "end YesOrNoSubject0"));
}

TEST_F(OlderVideoClassTest, AClassThatWasLeftGoesOnFromThereWithItsStars) {
  AddExercise("YesOrNoSubject", 2);
  AddExercise("YesOrNoSubject", 4);
  AddExercise("YesOrNoSubject", 8);
  Start(kOlder);
  PlayTo(5);
  const int frame = Film().Frame();
  Leave();

  // Leaving at the question keeps the save, and a class that has been shortened takes what fits.
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Play(1);
  Shot("continue");
  Leave();
  Points().erase(2);
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  Frames(3);
  Shot("continued");
  EXPECT_NEAR(Film().Frame(), frame, 2);
  EXPECT_TRUE(Video()->VideoControlPanel->VideoInteractionPoints.at(1)->DonePoint->IsShown());
  EXPECT_EQ(host.Heard("ResumeCourse").at(0).Int(0), 1);
  Seat(ChildKind::Silent);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_THAT(Told(), ElementsAre("total 6", "CourseEnd 2"));

  Start(kOlder);
  PlayTo(1);
  EXPECT_EQ(host.Heard("ResumeCourse").at(0).Int(0), -1) << "its end has cleared the save";
}

TEST_F(OlderVideoClassTest, AnAppThatIsEndedInTheMiddleLosesNeitherStarsNorPlace) {
  AddExercise("YesOrNoSubject", 1);
  AddExercise("YesOrNoSubject", 8);
  // A class that was only looked into, and has no stars, doesn't keep the next one's place away.
  for (const char* id : {"looked into", "seen"}) {
    content["id"] = id;
    Start(kOlder);
    PlayTo(0.5);
    Leave();
  }
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  AwaitShown("YesOrNo/Yes");
  Touch("YesOrNo/Yes");
  ASSERT_TRUE(PlayUntil([this] { return !Stars().empty(); }));
  Frames();
  ASSERT_TRUE(Video()->InteractionIsShowing());
  Kill();

  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  PlayTo(5);
  const int frame = Film().Frame();
  stage->backgroundChanged(true);  // no further frame comes
  Kill();

  // Neither a film without exercises nor a class without stars takes the other's save, however it
  // is left.
  const Json before = content;
  Points() = Json::array();
  for (const char* id : {"plain", "without stars"}) {
    content["id"] = id;
    Start(kOlder);
    PlayTo(1);
    stage->backgroundChanged(true);
    Kill();
    Start(kOlder);
    PlayTo(1);
    Leave();
    Start(kOlder);
    if (Points().empty()) AwaitShown("Finish/Yes");
    AddExercise("YesOrNoSubject", 8);
  }

  content = before;
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  Frames(3);
  EXPECT_NEAR(Film().Frame(), frame, 2);
  EXPECT_EQ(Video()->_getStars, 3);
}

TEST_F(OlderVideoClassTest, WhoLeavesAtAnExerciseGetsItAgainUnlessItHasItsStars) {
  AddExercise("YesOrNoSubject", 2);
  for (const bool answered : {false, true}) {
    Start(kOlder);
    if (answered) {
      AwaitShown("Continue/Yes");
      Touch("Continue/Yes");
    }
    AwaitShown("YesOrNo/Yes");
    if (answered) Touch("YesOrNo/Yes");
    Leave();
  }
  Start(kOlder);
  AwaitShown("Continue/Yes");
  Touch("Continue/Yes");
  EXPECT_EQ(PlayToExit(60), "none");
  EXPECT_THAT(Told(), ElementsAre("total 3", "CourseEnd 2"));
}

TEST_F(OlderVideoClassTest, TheFilmWaitsBehindTheExitQuestionAndForAnExercise) {
  AddExercise("YesOrNoSubject", 2);
  AddExercise("YesOrNoSubject", 4);
  Start(kOlder);
  PlayTo(2);
  Frames();
  stage->backgroundChanged(true);
  Play(12);
  EXPECT_FALSE(Video()->InteractionIsShowing());
  EXPECT_EQ(Film().Frame(), 25);
  Touch("Exit/Yes");

  PlayTo(4);
  Frames();
  PressBack();
  Touch("Exit/Yes");
  Play(1);
  EXPECT_EQ(Film().Frame(), 45);
}

TEST_F(OlderVideoClassTest, TheFilmStandsStillAtItsExercisesThoughAThumbRestsOnItsTimeBar) {
  constexpr Finger kThumb = 1;
  for (const double time : {5.0, 10.0}) {
    SCOPED_TRACE(time);
    Points() = Json::array();
    for (int exercise = 0; exercise < 2; ++exercise) AddExercise("YesOrNoSubject", time);
    Start(kOlder);
    PlayTo(1);
    Touch("ControlButton");
    Service<Input>().Press(ScreenCenter(Part("Seek")) - Vec2(200, 0), kThumb);
    Frames(3);
    EXPECT_FALSE(Film().IsPlaying());
    Touch("Play");
    bool runsOn = false;
    ASSERT_TRUE(PlayUntil([&] {
      runsOn |= Film().IsPlaying() && Video()->InteractionIsShowing();
      return ReachablePoint(Part("Finish/Yes")).has_value();
    }));
    EXPECT_FALSE(runsOn);
    EXPECT_THAT(Stars(), ElementsAre(3, 3));
    Service<Input>().Release({}, kThumb);
    Touch("Finish/Yes");
    EXPECT_EQ(PlayToExit(), "0");
  }
}

TEST_F(OlderVideoClassTest, NothingAsksBehindTheLoadingScreen) {
  Start(kOlder);
  ASSERT_TRUE(PlayUntil([] { return Video(); }));
  ASSERT_TRUE(Film().url.empty());
  stage->backgroundChanged(true);
  stage->backgroundChanged(false);
  EXPECT_FALSE(Part("Exit").IsActive() || Part("PlainExit").IsActive());
  AwaitShown("Finish/Yes");
}

TEST_F(OlderVideoClassTest, NothingAsksOnceTheClassIsOver) {
  for (const Player player : {kOlder, kClass}) {
    Start(player);
    AwaitShown("Finish/Yes");
    stage->backgroundChanged(true);
    stage->backgroundChanged(false);
    Frames(5);
    PressBack();
    EXPECT_FALSE(Part("Exit").IsShown());
    if (player == kOlder) EXPECT_FALSE(Part("PlainExit").IsShown());
    Touch("Finish/Yes");
    EXPECT_EQ(PlayToExit(), "0");
  }
}

TEST_F(OlderVideoClassTest, WithCoinsAClassIsFinishedOnlyWhenEveryPointHasStars) {
  AddExercise("YesOrNoSubject", 2);
  AddExercise("Unknown", 4);
  Start(kOlder);
  ASSERT_TRUE(PlayUntil([] { return VideoClassScene::Current(); }));
  VideoClassScene::Current()->GetCoins = 5;
  AwaitShown("NotFinish/Yes");
  Shot("not-finished");
  EXPECT_EQ(Part("Points").Child(1)->LocalPosition().x, 66);
  Touch("NotFinish/Yes");
  EXPECT_EQ(PlayToExit(), "0");
}

}  // namespace
}  // namespace nimbra

/*
 * Plays whole challenges and rankings to their exit code and compares the screen, the reports and
 * the calls to the host. One suite runs two sample courses with each kind of child in kChildren;
 * the other builds small courses and steers them touch by touch. Quizzes and settings must be in
 * `course` before Start(), and a question must be there before it is answered. Reports and host
 * calls add up over a test, so one that starts twice sees those of both runs.
 */
#include "engine/io/Format.h"
#include "engine/io/Preferences.h"
#include "engine/screen/Screen.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/challenge/QuizTest.h"

namespace nimbra {
namespace {

class QuizScenesTest : public QuizTest {
 protected:
  // Puts the number together from the names of the active figures: with "Hundred" hidden, "1"
  // under Tens and "2" under Ones give "12". A hidden leading zero adds nothing, so nought reads
  // "0". The report must be on show, because Tens and Ones are used without a check.
  static std::string Percentage() {
    std::string digits = Shown("Hundred") ? "1" : "";
    for (const char* place : {"Tens", "Ones"})
      for (const SceneObject* figure : Shown(place)->Children())
        if (figure->IsActive()) digits += figure->name;
    return digits;
  }
  // Turns each visible row into its marks and its count, such as "wrong x7". A row with both marks
  // would read "right wrong x7" and so fail a comparison instead of passing unnoticed.
  static Texts TableRows() {
    Texts rows;
    for (SceneObject* row : Shown("Panel")->Children()) {
      if (!row->IsActive()) continue;
      rows.push_back(std::string(row->Find("ticked")->IsActive() ? "right " : "") +
                     (row->Find("failed")->IsActive() ? "wrong " : "") +
                     FindChild<Text>(row, "Number")->GetText());
    }
    return rows;
  }
  // A source may go on playing at volume 0, which counts as silence here.
  static bool MusicIsHeard() {
    const AudioSource& music = AudioManager::S().Music();
    return music.IsPlaying() && music.volume > 0;
  }
};

class QuizSamplesTest : public QuizTest, public testing::WithParamInterface<ChildKind> {
 protected:
  // Holds for any child, however it answers: no complaint about a missing asset or handler in the
  // log, the same quizzes ended as begun and in the same order, and one end of the course told to
  // the host.
  void ExpectNothingMissing() {
    for (const char* complaint : {"clip is null", "has no", "no handle", "no found", "finds no"})
      EXPECT_EQ(Logged(complaint), 0) << complaint;
    EXPECT_EQ(Reported(Code::ModuleStart, "ModuleName"), Reported(Code::ModuleEnd, "ModuleName"));
    EXPECT_EQ(host.Count("CourseEnd"), 1);
  }
};

TEST_P(QuizSamplesTest, TheChallengeAsksEveryKindOfQuiz) {
  EXPECT_EQ(PlayCourse("http://samples.test/lessons/weekly-challenge.json,3", GetParam()), "0");
  ExpectNothingMissing();
  const Texts kinds = Reported(Code::ModuleStart, "ModuleName");
  // The set drops repeated names, so 29 is the number of different quizzes, not of rounds.
  EXPECT_EQ(std::set(kinds.begin(), kinds.end()).size(), 29);
  // The silent child scores 0 of the same 39, so a question that runs out of time still counts as
  // asked. Other kinds of child get no check of the score.
  if (GetParam() == ChildKind::Right) EXPECT_EQ(RightAndAsked(), (Texts{"39", "39"}));
  if (GetParam() == ChildKind::Silent) EXPECT_EQ(RightAndAsked(), (Texts{"0", "39"}));
}

// The clock must pass 60 seconds for the ranking's minute, and the room up to 110 is for what
// comes before and after it. How many questions fit depends on the child, so only a lower bound of
// 5 is checked.
TEST_P(QuizSamplesTest, TheRankingEndsAfterItsMinute) {
  EXPECT_EQ(PlayCourse("http://samples.test/lessons/quiz-ranking.json,8", GetParam()), "0");
  ExpectNothingMissing();
  EXPECT_GE(ParseInt(RightAndAsked().at(1)), 5);
  EXPECT_GT(Now().time, 60);
  EXPECT_LT(Now().time, 110);
  EXPECT_EQ(Reports(Code::WrapEvent).size(), 2);
  EXPECT_TRUE(Reports(Code::Eval).empty());  // only the weekly challenge passes scores on
}

// Makes one test of each TEST_P above for each kind of child; without it neither would run.
INSTANTIATE_TEST_SUITE_P(Children, QuizSamplesTest, testing::ValuesIn(kChildren));

TEST_F(QuizScenesTest, TheReportRoundsHalvesToEvenAndShowsWhatTheHostCredited) {
  AddQuiz("PickIt", {{"challenge_times", 4}});
  AddQuiz("MatchIt", {{"challenge_times", 4}});
  Start();
  // One right answer in 2 x 4 is 12.5 %. Rounding the half to the even neighbour gives 12, where
  // rounding it up would give 13.
  for (int i = 0; i < 8; ++i) Answer(i == 2);
  AwaitShown("Exit");
  Play(1);
  EXPECT_EQ(Percentage(), "12");
  EXPECT_EQ(TableRows(), (Texts{"right x1", "wrong x7"}));
  EXPECT_EQ(TextOfShown("lb_star_num"), "x1");
  EXPECT_EQ(TextOfShown("lb_ticket_num"), "x1");
  // Start() says nothing of a next course, so the report offers Exit alone. With haveNext it
  // offers Next in its place.
  EXPECT_FALSE(Shown("Next"));
  Touch(Shown("Exit"));
  EXPECT_TRUE(Shown("Clouds")) << "the goodbye is not over, and the stage is bare";
  EXPECT_EQ(PlayToExit(4), "0");

  // Words that have not been asked come first, from the last to the first.
  EXPECT_EQ(Reported(Code::WordInfo, "Word"),
            (Texts{"monkey", "rabbit", "pig", "fish", "dog", "cat", "fish", "pig"}));
}

TEST_F(QuizScenesTest, NobodyHasDoneWellWithoutARightAnswer) {
  AddQuiz("PickIt");
  // A ranking goes on until its time is up, so one second lets type 8 reach the report after a
  // single answer, as type 3 does after its only question.
  course["time_limit"] = 1;
  for (const char* type : {"3", "8"}) {
    Start(type);
    Answer(false);
    AwaitShown("Exit");
    EXPECT_EQ(TextOfShown("Title"), "Good try!");
    Shot("no marks");
    EXPECT_EQ(PlayToExit(), "0");
  }
}

TEST_F(QuizScenesTest, WithoutTheHostsRecordTheReportComesAfterTenSeconds) {
  // The empty handler replaces the host's usual reply to the end of the course, so no record of
  // the stars arrives.
  host.On("CourseEnd", [](const HostCall&) {});
  AddQuiz("PickIt");
  // Start() has no way to pass haveNext, so the start message is written out here as an object.
  StartCourse(
      WriteJson({{"url", Publish("quizzes.json", WriteJson(course)) + ",3"}, {"haveNext", true}}));
  Answer(true);
  // This comes before the course has ended and must not be taken for its record: the report would
  // show x7 instead of x0, or come without the wait of ten seconds.
  host.Send("LessonRecordUploaded", R"({"earnedStar": 7})");  // of an earlier course
  SecondsUntil([this] { return host.Count("CourseEnd") == 1; });
  // The wait is measured from CourseEnd, which the line above has just seen.
  EXPECT_NEAR(SecondsUntil([] { return Shown("scord"); }), 10, 0.2);
  Play(2);
  Shot("full marks");
  EXPECT_EQ(Percentage(), "100");
  EXPECT_EQ(TextOfShown("Title"), "Well done!");
  // A count of nothing wrong has no row, so one row is all there is.
  EXPECT_EQ(TableRows(), Texts{"right x1"});
  EXPECT_EQ(TextOfShown("lb_star_num"), "x0");
  EXPECT_TRUE(Shown("Next") && !Shown("Exit"));
  EXPECT_EQ(PlayToExit(15), "0");
}

// The wrong third answer splits six right ones into streaks of two and four. 775 is not a multiple
// of 6, so the right answers cannot all have earned the same. The stars go by the total and not by
// the streak: 6 / 3 = 2.
TEST_F(QuizScenesTest, TheRankingScoresStreaksAndGivesAStarForThreeRightAnswers) {
  course["time_limit"] = 40;
  AddQuiz("ChooseWordLook", {{"challenge_times", 5}});
  AddQuiz("NoSuchQuiz");
  Start("8");
  AwaitQuestion();
  // At least 35 of the 40 seconds are left at the first question, so the opening has not been
  // taken off the limit.
  EXPECT_GE(ParseInt(Split(TextOfShown("lb_limit_time"), ':')[1]), 35) << "it waits for the start";
  for (const bool right : {true, true, false, true, true, true, true}) Answer(right);
  AwaitShown("Exit");

  EXPECT_EQ(Reported(Code::WrapEvent, "key"), (Texts{"score", "star"}));
  EXPECT_EQ(Reported(Code::WrapEvent, "value"), (Texts{"775", "2"}));
  // As many words as starts, although the quiz has a challenge_times of 5: in a ranking a start
  // brings one question. NoSuchQuiz leaves no start behind either.
  EXPECT_EQ(Reports(Code::ModuleStart).size(), Reports(Code::WordInfo).size());
  EXPECT_EQ(TextOfShown("lb_score"), "Score:775");
  EXPECT_EQ(TextOfShown("lb_total_succes"), "x 6");
  EXPECT_EQ(TextOfShown("lb_star_num"), "+ 2");
}

// Four quizzes fail in four ways: a name in the wrong case, a window with an unknown component, a
// window with nothing in it, and seven options where the course has six words. With nothing asked
// the course ends with "-4" and no CourseEnd.
TEST_F(QuizScenesTest, QuizzesThatCannotBePlayedArePassedOver) {
  BuiltIn().Define("UI/UIChallengeFindWord.xml", "<NoSuchComponent/>");
  BuiltIn().Define("UI/UIChallengeChooseWordLook.xml", R"(<Object anchor="fill"/>)");
  for (const char* name : {"pickit", "FindWord", "ChooseWordLook"}) AddQuiz(name);
  AddQuiz("PickIt", {{"option_count", 7}});
  Start();
  EXPECT_EQ(PlayToExit(), "-4") << "nothing has been asked";
  EXPECT_EQ(host.Count("CourseEnd"), 0);
  EXPECT_EQ(Logged("pickit no handle!!!"), 1);
  // "pickit" is missing here because a name without a handler never begins; the other three begin
  // and are closed properly.
  EXPECT_EQ(Reported(Code::ModuleEnd, "ModuleName"),
            (Texts{"FindWord", "ChooseWordLook", "PickIt"}));
  EXPECT_FALSE(Shown("UIChallengeChooseWordLook"));

  // The four failing quizzes stay in the course, so the new one is reached only if they are passed
  // over again. Nobody answers it: its five seconds run out and the report says 0.
  AddQuiz("PickIt");
  Start();
  AwaitShown("Exit");
  Play(1);
  EXPECT_EQ(Percentage(), "0");
  EXPECT_EQ(PlayToExit(), "0");
}

// If failing quizzes were drawn again until the time was up, the first run would last its full 60
// seconds; it has to give up before 30.
TEST_F(QuizScenesTest, TheRankingDoesntSpendItsMinuteOnWhatCannotBeAsked) {
  BuiltIn().Define("UI/UIChallengeFindWord.xml", "<NoSuchComponent/>");
  for (const char* name : {"pickit", "FindWord"}) AddQuiz(name);
  course["time_limit"] = 60;
  Start("8");
  EXPECT_EQ(PlayToExit(), "-4");
  EXPECT_LT(Now().time, 30);

  AddQuiz("PickIt");
  Start("8");
  AwaitQuestion();
  Skip();
  EXPECT_EQ(PlayToExit(), "0");
  // The list holds the starts of both runs, so a second failed draw within one run would bring the
  // count to 3.
  const Texts begun = Reported(Code::ModuleStart, "ModuleName");
  EXPECT_LE(std::ranges::count(begun, "FindWord"), 2) << "one may have been drawn at each start";
}

// Three codes for three failures: "-3" if the pictures cannot be fetched, "-4" if the course loads
// but leaves nothing to ask, "-2" if the JSON is no course at all.
TEST_F(QuizScenesTest, ACourseThatCannotBeHadEndsWithItsCode) {
  const Json whole = course;
  // Changing the text of the JSON reaches each address that ends in .png, at whatever depth it
  // stands. `whole` keeps the intact course for the next step.
  course = *ParseJson(Replace(WriteJson(course), ".png", "-gone.png"));
  Start();
  EXPECT_EQ(PlayToExit(), "-3");
  course = whole;
  AddQuiz("PickIt");
  // A number where an object belongs, and no pages: both sources of questions are gone, though
  // PickIt itself could be played.
  course["config"]["words"] = 1;
  course["config"].erase("book_pages");
  Start();
  EXPECT_EQ(PlayToExit(), "-4");
  course = Json::array();
  Start();
  EXPECT_EQ(PlayToExit(), "-2");
}

// Word 0 loses its picture, words 1 and 3 their voice, and word 2 only the content of its JSON
// file. Each quiz would ask six words, and drops those that lack what it needs: 5 for
// ChooseWordLook, 4 for ChooseWordListen and 5 for PickIt, 14 in all.
TEST_F(QuizScenesTest, AFewMissingFilesCostOnlyTheQuestionsThatCannotBeAnsweredWithout) {
  Json& words = course["config"]["words"];
  words["0"]["pic-cartoon-choose"] = "http://published.test/a/gone.png";
  words["1"]["normal_audio"] = "http://published.test/a/gone.wav";
  words["2"]["normal_json"] = Publish("a/empty", "");
  words["3"]["normal_audio"] = "";
  for (const char* name : {"ChooseWordLook", "ChooseWordListen", "PickIt"})
    AddQuiz(name, {{"challenge_times", 6}});
  Start();
  AwaitQuestion();
  WeeklyQuizBase& scene = *WeeklyQuizBase::Current();
  // Word 2 is still spoken without its JSON. Word 3 names no audio, which gives 0 and must not
  // bring a complaint about a null name.
  EXPECT_GT(scene.PlayWordNormal(&scene.WeeklyChallenge.config().words().at("2")), 0.2);
  EXPECT_EQ(scene.PlayWordNormal(&scene.WeeklyChallenge.config().words().at("3")), 0);
  EXPECT_EQ(Logged("name is null"), 0);
  for (int i = 0; i < 5 + 4 + 5; ++i) Answer(true);
  EXPECT_EQ(PlayToExit(), "0");
  // Word 0 is missed by the two quizzes with pictures, and words 1 and 3 by the one that is heard:
  // two lines of each sort.
  EXPECT_EQ(Logged("which has no picture"), 2);
  EXPECT_EQ(Logged("which has no voice"), 2);
  EXPECT_EQ(RightAndAsked(), (Texts{"14", "14"}));
}

TEST_F(QuizScenesTest, ARankingWithoutATimeLimitSaysSoInTheLog) {
  course.erase("time_limit");
  AddQuiz("PickIt");
  Start("8");
  EXPECT_EQ(PlayToExit(), "-4");
  // The score and the stars are reported even if no question was asked.
  EXPECT_EQ(Reported(Code::WrapEvent, "value"), (Texts{"0", "0"}));
  EXPECT_EQ(Logged("has no \"time_limit\""), 1);
}

// The second skip comes 0.2 seconds after the first, while FindWord is still leaving. It must
// neither end FindWord again nor use up PickIt, so each name appears once in ModuleEnd. The
// skipped question is not counted as asked.
TEST_F(QuizScenesTest, ASkipEndsItsQuizOnceAndLeavingTheReportIsNoBreak) {
  AddQuiz("FindWord", {{"challenge_times", 3}});
  AddQuiz("PickIt");
  Start();
  AwaitQuestion();
  Skip();
  Play(0.2);
  Skip();  // while the window leaves
  EXPECT_FALSE(Shown("FilldAuto"));
  Answer(true);
  AwaitShown("Exit");
  EXPECT_EQ(Reported(Code::ModuleEnd, "ModuleName"), (Texts{"FindWord", "PickIt"}));
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "1"}));

  Touch(Shown("bt_pause"));
  UIManager::TryGetUI<PausePanel>()->RetryLesson();
  EXPECT_EQ(PlayToExit(), "-6");
  EXPECT_EQ(Reports(Code::QuitLesson).size(), 1);
  ASSERT_EQ(host.Count("CourseEnd"), 1);
  // 2 is the code of a finished course. The child leaves from the report and the exit code is
  // "-6", but the course was over by then and is not told as a break, which would be 1.
  EXPECT_EQ(host.Heard("CourseEnd")[0].Int(0), 2);
}

TEST_F(QuizScenesTest, APauseStopsTheCountDownAndLeavingFromItBreaksTheCourseOff) {
  AddQuiz("PickIt");
  Start();
  AwaitQuestion();
  Touch(Shown("bt_pause"));
  // Four times the five seconds of the question, so a countdown that ran on would have reported an
  // answer by now.
  Play(20);
  EXPECT_TRUE(Reports(Code::ReviewPickIt).empty());
  UIManager::TryGetUI<PausePanel>()->RetryLesson();
  EXPECT_EQ(PlayToExit(), "-6");
  // Gives anything left over from the quiz time to report late; the checks below must still find
  // one break and no ModuleEnd.
  Play(20);

  EXPECT_EQ(host.Heard("CourseEnd").at(0).Int(0), 1);
  EXPECT_TRUE(Reports(Code::ModuleEnd).empty());
  EXPECT_EQ(AudioManager::S().BgmVolume, 1);  // the next course has its music
}

// The built-in panel is replaced by one that is no pause panel. The touch must then leave the quiz
// running: its time runs out and the course ends normally, where a pause without a panel would
// have no way back.
TEST_F(QuizScenesTest, WithoutThePausePanelThereIsNoPause) {
  BuiltIn().Define("UI/PausePanel.xml", "<Slip/>");
  AddQuiz("PickIt");
  Start();
  AwaitQuestion();
  Touch(Shown("bt_pause"));
  EXPECT_EQ(PlayToExit(), "0");
}

TEST_F(QuizScenesTest, WhatSoundedGoesOnAfterAPauseButNotInTheNextQuiz) {
  AddQuiz("PickIt");
  AddQuiz("PickIt");
  Start();
  AwaitShown("bt_start");
  const Ref<AudioSource> sound = AudioManager::S().PlaySoundEffect("get_star", 1, true);
  Skip();  // but no quiz has begun
  AwaitQuestion();
  // The first round resumes, and the check at the top of the second shows that the sound plays
  // again. The second round skips, after which the sound must be neither playing nor waiting to go
  // on.
  for (const char* wayOn : {"Resume", "Skip"}) {
    EXPECT_TRUE(sound->IsPlaying());
    Touch(Shown("bt_pause"));
    Play(0.5);
    EXPECT_TRUE(sound->IsPaused());
    Touch(Shown(wayOn));
  }
  EXPECT_FALSE(sound->IsPlaying() || sound->IsPaused());
}

TEST_F(QuizScenesTest, AReadingThatIsScoredDuringAPauseCountsAfterIt) {
  AddQuiz("WordSayIt");
  Start();
  SecondsUntil([this] { return standIn->microphone.Waiting(); });
  standIn->microphone.SayRight();
  Frames();  // until it is reported
  WeeklyQuizBase::Current()->Pause();
  Frames(300);
  // The score has had 300 frames to arrive, but the quiz takes no result while it is paused. It
  // counts after Resume, without the child reading again.
  EXPECT_TRUE(WeeklyQuizBase::Current()->Result.empty());
  Touch(Shown("Resume"));
  AwaitShown("Exit");
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "1"}));
}

TEST_F(QuizScenesTest, AChildWhoHadNotBegunToReadIsAskedAgainAfterAPause) {
  AddQuiz("WordSayIt");
  Start();
  SecondsUntil([this] { return standIn->microphone.Waiting(); });
  Play(2.5);
  Touch(Shown("bt_pause"));
  Frames(300);
  // Here nothing has been said yet, so the pause lets go of the microphone and Resume has to open
  // it once more. The question still counts only once.
  EXPECT_FALSE(standIn->microphone.Waiting());
  Touch(Shown("Resume"));
  SecondsUntil([this] { return standIn->microphone.Waiting(); });
  standIn->microphone.SayRight();
  AwaitShown("Exit");
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "1"}));
}

TEST_F(QuizScenesTest, TheMusicIsOffUntilTheChildWantsItAndSilentWhileSheReads) {
  AddQuiz("PickIt");
  AddQuiz("WordSayIt");
  AddQuiz("ReadText");
  Start();
  AwaitQuestion();
  EXPECT_FALSE(MusicIsHeard());
  Touch(Shown("BgOff"));
  EXPECT_TRUE(MusicIsHeard());
  // The stored value is 0 while the music is on. The default of -1 would show that nothing had
  // been stored.
  EXPECT_EQ(Prefs().GetInt("KEY_ENABLE_QUIZ_BG", -1), 0);

  SecondsUntil([this] { return host.Count("Eval") == 1; });
  EXPECT_FALSE(MusicIsHeard());
  // The skip falls in the middle of a recording, which has to be stopped, and the music the child
  // chose comes back with it.
  const int stopsBefore = host.Count("StopRecord");
  Skip();
  EXPECT_GT(host.Count("StopRecord"), stopsBefore);
  EXPECT_TRUE(MusicIsHeard());

  SecondsUntil([this] { return host.Count("Eval") == 2; });
  // Now the music is switched off during the reading, when it is silent anyway. The choice shows
  // only afterwards: the result appears and no music returns.
  Touch(Shown("BgOff"));
  SecondsUntil([] { return Shown("result_spine"); });
  EXPECT_FALSE(MusicIsHeard());
}

TEST_F(QuizScenesTest, TheStartButtonCutsTheGreetingShortAndAGuideIsHeardOnce) {
  for (const char* name : {"FindWord", "PickIt", "FindWord"}) AddQuiz(name);
  Start();
  SecondsUntil([] { return Shown("ZibboVoice"); });
  Touch(Shown("bt_start"));
  EXPECT_LT(SecondsUntil([this] { return !Reports(Code::ModuleStart).empty(); }), 0.6);

  std::vector<size_t> guided;
  for (size_t quiz = 0; quiz < 3; ++quiz) {
    // Waits for whichever comes first, the guide or the question. Answer() then waits for the
    // question itself, so a guide is heard to its end.
    SecondsUntil([] { return Shown("ZibboVoice") || !Offered().empty(); });
    if (Shown("ZibboVoice")) guided.push_back(quiz);
    Answer(true);
  }
  // FindWord is guided in quiz 0 and not again in quiz 2; PickIt, in between, has no guide.
  EXPECT_EQ(guided, std::vector<size_t>{0});
}

}  // namespace
}  // namespace nimbra

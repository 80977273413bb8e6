/*
 * Runs quizzes of many kinds in a staged app and checks the options offered, the answer time, the
 * marks on the rows and the reports to the host. A test first edits the course data and adds its
 * quizzes, then calls Start and drives the questions by waiting, touching or answering. Many end
 * by playing to the exit and comparing the right answers with the questions asked. The fixture's
 * helpers read the screen afresh on each call, so a result holds only for that moment. Tests of
 * reading aloud replace the host's Eval and send the score themselves.
 */
#include "engine/core/Assets.h"
#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Preferences.h"
#include "nimbra/challenge/windows/QuizRow.h"
#include "nimbra/framework/Const.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "tests/nimbra/challenge/QuizTest.h"

namespace nimbra {
namespace {

class QuizKindsTest : public QuizTest {
 protected:
  static bool Speaks() { return AudioManager::S().TeacherVoice().IsPlaying(); }
  static std::vector<QuizRow*> Rows() {
    return UIManager::S().object->FindAllBelow<QuizRow>(Among::Shown);
  }
  // A row is judged by the last of its pictures, or by the face of its button if it has none; full
  // alpha means that it hasn't paled.
  static int BrightRows() {
    return std::ranges::count_if(Rows(), [](const QuizRow* row) {
      const std::vector<RawImage*> pictures = row->object->FindAllBelow<RawImage>();
      const Graphic* face = row->button->Get<Image>();
      return (pictures.empty() ? face : pictures.back())->color.a == 1;
    });
  }
  // Of the pictures that have paled, the right one less than the others.
  static int ClearerRows() {
    // The clearer row is recognised by having exactly two pictures shown.
    return std::ranges::count_if(Rows(), [](const QuizRow* row) {
      return row->object->FindAllBelow<RawImage>(Among::Shown).size() == 2;
    });
  }
  static bool IsJudged() {
    return Shown("tick") || Shown("sad") || Shown("Result") || Shown("Incorrect");
  }
  static Texts OptionTexts() {
    Texts texts;
    for (const QuizRow* row : Rows()) texts.push_back(row->object->FindBelow<Text>()->GetText());
    // Sorted, so that expectations don't depend on the order in which the options were dealt.
    std::ranges::sort(texts);
    return texts;
  }
  // Gives the first words these texts and erases the rest: with six words and two texts, keys 5 to
  // 2 go and keys 1 and 0 are rewritten. Texts beyond the number of words are ignored, as no word
  // is added.
  void SetWordTexts(const Texts& texts) {
    Json& words = course["config"]["words"];
    for (size_t i = words.size(); i-- > 0;) {
      const std::string key = std::to_string(i);
      // The casts to void give both branches one type, which the conditional operator needs.
      i < texts.size() ? void(words[key]["word"] = texts[i]) : void(words.erase(key));
    }
  }
  // Answers the open recording.
  void Score(const std::string& score) {
    host.Send("EvalReturn", WriteJson({{"all", score}, {"status", "0"}, {"finished", "1"}}));
  }
};

TEST_F(QuizKindsTest, EachKindKeepsItsOptionsItsTimeAndItsWayWithATimeOut) {
  struct Case {
    const char* name;
    // What the quiz is given, as against what it makes of it below. With zeros PickIt still offers
    // four options for 10 seconds. Other numbers may be changed too: ChooseWordListen turns 1
    // option into 3, ChooseWordLook turns 9 into 6, and ChoosePicLook keeps 10 seconds although it
    // is given 2.
    int optionCount, timeLimit;
    size_t options;
    double seconds;
    Code report;
    const char* chosen;
    // Rows that are still at full alpha after the time has run out.
    int bright;
    bool saidAgain;
  };
  // clang-format off
  const Case cases[] = {
      {"PickIt",                 0, 0, 4, 10, Code::ReviewPickIt,     "TimeOut", 0, true},
      {"ChooseCardLook",         0, 0, 1, 0,  Code::ReviewPickIt,     "TimeOut", 0, true},
      {"ChooseWordListen",       1, 0, 3, 10, Code::ReviewMatchIt,    "TimeOut", 1, true},
      {"MatchIt",                0, 0, 2, 10, Code::ReviewMatchIt,    "TimeOut", 1, true},
      {"ChooseWordLook",         9, 2, 6, 2,  Code::ReviewMatchIt,    "TimeOut", 1, true},
      {"ChooseInitailLook",      5, 2, 5, 2,  Code::ReviewPickIt,     "",        0, false},
      {"ChooseWordSoundLook",    2, 3, 2, 3,  Code::ReviewMatchIt,    "TimeOut", 1, true},
      {"ChooseTextSoundLookPic", 9, 3, 5, 3,  Code::ReviewReadPickIt, "TimeOut", 1, true},
      {"ChoosePicLook",          0, 2, 3, 10, Code::ReviewReadPickIt, "TimeOut", 0, true},
      {"ChooseTextLook",         2, 4, 2, 4,  Code::ReviewReadPickIt, "TimeOut", 1, true},
  };
  // clang-format on
  for (const Case& each : cases)
    AddQuiz(each.name, {{"option_count", each.optionCount},
                        {"time_limit", each.timeLimit},
                        {"challenge_times", 2}});
  Start();

  // Each quiz asks twice, so questions 0 and 1 belong to the first case, 2 and 3 to the second,
  // and so on up to 19.
  for (int question = 0; question < 2 * std::ssize(cases); ++question) {
    const Case& each = cases[question / 2];
    SCOPED_TRACE(each.name);
    EXPECT_EQ(AwaitQuestion().size(), each.options);
    EXPECT_FALSE(IsJudged());
    // Several kinds share a report code, so only the growth of the count shows that this question
    // was reported once.
    const size_t before = Reports(each.report).size();
    EXPECT_NEAR(SecondsUntil([] { return Offered().empty(); }), each.seconds, 0.1);
    ASSERT_EQ(Reports(each.report).size(), before + 1);
    EXPECT_EQ(Reported(each.report, "Word").back(), each.chosen);
    EXPECT_TRUE(Shown("TimeOut"));
    // The std::string makes this a comparison of text; two plain char pointers would be compared
    // by address.
    EXPECT_EQ(IsJudged(), each.name != std::string("ChooseInitailLook")) << "a letter has no mark";
    EXPECT_EQ(BrightRows(), each.bright);
    // Kinds whose rows hold no picture have no clearer row to show.
    EXPECT_EQ(ClearerRows(), Rows()[0]->object->FindBelow<RawImage>() ? 1 : 0);
    EXPECT_EQ(Speaks(), each.saidAgain);
  }
}

TEST_F(QuizKindsTest, WordsAreTimedFromBeforeTheDealAndCardsFromTheAnswerTime) {
  AddQuiz("PickIt");
  AddQuiz("MatchIt");
  AddQuiz("ReadPickIt");
  Start();
  for (int i = 0; i < 3; ++i) Answer(true);

  const auto time = [this](Code code, size_t index, const char* key) {
    return DoubleOf(Member(Reports(code).at(index), key));
  };
  EXPECT_EQ(time(Code::ReviewPickIt, 0, "StartTime"), time(Code::WordInfo, 0, "Time"));
  // Index 1 is the word of the second quiz, as the first quiz has reported index 0. The answer's
  // start time lies 500 to 700 before that report.
  EXPECT_NEAR(time(Code::WordInfo, 1, "Time") - time(Code::ReviewMatchIt, 0, "StartTime"), 600,
              100);
  // Here the order is reversed: the page is reported first, and the answer's clock starts more
  // than 1500 later.
  EXPECT_GT(time(Code::ReviewReadPickIt, 0, "StartTime") - time(Code::PageStart, 0, "Time"), 1500);
}

TEST_F(QuizKindsTest, OnlyTheFirstTapInTheAnswerTimeCounts) {
  AddQuiz("ChooseTextListen");
  Start();
  SecondsUntil([] { return Speaks(); });
  // Tapped while the voice is still speaking, which is too early to count.
  Touch(Rows().at(0)->button);
  Answer(false);
  // One of these rows is the right one, but the wrong answer has been given already; the result
  // stays at 0 right of 1 asked.
  for (const QuizRow* row : Rows()) Touch(row->button);
  EXPECT_EQ(PlayToExit(), "0");

  ASSERT_EQ(Reports(Code::ReviewReadPickIt).size(), 1);
  EXPECT_NE(Reported(Code::ReviewReadPickIt, "Word"),
            Reported(Code::ReviewReadPickIt, "TargetWord"));
  EXPECT_EQ(RightAndAsked(), (Texts{"0", "1"}));
}

TEST_F(QuizKindsTest, ThinContentGivesFewerQuestionsAndNeverTwoRightOptions) {
  SetWordTexts({"dog", "", "cat", "cat"});
  course["config"]["words"]["3"]["normal_json"] = "";
  Json& pages = course["config"]["book_pages"];
  pages["1"]["skip"] = true;
  pages["2"]["line"] = "...";  // nothing to read
  pages["3"]["group_id"] = "another book";
  AddQuiz("ChooseCardListen");  // needs four words
  AddQuiz("ChooseWordListen", {{"challenge_times", 9}});
  AddQuiz("ChooseTextLook", {{"challenge_times", 9}});
  Start();

  // Three questions come instead of nine. When "cat" is asked, the other "cat" is left out because
  // it would be right as well; when "dog" is asked, both may be offered.
  for (const Texts& options : {Texts{"cat", "dog"}, {"cat", "dog"}, {"cat", "cat", "dog"}}) {
    AwaitQuestion();
    EXPECT_EQ(OptionTexts(), options);
    Answer(true);
  }
  // A multiset, so that the order in which the pages are asked doesn't matter.
  std::multiset<size_t> pageOptions;
  for (int i = 0; i < 3; ++i) {
    pageOptions.insert(AwaitQuestion().size());
    Answer(true);
  }
  EXPECT_EQ(pageOptions, (std::multiset<size_t>{1, 2, 2}));
  EXPECT_EQ(PlayToExit(), "0");
  // Three words and three pages; the card quiz has too few words and adds no question.
  EXPECT_EQ(RightAndAsked(), (Texts{"6", "6"}));
}

TEST_F(QuizKindsTest, NothingIsOfferedThatIsAsRightAsTheAnswer) {
  const struct {
    const char* kind;
    size_t ofOnePicture;  // options, where four words or pages have the same picture
  } cases[] = {
      {"PickIt", 1},
      {"ChooseCardListen", 1},
      {"ChooseCardLook", 1},
      {"FindWord", 4},
      {"MatchIt", 1},
      {"ChooseWordLook", 1},
      {"ChooseWordListen", 4},
      {"ChooseWordSoundLook", 1},
      {"ChooseWordSoundLookText", 4},
      {"ReadPickIt", 1},
      {"ChoosePicLook", 1},
      {"ChoosePicListen", 1},
      {"ChooseTextLookListen", 1},
      {"ChooseTextListen", 4},
      {"ChooseTextSoundLookPic", 1},
      {"ChooseTextSoundLookText", 4},
  };
  for (const auto& each : cases) AddQuiz(each.kind, {{"option_count", 4}});
  course["config"]["book_pages"].erase("5");
  const Json content = course;

  for (const bool readAlike : {true, false}) {
    // Each round begins with the untouched content, since the edits below erase words and
    // overwrite lines and pictures for good.
    course = content;
    // The first set differs only in case and punctuation, so every kind is left with a single
    // option. The second set reads differently, and there the shared picture decides.
    SetWordTexts(readAlike ? Texts{"A", "a", "A!", "a."} : Texts{"cat", "dog", "pig", "cow"});
    if (readAlike) {
      for (Json& page : course["config"]["book_pages"]) page["line"] = "Run, rabbit,\nrun!";
      course["config"]["book_pages"]["1"]["line"] = "Run! Rabbit, run!";
    } else {
      // Refers to the saved copy, so it isn't touched while the words and pages of the course are
      // being overwritten.
      const Json& picture = content["config"]["words"]["0"]["pic-cartoon-choose"];
      for (Json& word : course["config"]["words"]) word["pic-cartoon-choose"] = picture;
      for (Json& page : course["config"]["book_pages"]) page["pic"] = picture;
    }
    Start();
    for (const auto& each : cases) {
      SCOPED_TRACE(Format("{0} {1}", each.kind, readAlike));
      EXPECT_EQ(AwaitQuestion().size(), readAlike ? 1 : each.ofOnePicture);
      Skip();
    }
    EXPECT_EQ(PlayToExit(), "0");
  }
}

TEST_F(QuizKindsTest, AWordWithoutItsPictureCountsAmongThoseThatAQuizNeeds) {
  SetWordTexts({"cat", "dog", "pig", "cow"});
  course["config"]["words"]["2"]["pic-cartoon-choose"] = "";
  AddQuiz("ChooseCardListen", {{"challenge_times", 4}, {"option_count", 4}});
  AddQuiz("ChooseCardLook", {{"option_count", 4}});
  Start();
  // Four options were asked for, but the word without a picture can't be one. The quiz that needs
  // four words runs all the same.
  EXPECT_EQ(AwaitQuestion().size(), 3);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(RightAndAsked(), (Texts{"4", "4"}));
}

TEST_F(QuizKindsTest, ASoundQuizWritesALineInOneRowAndPlaysWithoutTheBoardsThatItMayLeaveOut) {
  const std::string screen = "UI/UIChallengeChooseTextSoundLook.xml";
  const std::string text = ReadFile(Stage::Current().Options().resources / screen).value();
  for (Json& page : course["config"]["book_pages"]) page["line"] = "a big cow\r\nand a pig";
  AddQuiz("ChooseTextSoundLookText", {{"challenge_times", 2}});
  for (const bool whole : {true, false}) {
    // The second round plays the same screen without the attributes that name its text board and
    // its picture frame.
    if (!whole) {
      BuiltIn().Define(screen, Replace(Replace(text, R"(textBoard="TextRoot" text="WordText")", ""),
                                       R"(pictureFrame="PicRoot" picture="RawImage")", ""));
    }
    Start();
    AwaitQuestion();
    // The line break, written as \r\n, has become one space. Only the whole screen has a text
    // board to read this from.
    if (whole) EXPECT_EQ(TextOfShown("WordText"), "a big cow and a pig");
    Seat(ChildKind::Right);
    EXPECT_EQ(PlayToExit(), "0");
    EXPECT_EQ(RightAndAsked(), (Texts{"2", "2"}));
    // Otherwise the calls of the first round would still be on record when the second one is
    // judged.
    host.calls.clear();
  }
}

TEST_F(QuizKindsTest, AFirstLetterIsOfferedOnceAndWhole) {
  SetWordTexts({"éclair", "Apple"});
  AddQuiz("ChooseInitailLook", {{"challenge_times", 2}, {"option_count", 30}});
  Start();

  // Of the 30 options asked for, 26 are offered, one for each letter of the alphabet.
  EXPECT_EQ(AwaitQuestion().size(), 26);
  for (const std::string& letter : OptionTexts())
    EXPECT_EQ(letter, ToUpper(letter)) << "a capital among small letters is the answer";
  EXPECT_EQ(TextOfShown("lb_text"), "_ p p l e");
  Answer(true);
  EXPECT_EQ(TextOfShown("lb_text"), "<color=#22C0FF>A</color> p p l e");
  AwaitQuestion();
  // The letter takes two bytes in UTF-8, so cutting off one byte would break it. It sorts last
  // because its bytes rank above those of the plain letters.
  EXPECT_EQ(OptionTexts().back(), "é");
  Answer(false);

  // Words are reported in small letters, and the wrong pick leaves an empty one.
  EXPECT_EQ(Reported(Code::ReviewPickIt, "Word"), (Texts{"apple", ""}));
  EXPECT_EQ(Reported(Code::ReviewPickIt, "TargetWord"), (Texts{"apple", "éclair"}));
}

TEST_F(QuizKindsTest, NoLetterIsOfferedThatSoundsLikeTheFirstOne) {
  // For each word, the letters that may not appear beside the right one; the word's own first
  // letter is listed too and taken out later.
  const std::map<std::string, std::string> soundalikes{{"Cat", "ckqs"},  {"kite", "kcq"},
                                                       {"sun", "sc"},    {"jam", "jg"},
                                                       {"knee", "kcqn"}, {"eleven", "ei"}};
  Texts words;
  for (const auto& [word, letters] : soundalikes) words.push_back(word);
  SetWordTexts(words);
  AddQuiz("ChooseInitailListen", {{"challenge_times", 6}, {"option_count", 30}});
  Start();

  for (size_t question = 1; question <= words.size(); ++question) {
    AwaitQuestion();
    // The words may be asked in any order, so the latest report tells which one this is.
    const std::string asked = Reported(Code::WordInfo, "Word").back();
    SCOPED_TRACE(asked);
    std::string absent = "abcdefghijklmnopqrstuvwxyz";
    const std::string offered = ToLower(Join(OptionTexts(), ""));
    std::erase_if(absent, [&](char c) { return Contains(offered, std::string(1, c)); });
    std::string expected = soundalikes.at(asked);
    // The answer is on offer and so can't be absent. For "Cat" the list "ckqs" becomes "kqs".
    std::erase(expected, ToLower(asked).front());  // the answer itself
    // The absent letters are in alphabetical order, so the expected ones must be as well: "kcqn"
    // for "knee" ends up as "cqn".
    std::ranges::sort(expected);
    EXPECT_EQ(absent, expected);
    Answer(true);
  }
}

TEST_F(QuizKindsTest, ASoundCountsOnlyOnceItIsConfirmed) {
  AddQuiz("ChooseWordSoundLookText", {{"challenge_times", 2}});
  Start();
  AwaitQuestion();
  EXPECT_FALSE(Shown("bt_ok"));
  Answer(false);
  EXPECT_TRUE(Speaks());
  Answer(true);
  // The choice was changed from a wrong sound to the right one before this, and only the last
  // choice is reported.
  Touch(Shown("bt_ok"));

  AwaitQuestion();
  EXPECT_FALSE(Shown("bt_ok"));
  // Chosen but not confirmed, so the second report says "TimeOut" although the sound was right.
  Answer(true);
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(Reported(Code::ReviewMatchIt, "Word"), (Texts{"monkey", "TimeOut"}));
}

TEST_F(QuizKindsTest, APageCanBeZoomedAndThePlayButtonWaitsForItsSound) {
  AddQuiz("ReadPickIt");
  Start();
  AwaitQuestion();
  Touch(Shown("Play"));
  Play(0.5);
  // A second tap while the sound plays must not start it again; a fresh start would put the
  // voice's time back near zero.
  Touch(Shown("Play"));
  EXPECT_GT(AudioManager::S().TeacherVoice().Time(), 0.5);

  Touch(Shown("ZoonIn"));
  // While a page is zoomed, its row is the only one shown.
  ASSERT_EQ(Rows().size(), 1);
  EXPECT_NEAR(Rows()[0]->object->Size().x, 864, 1);
  Play(0.3);
  Shot("zoomed");
  Touch(Shown("ZoonOut"));
  EXPECT_EQ(Rows().size(), 3);
  Touch(Shown("ZoonIn"));
  // Tapping the zoomed page both closes the zoom and gives the answer, hence the single report.
  Touch(Rows()[0]->button);
  EXPECT_EQ(Rows().size(), 3);
  EXPECT_EQ(Reports(Code::ReviewReadPickIt).size(), 1);
}

TEST_F(QuizKindsTest, AReadingMustBeatThePassMarkAndIsUncoveredEitherWay) {
  // The host stays silent, so the test decides when a score arrives and what it is.
  host.On("Eval", [](const HostCall&) {});
  AddQuiz("ReadCoveredWord", {{"challenge_times", 2}});
  Start();
  // The mark is 0.4 and has to be exceeded: the first score fails, the second just passes.
  for (int asked = 1; const std::string score : {"0.4", "0.41"}) {
    SecondsUntil([&] { return host.Count("Eval") == asked; });
    EXPECT_FALSE(Shown("CardParent"));
    Score(score);
    SecondsUntil([] { return Shown("CardParent"); });
    Play(0.4);
    // The voice speaks only after the failed reading. The increment also moves the count on to the
    // next question.
    EXPECT_EQ(Speaks(), asked++ == 1);
  }
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "2"}));
  EXPECT_EQ(Reports(Code::Eval).size(), 2);
}

TEST_F(QuizKindsTest, AReadingIsScoredAtTheLevelThatWasChosenInALesson) {
  Prefs().SetInt(Const::EVAL_LV_PLAYERPRF_STR, -1);
  host.On("Eval", [](const HostCall&) {});
  AddQuiz("ReadWord");
  Start();
  SecondsUntil([&] { return host.Count("Eval") == 1; });
  // Passes at the chosen level, though it lies below the 0.4 that fails in the test above.
  Score("0.35");
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "1"}));
}

TEST_F(QuizKindsTest, ALongLineIsHeardToItsEnd) {
  host.On("Eval", [](const HostCall&) {});
  for (Json& page : course["config"]["book_pages"])
    page["line"] = "The cow and the pig and the hen and the dog and the cat went to the big pond.";
  AddQuiz("ReadText", {{"time_limit", 3}});
  Start();
  SecondsUntil([&] { return host.Count("Eval") == 1; });
  // Far longer than the limit of 3 given above, yet the score sent afterwards still counts as
  // right.
  Play(17);
  Score("0.9");
  EXPECT_EQ(PlayToExit(), "0");
  EXPECT_EQ(RightAndAsked(), (Texts{"1", "1"}));
}

TEST_F(QuizKindsTest, TheMicrophoneNeverOpensOnTheTeachersVoice) {
  using State = RecordManager::State;
  const auto state = [] { return RecordManager::S().CurrentState(); };
  int asked = 0;
  host.On("Eval", [&](const HostCall&) {
    ++asked;
    // Checked inside the handler, so it covers every recording at the moment it is asked for.
    EXPECT_FALSE(Speaks());
  });
  AddQuiz("ReadText", {{"challenge_times", 3}, {"session_version", "L0"}});
  Start();

  // The play button is tapped while the card comes in, during the notice, and while recording.
  for (const State moment : {State::Idle, State::Notice, State::WaitingForSpeech}) {
    AwaitShown("Bt_read");
    SecondsUntil([&] { return state() == moment; });
    Touch(Shown("Bt_read"));
    EXPECT_TRUE(Speaks());
    EXPECT_FALSE(Shown("Bt_read"));
    Play(0.6);
    Shot("listening");
    // Read after the tap, so that the wait below ends only with a new recording and not with one
    // opened earlier.
    const int before = asked;
    SecondsUntil([] { return !Speaks(); });
    // More than 1.5 seconds pass between the end of the voice and the next recording.
    EXPECT_GT(SecondsUntil([&] { return asked > before; }), 1.5);
    Score("0.9");
  }
  EXPECT_EQ(PlayToExit(), "0");
  // One recording for each of the three questions, and one more for the last, whose first
  // recording was already open when the button was tapped.
  EXPECT_EQ(asked, 4);
  EXPECT_EQ(RightAndAsked(), (Texts{"3", "3"}));
}

}  // namespace
}  // namespace nimbra

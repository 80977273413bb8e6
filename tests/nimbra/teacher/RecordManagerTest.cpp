/*
 * Drives the recorder through its states against a scripted host, from the notice before a
 * question to the score or text that answers it. Ask starts a question, Host sends a message and
 * lets frames pass, and the callbacks write to scores and told, which the tests then read. Reach
 * brings the recorder to a chosen state and clears the scores and the host's calls. The recorder
 * and the constants are singletons, so a test has to set up the state it depends on. The last
 * tests cover clearing folders, capturing the screen and writing sound files.
 */
#include <gmock/gmock.h>

#include "engine/draw/PictureFile.h"
#include "engine/io/Files.h"
#include "engine/media/AudioClip.h"
#include "nimbra/framework/Const.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/teacher/brain/BrainExtends.h"
#include "nimbra/teacher/brain/EvalInput.h"
#include "nimbra/teacher/speech/RecordManager.h"
#include "nimbra/teacher/speech/RecordUtils.h"
#include "tests/nimbra/teacher/TestClassroom.h"
#include "tests/stage/engine/MediaFiles.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using State = RecordManager::State;
using enum State;

// The thresholds come partly as strings and partly as numbers, and p_threshold_3 is absent; the
// first test checks what becomes of each.
constexpr char kFinal[] =
    R"({"finished":1,"all":0.5,"status":0,"details":"cat:0.5","phonemes":"k:1",
  "version":{"threshold_2":"0.3","threshold_3":0.8,"p_threshold_2":0.2}})";
// Here finished is a string, in the final answer a number; both forms have to be understood.
constexpr char kPartial[] = R"({"finished":"0","details":"cat:0.1"})";
constexpr int kEvalReport = 21, kErrorReport = 301;

class RecordManagerTest : public SystemTest {
 protected:
  // Replaces any start, stop and partial callbacks in the options, so that told keeps the order of
  // all three.
  void Ask(const std::string& text = "cat", RecordOptions options = {}) {
    options.onStart = {this, [this] { told.push_back("start"); }};
    options.onStop = {this, [this] { told.push_back("stop"); }};
    options.onPartial = {this, [this](const std::string& details) { told.push_back(details); }};
    records.StartEvalRecord(OnScore(), text, options);
  }
  Callback<float> OnScore() {
    return {this, [this](float score) { scores.push_back(score); }};
  }
  void Host(const std::string& message, const std::string& text = "0") {
    host.Send(message, text);
    Frames();
  }
  // Gives up after 30 s, so longer waits have to call the base version with a limit of their own.
  double SecondsUntil(State state) {
    return SystemTest::SecondsUntil([&] { return records.CurrentState() == state; }, 30);
  }
  // Walks up through the states one by one and so relies on the order of the State values.
  // Cancelling first keeps an earlier question from answering into this one. told is not cleared,
  // so tests that read it after several rounds do that themselves.
  void Reach(State state) {
    records.CancelRecord();
    if (state >= Notice) Ask();
    if (state >= WaitingForSpeech) SecondsUntil(WaitingForSpeech);
    if (state >= Recording) Host("DidDetectedSpeechStarted");
    if (state >= AwaitingResult) records.EndRecording();
    ASSERT_EQ(records.CurrentState(), state);
    scores.clear();
    host.calls.clear();
  }
  // Counts since host.calls was last cleared, by the event's first argument.
  int Reports(int id) const {
    return std::ranges::count(host.Heard("RecordNimbraEvent"), id,
                              [](const HostCall& call) { return call.Int(0); });
  }

  TestClassroom room;
  RecordManager& records = RecordManager::S();
  std::vector<float> scores;
  std::vector<std::string> told;
};

TEST_F(RecordManagerTest, AnAnswerFromTheNoticeToItsScore) {
  Ask("Don't go, well-known Cat!", {.fileName = "Read/Word_0", .keywords = R"(["cat"])"});
  // The notice state lasts twice as long as the notice sound.
  EXPECT_NEAR(SecondsUntil(WaitingForSpeech),
              2 * AudioClip::Load(BuiltIn(), "Sound/RecordNotice")->Length(), 0.04);
  const std::string file = UserDataManager::S().SavePath() + "/Read/Word_0.wav";
  // The text reaches the host in lower case, without the apostrophe, and with each run of other
  // marks and spaces turned into one space. That is why the final "!" leaves a space at the end.
  EXPECT_THAT(host.Heard("Eval"),
              ElementsAre(HostCall{"Eval", {"dont go well known cat ", file, 1, R"(["cat"])"}}));

  Host("DidStartRecording");
  EXPECT_TRUE(room.microphone);
  EXPECT_EQ(room.bar, 7);
  Host("DidDetectedSpeechStarted");
  Host("EvalReturn", kPartial);
  Host("DidStopRecording");
  EXPECT_FALSE(room.microphone);
  // A repeated stop must not call onStop again: told holds a single "stop" below.
  Host("DidStopRecording");
  // Set to a value that the answer has to replace, so that the 0.6 expected below cannot be a
  // leftover.
  Const::S().P_THRESHOLD3 = 0.9f;
  Host("EvalReturn", kFinal);

  EXPECT_THAT(told, ElementsAre("start", "cat:0.1", "stop"));
  EXPECT_THAT(scores, ElementsAre(0.5f));
  EXPECT_EQ(records.ReturnedString + " " + records.PhonemesString, "cat:0.5 k:1");
  EXPECT_EQ(EvalInput::S().EvalResult, kFinal);
  const Const& marks = Const::S();
  // The answer's 0.3 and 0.8 are taken over. Of the other pair it names only p_threshold_2, as
  // 0.2, and the expected values are 0.4 and 0.6, so neither that 0.2 nor the 0.9 set above
  // remains.
  EXPECT_THAT(
      (std::array{marks.RIGHT_SCORE, marks.THRESHOLD3, marks.P_THRESHOLD2, marks.P_THRESHOLD3}),
      ElementsAre(0.3f, 0.8f, 0.4f, 0.6f));
}

// After each event the host falls silent: `answers` are all that ever come, 0 being a time-out.
TEST_F(RecordManagerTest, EveryEventInEveryState) {
  // next is the state right after the event, answers are the scores that have come in 20 s later.
  struct Outcome {
    State next;
    std::vector<float> answers;
  };
  struct Row {
    const char* name;
    std::function<void()> event;
    std::array<Outcome, 5> from;  // Idle, Notice, WaitingForSpeech, Recording, AwaitingResult
  };
  const auto hears = [this](std::string message, std::string text = "0") {
    return [=, this] { Host(message, text); };
  };
  const Outcome idle{Idle}, notice{Notice, {0}}, waiting{WaitingForSpeech, {0}},
      recording{Recording, {0}}, awaiting{AwaitingResult, {0}}, scored{Idle, {0.5f}},
      zero{Idle, {0}}, held{Held, {0}};
  // Shows how the two ways of dropping a question differ: after StopRecord a final answer still
  // brings its 0.5, after CancelRecord it brings nothing.
  const auto thenFinal = [this](void (RecordManager::*drop)()) {
    return [=, this] { (records.*drop)(), Host("EvalReturn", kFinal); };
  };
  // No frame passes in here, so the "away, final" row can deliver its answer before the recorder's
  // next frame. A child who was already recording is then scored, whereas the "away" row lets
  // frames pass and finds the same question held.
  const auto callComes = [this] {
    for (const bool away : {true, false}) stage->backgroundChanged(away);
    records.PauseRecording();
  };
  // clang-format off
  const Row rows[] = {
    {"start",          [this] { Ask(); },                  {notice, notice, waiting,   notice,    notice}},
    {"host starts",    hears("DidStartRecording"),         {idle,   notice, waiting,   recording, awaiting}},
    {"speech",         hears("DidDetectedSpeechStarted"),  {idle,   notice, recording, recording, awaiting}},
    {"host stops",     hears("DidStopRecording"),          {idle,   notice, waiting,   awaiting,  awaiting}},
    {"end",            [this] { records.EndRecording(); }, {idle,   notice, awaiting,  awaiting,  awaiting}},
    {"partial",        hears("EvalReturn", kPartial),      {idle,   notice, waiting,   recording, awaiting}},
    {"final",          hears("EvalReturn", kFinal),        {idle,   notice, scored,    scored,    scored}},
    {"nonsense",       hears("EvalReturn", "<html>"),      {idle,   notice, zero,      zero,      zero}},
    {"other kind",     hears("AsrReturn", "{}"),           {idle,   notice, waiting,   recording, awaiting}},
    {"pause",          [this] { records.PauseRecording(); }, {idle, notice, held,      awaiting,  awaiting}},
    {"away",           [=, this] { callComes(), Frames(); },     {idle,   notice, held,      held,      held}},
    {"away, final",    [=, this] { callComes(), Host("EvalReturn", kFinal); }, {idle, notice, held, scored, scored}},
    {"stop",           [this] { records.StopRecord(); },   {idle,   idle,   idle,      idle,      idle}},
    {"stop, final",    thenFinal(&RecordManager::StopRecord),   {idle, idle, scored,   scored,    scored}},
    {"cancel, final",  thenFinal(&RecordManager::CancelRecord), {idle, idle, idle,     idle,      idle}},
  };
  // clang-format on
  for (const Row& row : rows) {
    // Covers the five states a question passes through in order; Held occurs only as an outcome.
    for (int state = 0; state < 5; ++state) {
      SCOPED_TRACE(Format("{0} in state {1}", row.name, state));
      Reach(static_cast<State>(state));
      row.event();
      EXPECT_EQ(records.CurrentState(), row.from[state].next);
      // Long enough for any question still open to time out, so that the recorder must be idle
      // again.
      Play(20);
      EXPECT_EQ(records.CurrentState(), Idle);
      EXPECT_EQ(scores, row.from[state].answers);
      // The comparison stands for 1 or 0: a question still open after the event ends in one error
      // report. Nonsense from the host also scores 0 but closes the question at once, without such
      // a report.
      EXPECT_EQ(Reports(kErrorReport), row.from[state].next != Idle);
    }
  }
}

TEST_F(RecordManagerTest, ASilentHostIsDrivenByTheLimits) {
  struct Case {
    const char* text;
    bool filmRunsOn;
    double listens, waits;
    const char* details;
  };
  for (const Case& c :
       {Case{"cat", false, 3.5, 3, "cat:1"},
        {"Good job!", true, 4, 1, "Good:1,job:1"},
        {"I don't see a red cat", false, 8, 3, "I:1,don't:1,see:1,a:1,red:1,cat:1"}}) {
    SCOPED_TRACE(c.text);
    Reach(Idle);
    room.module.filmRunsOn = c.filmRunsOn;
    // With a silent host the recorder forces the start after 1.5 s, ends the listening after the
    // listens time and gives up after the waits time.
    Ask(c.text, {.forceStartTime = 1.5f});
    SecondsUntil(WaitingForSpeech);
    Play(1);
    Host("DidStartRecording");  // the wait counts from here
    // One second has already passed in this state, yet the full 1.5 s are still to come, not 0.5.
    EXPECT_NEAR(SecondsUntil(Recording), 1.5, 0.07);
    // While time stands still the listening limit must not run, so the 300 frames do not shorten
    // the time measured below.
    SetTimeScale(0);
    Frames(300);
    SetTimeScale(1);
    EXPECT_NEAR(SecondsUntil(AwaitingResult), c.listens, 0.07);
    EXPECT_NEAR(SecondsUntil(Idle), c.waits, 0.07);
    EXPECT_THAT(host.Methods({"Eval", "ForceVadStart", "ForceVadStop"}),
                ElementsAre("Eval", "ForceVadStart", "ForceVadStop"));
    // A time-out scores 0 but still leaves details, with a 1 for each word and without the
    // punctuation.
    EXPECT_EQ(records.ReturnedString, c.details);

    Host("EvalReturn", kFinal);  // too late, but reported
    EXPECT_THAT(scores, ElementsAre(0));
    // One report comes from the time-out and one from the late answer.
    EXPECT_EQ(Reports(kEvalReport), 2);
  }
}

// A huge or undefined THRE_BETA would otherwise make the listening limit endless or meaningless;
// the recorder is expected to stop at 120 s.
TEST_F(RecordManagerTest, AHostThatMeansMillisecondsDoesNotKeepASilentChildWaiting) {
  for (const float beta : {4000.0f, std::nanf("")}) {
    Const::S().THRE_BETA = beta;
    Reach(Recording);
    const auto isOver = [this] { return records.CurrentState() == AwaitingResult; };
    EXPECT_NEAR(SystemTest::SecondsUntil(isOver, 200), 120, 0.07);
  }
}

TEST_F(RecordManagerTest, OnlyShortlyAfterATimeOutIsAnEarlyResultDoubted) {
  // Reach clears the scores before the time-out, so its 0 is counted as the first. Asked again at
  // once, the early answer is withheld and the count stays at 1; after 6 s it is believed and
  // makes 2.
  for (const auto [pause, delivered] : {std::pair{0, 1u}, {6, 2u}}) {
    Reach(AwaitingResult);
    SecondsUntil(Idle);
    Play(pause);
    Ask();
    SecondsUntil(WaitingForSpeech);
    Host("EvalReturn", kFinal);
    EXPECT_EQ(scores.size(), delivered) << pause;
  }
}

TEST_F(RecordManagerTest, PartialResultsBuyTimeButNotForEver) {
  Reach(AwaitingResult);
  // Sends nine partial answers, 7 s apart. Nothing may be scored in the first 56 s, but by 63 s
  // the question has to be given up although the last partial answer is only 7 s old.
  for (int second = 0; second < 58; second += 7) {
    Host("EvalReturn", kPartial);
    Play(7);
    if (second < 50) EXPECT_THAT(scores, IsEmpty()) << second;
  }
  EXPECT_THAT(scores, ElementsAre(0));
}

TEST_F(RecordManagerTest, ARecognitionIsAnsweredWithItsTextOrYes) {
  const Callback<const std::string&> onAnswer{this, [this](auto& text) { told.push_back(text); }};
  records.StartAsrRecord("dog", onAnswer, {"cat", "dog", "cow"}, {.fileName = "pick"});
  SecondsUntil(WaitingForSpeech);
  const std::string file = UserDataManager::S().SavePath() + "/pick.wav";
  EXPECT_THAT(host.calls, testing::Contains(HostCall{"DecodeBias", {"cat,dog,cow", file, "dog"}}));
  // An evaluation does not answer a recognition, and after "cow" the second text is ignored, so
  // told gets one entry from this question.
  Host("EvalReturn", kFinal);
  Host("AsrReturn", R"({"answer":"cow","status":0})");
  Host("AsrReturn", R"({"answer":"cat","status":0})");

  records.StartAsrRecord("dog", onAnswer, {"dog"});
  // The host says nothing to the second question, which is then answered "yes" without an error
  // report.
  Play(20);
  EXPECT_THAT(told, ElementsAre("cow", "yes"));
  EXPECT_EQ(Reports(kErrorReport), 0);
}

TEST_F(RecordManagerTest, AWordThatIsRecognisedTooLateDoesNotAnswerTheNextQuestion) {
  const Callback<const std::string&> onAnswer{this, [this](auto& text) { told.push_back(text); }};
  for (const bool answersAgain : {true, false}) {
    told.clear();
    records.StartAsrRecord("cow", onAnswer, {"cow", "dog"});
    SecondsUntil(Idle);
    records.StartAsrRecord("dog", onAnswer, {"cow", "dog"});
    SecondsUntil(WaitingForSpeech);
    // "cow" may belong to the first question, which has just timed out with "yes", so it is held
    // back at first. If "dog" follows, that is the answer; if nothing follows, "cow" is accepted
    // after all.
    Host("AsrReturn", R"({"answer":"cow","status":0})");
    EXPECT_THAT(told, ElementsAre("yes"));
    if (answersAgain) Host("AsrReturn", R"({"answer":"dog","status":0})");
    Play(20);
    EXPECT_THAT(told, ElementsAre("yes", answersAgain ? "dog" : "cow"));
  }
}

TEST_F(RecordManagerTest, WithoutVoiceDetectionTheCallersLimitsHold) {
  // A start limit of 0 leads to Recording almost at once, and 11 s is the listening time, whatever
  // the length of the text.
  records.StartEvalNoVADRecord(OnScore(), "A cat", {.forceStartTime = 0, .forceStopTime = 11});
  EXPECT_TRUE(room.microphone);
  SecondsUntil(WaitingForSpeech);
  EXPECT_EQ(host.Heard("EvalNoVadStart").at(0).Text(0), "a cat");
  EXPECT_LT(SecondsUntil(Recording), 0.04);
  EXPECT_NEAR(SecondsUntil(AwaitingResult), 11, 0.07);
}

// A result that arrives during an interruption is reported at once but delivered when the
// interruption ends. A new question in between discards it. The 20 s show that the held question
// does not time out either.
TEST_F(RecordManagerTest, AnInterruptionHoldsAResultForItsOwnRequestOnly) {
  for (const bool asksAgain : {false, true}) {
    Reach(AwaitingResult);
    room.interrupted = true;
    Host("EvalReturn", kFinal);
    Play(20);
    EXPECT_THAT(scores, IsEmpty());
    if (asksAgain) Ask();
    room.interrupted = false;
    Frames(3);
    EXPECT_EQ(scores.size(), asksAgain ? 0u : 1u);
    EXPECT_EQ(Reports(kEvalReport), 1);
    EXPECT_EQ(Reports(kErrorReport), 0);
  }
}

TEST_F(RecordManagerTest, AChildWhoHadNotBegunToSpeakIsAskedAgainAfterAPause) {
  // With forced set, the start limit moves the state to Recording although the host has heard no
  // speech, and that must still count as not having begun.
  const auto beginToListen = [this](bool forced) {
    told.clear();
    Ask("cat", {.fileName = "Word_0", .keywords = "[]"});
    SecondsUntil(WaitingForSpeech);
    Host("DidStartRecording");
    if (forced) SecondsUntil(Recording);
  };
  for (const bool clockStops : {true, false}) {
    beginToListen(clockStops);
    // The pause comes either from a stopped clock or from an interrupted room, and both must hold
    // the question.
    clockStops ? SetTimeScale(0) : void(room.interrupted = true);
    records.PauseRecording();
    EXPECT_EQ(host.calls.back().method, "StopRecord");
    EXPECT_FALSE(room.microphone);
    Host("DidStopRecording");
    Host("EvalReturn", kFinal);  // of what it has heard so far
    Frames(300);
    EXPECT_EQ(records.CurrentState(), Held);

    clockStops ? SetTimeScale(1) : void(room.interrupted = false);
    SecondsUntil(WaitingForSpeech);
    const std::vector<HostCall> asked = host.Heard("Eval");
    // The repeated request has to equal the first in text, file and keywords.
    EXPECT_EQ(asked.at(asked.size() - 2), asked.back());
    for (const char* step : {"DidStartRecording", "DidDetectedSpeechStarted", "DidStopRecording"})
      Host(step);
    Host("EvalReturn", kFinal);
    // The pause itself calls no onStop, so "stop" appears once, after the second start.
    EXPECT_THAT(told, ElementsAre("start", "start", "stop"));
    EXPECT_THAT(std::exchange(scores, {}), ElementsAre(0.5f));
  }

  // … unless the pause brings an end or another question.
  for (const bool replaced : {false, true}) {
    beginToListen(false);
    room.interrupted = true;
    records.PauseRecording();
    host.calls.clear();
    // Ending the held question must leave no request behind, and replacing it must leave just the
    // one for "dog".
    replaced ? Ask("dog") : records.StopRecord();
    if (!replaced) EXPECT_EQ(told.back(), "stop") << "the camera must not film on";
    room.interrupted = false;
    Play(2);
    EXPECT_EQ(host.Count("Eval"), replaced);
    if (replaced) EXPECT_EQ(host.Heard("Eval")[0].Text(0), "dog");
  }

  // … and no more than twice in a question if each request sends the app away.
  host.On("Eval", [this](const HostCall&) {
    for (const bool away : {true, false}) stage->backgroundChanged(away);
  });
  for (const char* word : {"cat", "dog"}) {
    Reach(Idle);
    Ask(word);
    SecondsUntil(Idle);
    // The first request and two repeats make three, after which the question ends with 0. The
    // second word gets three again, so the count starts anew with each question.
    EXPECT_EQ(host.Count("Eval"), 3) << word;
    EXPECT_THAT(scores, ElementsAre(0)) << word;
  }
}

TEST_F(RecordManagerTest, AnAnswerThatComesTwiceLeavesNoMicrophoneOpen) {
  for (const State state : {WaitingForSpeech, Recording, AwaitingResult}) {
    Reach(state);
    Host("EvalReturn", kFinal);
    // An answer that arrives while the microphone is open has to close it. In AwaitingResult that
    // has already happened, so no further call is due.
    EXPECT_EQ(host.Count("StopRecord"), state != AwaitingResult) << static_cast<int>(state);
  }
}

TEST_F(RecordManagerTest, ACallbackMayAskAgainAndEndsWithItsOwner) {
  // The first answer asks the next question from inside its own callback, and that one reports to
  // OnScore, so two answers leave a single score.
  records.StartEvalRecord({this, [this](float) { Ask(); }}, "cat");
  for (int i = 0; i < 2; ++i) SecondsUntil(WaitingForSpeech), Host("EvalReturn", kFinal);
  EXPECT_THAT(scores, ElementsAre(0.5f));

  SceneObject* module = SceneObject::Make("Module");
  records.StartEvalRecord({module, [](float) { ADD_FAILURE(); }}, "cat");
  SecondsUntil(WaitingForSpeech);
  // The callback belongs to the module and must not run once that is gone, but the question still
  // has to close.
  module->Destroy();
  Host("EvalReturn", kFinal);
  EXPECT_EQ(records.CurrentState(), Idle);
}

TEST_F(RecordManagerTest, ReportsALessonsEvaluationsButNotItsCorrections) {
  struct Case {
    bool lesson, challenge;
    int type, reports;
  };
  // Type 2 is reported in a challenge but not in a lesson, and type 1 is not reported outside
  // both.
  for (const Case& c :
       {Case{true, false, 1, 1}, {true, false, 2, 0}, {false, true, 2, 1}, {false, false, 1, 0}}) {
    Reach(Idle);
    room.lesson = c.lesson;
    room.challenge = c.challenge;
    records.StartPhonemesEvalRecord(OnScore(), "cat", "k ae t", {.type = c.type});
    Play(20);
    EXPECT_EQ(Reports(kEvalReport), c.reports);
    EXPECT_EQ(records.PhonemesString, "k:1,ae:1,t:1");
  }
}

TEST_F(RecordManagerTest, ReadsWhatTheHostSaysForgivingly) {
  // The level shifts a score: 0.6 becomes 0.75 at -1 and 0.5 at 1. A status of -11 replaces the
  // score, -22 does not, and an unreadable score or text gives 0.
  for (const auto& [json, level, score] : {std::tuple{R"({"all":"0.6","status":0})", -1, 0.75f},
                                           {R"({"all":0.6})", 1, 0.5f},
                                           {R"({"all":0.6,"status":"-11"})", 1, -11},
                                           {R"({"all":0.6,"status":-22})", 7, 0.6f},
                                           {R"({"all":"NaN","status":-11})", 0, 0},
                                           {"[", 0, 0}}) {
    Const::S().EVAL_LV_PLAYERPRF = level;
    EXPECT_FLOAT_EQ(BrainExtends::ParseEvalScore(json), score) << json;
  }
  // A missing status does not spoil an answer, -13 turns it into the error text, and other trouble
  // gives an empty string.
  for (const auto& [json, answer] : {std::pair{R"({"answer":"cat"})", "cat"},
                                     {R"({"answer":"cat","status":"-13"})", "EVAL_Error_ANSWER"},
                                     {R"({"answer":"cat","status":5})", ""},
                                     {R"({"status":-11})", ""}}) {
    EXPECT_EQ(BrainExtends::ParseAsrString(json), answer) << json;
  }
}

TEST_F(RecordManagerTest, ClearsOnlyTheLearnersFolders) {
  const std::filesystem::path saves = UserDataManager::S().SavePath();
  WriteFile(saves / "Read/a.wav", "");
  WriteFile(CacheFolder() / "keep", "");
  create_directory_symlink(CacheFolder(), saves / "link");
  // The last three paths all lead to the cache folder, one directly, one through a link and one by
  // climbing out of the saves, so the file kept there must survive each of them.
  for (const auto& folder :
       {saves / "Read", CacheFolder(), saves / "link", saves / relative(CacheFolder(), saves)}) {
    records.ClearRecord(folder);
  }
  EXPECT_FALSE(FileExists(saves / "Read/a.wav"));
  EXPECT_TRUE(FileExists(CacheFolder() / "keep"));
}

TEST_F(RecordManagerTest, AScreenCaptureSavesTheModulesPartOfEachFrameUntilItIsStopped) {
  const RoutineHandle capture = records.StartRoutine(records.StartNimbraCaptureScreen());
  Frames(2);
  capture.Stop();
  Frames(2);
  const auto folder = CacheFolder() / "ReviewCapture";
  ASSERT_THAT(ListFiles(folder), ElementsAre("ReviewScreenshot_0.jpg", "ReviewScreenshot_1.jpg"));
  const Vec2 size = DecodePicture(*ReadFile(folder / "ReviewScreenshot_1.jpg")).value().size;
  // The module's part is three quarters of the screen's width and its full height.
  EXPECT_EQ(size, Vec2(Stage::Current().ScreenSize()) * Vec2(0.75f, 1));
}

TEST_F(RecordManagerTest, AClipIsSavedAsWav) {
  const std::string file = home.Path() / "a/b/clip.wav";
  RecordUtils writer;
  // Without a clip no file may appear. The folders a and b do not exist yet, so the next call has
  // to create them.
  writer.SaveFile(nullptr, file);
  EXPECT_FALSE(FileExists(file));

  const auto clip = AudioClip::FromBytes(EncodeWav(std::array{0.5f, -1.0f}, 16'000, 2), "clip");
  writer.SaveFile(clip, file);
  EXPECT_EQ(ReadFile(file), writer.bytesData0 + writer.bytesData1);
  const char header[] =
      "RIFF\x28\0\0\0WAVEfmt \x10\0\0\0\1\0\2\0\x80\x3e\0\0\0\xfa\0\0\4\0\x10\0data\4\0\0";
  // The length has to be given, because the header contains zero bytes at which a plain conversion
  // would end.
  EXPECT_EQ(writer.bytesData0, std::string(header, 44));
  EXPECT_THAT(AudioClip::FromFile(file)->Samples(),
              testing::Pointwise(testing::FloatNear(1e-3), {0.5f, -1.0f}));
  // A file stands where a folder would be needed, so saving must throw rather than fail unnoticed.
  EXPECT_THROW(writer.SaveFile(clip, file + "/below.wav"), std::runtime_error);
}

}  // namespace
}  // namespace nimbra

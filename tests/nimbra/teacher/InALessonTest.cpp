// Where downloads, turns and recordings meet: in whole lessons that are treated badly.
#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/io/Http.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/dialogs/OfflinePanel.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/stage/engine/WebServer.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

// Has each word repeated: three stars for a good try, one for any other.
class Listener : public LessonModule {
  // One try is asked per word and its star follows the reaction, so the row of stars gives the
  // results of the tries in order. A timed-out try scores 0, falls below 0.6 and earns one star.
  Routine Story() override {
    for (const int word : AvailableWords()) {
      co_await SayWord(word);
      const float score = co_await Evaluate(NameOf(word), {.fileName = NameOf(word)});
      co_await React();
      LessonStars::S().FlyStar(score >= 0.6f ? 3 : 1);
    }
  }
};

class InALessonTest : public LessonTest {
 protected:
  InALessonTest() {
    Define<Listener>();
    AddModule("Listener",
              {{"feedback_positive", Lines({"good"})}, {"feedback_negative", Lines({"again"})}});
    standIn->microphone.opened.Add(this, [this] { hostHasStopped_ = false; });
    Platform().OnDidStopRecording.Add(this, [this](const auto&) { hostHasStopped_ = true; });
  }

  void SendAfter(double seconds, const std::string& message, const std::string& text = "0") {
    AudioManager::S().DelayReal(seconds, [=, this] { host.Send(message, text); });
  }
  bool MicrophoneIsOpen() const {
    // The latest of the three calls decides: Eval opens the microphone, and either of the others
    // closes it. When the host stops by itself, Eval is still the last call, so the flag is needed
    // too; the next opening resets it.
    const Texts calls = host.Methods({"Eval", "ForceVadStop", "StopRecord"});
    return !calls.empty() && calls.back() == "Eval" && !hostHasStopped_;
  }

 private:
  bool hostHasStopped_ = false;
};

// --- The evaluator ---

constexpr char kGood[] = R"({"finished":1,"all":0.9,"status":0})";
// At 0.1 this is worth one star, so a late or repeated answer that is credited to the wrong try
// shows up in the row.
constexpr char kPoor[] = R"({"finished":1,"all":0.1,"status":0})";

// The messages answer the first request alone, and stars holds one entry per word. Harm done to a
// later try shows as a 1 where a 3 is expected.
struct Mishap {
  struct Message {
    double after;  // seconds from the first request
    const char* name;
    const char* text = "0";
  };
  const char* name;
  std::vector<Message> messages;
  std::vector<int> stars;
};
// GoogleTest takes each test's name from this, so a mishap's name has to be unique and made of
// letters, digits or underscores.
void PrintTo(const Mishap& mishap, std::ostream* out) { *out << mishap.name; }

class EvaluatorTest : public InALessonTest, public testing::WithParamInterface<Mishap> {};

// Unanswered, the first try ends after 8.5 s; the second is asked for some 2.5 s later.
const Mishap kMishaps[] = {
    {"NeverAnswers", {}, {1, 3, 3}},
    {"StopsAndNeverAnswers", {{1, "DidDetectedSpeechStarted"}, {2, "DidStopRecording"}}, {1, 3, 3}},
    {"NeverFinishes", {{6, "EvalReturn", R"({"finished":0})"}}, {1, 3, 3}},
    {"AnswersDuringTheReaction", {{9, "EvalReturn", kPoor}}, {1, 3, 3}},
    {"AnswersDuringTheNextTry", {{12.5, "EvalReturn", kPoor}}, {1, 3, 3}},
    {"AnswersTwice", {{1, "EvalReturn", kGood}, {1.5, "EvalReturn", kPoor}}, {3, 3, 3}},
    {"AnswersAnotherQuestion", {{1, "AsrReturn", R"({"answer":"yes"})"}}, {1, 3, 3}},
    {"SendsNoJson",
     {{0.5, "DidDetectedSpeechStarted", "x"}, {1, "EvalReturn", "\xff<"}},
     {1, 3, 3}},
    {"SendsOddJson", {{1, "EvalReturn", R"({"all":"inf","version":[],"details":7})"}}, {1, 3, 3}},
};

TEST_P(EvaluatorTest, AMishapCostsOneTryAtMost) {
  // Runs at each request. The first gets the mishap's messages and nothing else, while later ones
  // get a complete exchange that ends with a score of 0.9 after 3.5 s.
  host.On("Eval", [this](const HostCall&) {
    if (host.Count("Eval") == 1) {
      for (const auto& [after, name, text] : GetParam().messages) SendAfter(after, name, text);
      return;
    }
    SendAfter(0, "DidStartRecording");
    SendAfter(1, "DidDetectedSpeechStarted");
    SendAfter(3, "DidStopRecording");
    SendAfter(3.5, "EvalReturn", kGood);
  });
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars(), GetParam().stars);
}

// Speech lasts from 1 to 66 s. Unfinished answers at 73 and 80 s and the final one at 87 s then
// keep each silence down to 7 s, so the wait for the score must not run out.
TEST_F(InALessonTest, WhoeverSpeaksForMoreThanAMinuteGetsTheScoreAllTheSame) {
  host.On("Eval", [this](const HostCall&) {
    if (host.Count("Eval") > 1) return SendAfter(1, "EvalReturn", kGood);
    SendAfter(1, "DidDetectedSpeechStarted");
    SendAfter(66, "DidStopRecording");
    for (const double at : {73, 80}) SendAfter(at, "EvalReturn", R"({"finished":0})");
    SendAfter(87, "EvalReturn", kGood);
  });
  Reach<Listener>();
  // The limit has to lie beyond the 65 s of speech, or the recording would be ended before the
  // host stops it.
  Const::S().FORCE_STOP_VAD_TIME = 70;  // as for as many words
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
}

// The second request is answered after 1 s, without word of any speech and soon after the first
// was given up. RecordManager doubts such early results, yet this one must still earn three stars.
TEST_F(InALessonTest, AQuickAnswerAfterALostOneStillCounts) {
  host.On("Eval", [this](const HostCall&) {
    if (host.Count("Eval") > 1) SendAfter(1, "EvalReturn", kGood);
  });
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(1, 3, 3));
  EXPECT_EQ(Reports(E_DATA_TYPE::Eval).size(), 3u);
}

INSTANTIATE_TEST_SUITE_P(, EvaluatorTest, testing::ValuesIn(kMishaps),
                         testing::PrintToStringParamName());

// --- Pauses and exits ---

// Every other pause finds the child speaking.
TEST_F(InALessonTest, APauseAtAnyMomentIsSilentAndCostsNoStar) {
  Seat(ChildKind::Right);
  Reach<Listener>();
  child.reset();  // who would close the pause's window
  for (int frame = 0; Stars().size() < 3; ++frame) {
    // The limit turns a lesson that no longer gets on into a failure instead of an endless loop.
    ASSERT_LT(frame, 2000);
    const int asked = host.Count("Eval");
    LessonManager::S().OnPauseBtnClick();
    Frames(2);
    ASSERT_FALSE(AudioManager::S().TeacherVoice().IsPlaying()) << frame;
    ASSERT_FALSE(MicrophoneIsOpen()) << frame;
    ASSERT_EQ(host.Count("Eval"), asked) << frame;
    PauseLatch::S().ResumeLesson();
    Frames(frame % 50 == 0 ? 3 : 1);  // now and then long enough for a held result
    if (frame % 2 == 0 && standIn->microphone.Waiting()) {
      standIn->microphone.SayRight();
      Frames();
    }
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
}

TEST_F(InALessonTest, AnExitAtAnyMomentLeavesNothingBehindForTheNextCourse) {
  Seat(ChildKind::Right);
  // Each round leaves a little later: after 0, 1, 2 and so on up to 60 frames, then 65, 70 and
  // further, until a round has earned a star before its exit.
  for (int frames = 0; Stars().empty(); frames += frames < 60 ? 1 : 5) {
    SCOPED_TRACE(frames);
    ASSERT_LT(frames, 600);
    host.calls.clear();
    lesson["id"] = Format("lesson-{0}", frames);
    // Removes cached files with this mark, so that each round can be caught fetching them again.
    for (const std::string& name : ListFiles(CacheFolder()))
      if (Contains(name, "___")) DeleteFile(CacheFolder() / name);

    StartLesson();
    Frames(frames);
    host.Send("ExitApp", "7");
    ASSERT_EQ(PlayToExit(1), "7");
    EXPECT_FALSE(MicrophoneIsOpen());
    EXPECT_FALSE(AudioManager::S().TeacherVoice().IsPlaying());
    EXPECT_EQ(DownloadManager::S().GetNeedDownloadFileCount(), 0);
    // Gives leftovers five seconds to show: a call to the host after the exit would replace the
    // last one. The music, unlike the voice, has until here to fall silent.
    Play(5);
    EXPECT_EQ(host.calls.back().method, "NimbraToNative");
    EXPECT_FALSE(AudioManager::S().Music().IsPlaying());
  }
  host.calls.clear();
  lesson["id"] = "whole";
  StartLesson();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
}

TEST_F(InALessonTest, AFileThatWasUnderWayAtTheExitServesTheNextCourse) {
  WebServer server;
  const std::string face = "faces/cat-normal.bytes";
  const std::string bytes = *ReadFile(home.Path() / "published" / face);
  // The first request gets 10 bytes and then hangs, so the exit strikes in the middle of the
  // transfer. Any further request gets the whole file.
  const std::string url = server.On("/slow/face.bytes", [&](const WebServer::Request& request) {
    if (request.attempt > 1) return WebServer::Reply{.body = bytes};
    return WebServer::Reply{.body = bytes, .stopAfter = 10, .hangs = true};
  });
  Config()["words"]["0"]["normal_json"] = url;
  Seat(ChildKind::Right);
  SetHttpPatience(0.005);
  StartLesson();
  ASSERT_TRUE(PlayUntil([&] { return server.Count("/slow/face.bytes") == 1; }));
  Tap("Leave");
  ASSERT_EQ(PlayToExit(1), "-6");

  StartLesson();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3, 3));
  EXPECT_EQ(DownloadManager::S().GetDownloadedBytes(url), bytes);

  // The aborted transfer's own thread removes its half file, and a whole lesson may be faster.
  const auto halfFiles = [this] {
    return std::ranges::count_if(ListFiles(CacheFolder()),
                                 [](const std::string& name) { return name.starts_with('.'); });
  };
  for (int waited = 0; halfFiles() > 0 && waited < 5000; ++waited)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(halfFiles(), 0);
}

TEST_F(InALessonTest, ALostNetworkAtAnyMomentOfTheLoadingLeavesAWayOnOrOut) {
  Seat(ChildKind::Right);
  // Each round loses the network one frame later. There are at least 60 rounds, and more if no
  // module has started by then.
  for (int frames = 0; StartedModules().empty() || frames < 60; ++frames) {
    SCOPED_TRACE(frames);
    lesson["id"] = Format("lesson-{0}", frames);
    StartLesson();
    Frames(frames);
    host.Send("NetworkStatusChange", "0");
    Stage::Current().backgroundChanged(true);
    Stage::Current().backgroundChanged(false);
    const auto isNoticed = [] { return UIManager::TryGetUI<OfflinePanel>() != nullptr; };
    ASSERT_TRUE(PlayUntil([&] { return isNoticed() || standIn->exitCode; }, 60));
    Play(1);
    if (isNoticed()) Tap("OfflinePanel/Exit");
    ASSERT_THAT(PlayToExit(60), testing::AnyOf("0", "-6"));
  }
}

// --- What a lesson can name ---

TEST_F(InALessonTest, NoNameInALessonLeadsOutOfTheAppsFolders) {
  // The names below try to reach this file or to write outside: a climbing word name, a file URL,
  // a relative path, and a published URL with a climbing tail.
  const std::filesystem::path secret = home.Path() / "secret.bytes";
  WriteFile(secret, "secret");
  Json& words = Config()["words"];
  words["0"]["name"] = "../../cat";
  words["0"]["normal_json"] = "file://" + secret.string();
  words["1"]["normal_json"] = "../secret.bytes";
  words["2"]["normal_json"] = Publish("escaped", "x") + "?a?/../../escaped";
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Stars().size(), 3u);

  // The first word's name would climb out of the save folder if it became a file name, so temp.wav
  // is expected instead.
  EXPECT_EQ(host.Heard("Eval").at(0).Text(1), UserDataManager::S().SavePath() + "/temp.wav");
  EXPECT_FALSE(FileExists(home.Path() / "escaped"));
  // A copy could have any name, so the contents are compared.
  for (const std::string& name : ListFiles(CacheFolder()))
    EXPECT_NE(ReadFile(CacheFolder() / name), "secret") << name;
}

}  // namespace
}  // namespace nimbra

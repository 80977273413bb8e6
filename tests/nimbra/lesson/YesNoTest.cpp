/*
 * Checks how a module asks a yes-or-no question, by voice and by button, and what it reports.
 * Asker runs the question as a routine and keeps the answer, while the fixture plays the host:
 * each DecodeBias call takes the next entry of `heard` and sends it back as a recognised
 * recording. The outcome is read in three places: the asker, the panel and the tracked events. A
 * test that relies on this must fill `heard` before it asks, because a recording without an entry
 * fails.
 */
#include "engine/ui/Text.h"
#include "nimbra/lesson/dialogs/YesNoPanel.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/parts/YesNoQuestion.h"
#include "nimbra/lesson/pause/PauseLatch.h"
#include "nimbra/lesson/sequence/LessonManager.h"
#include "nimbra/sound/AudioManager.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

// Leaves look and text to their defaults; the panel then reads "Read again?".
constexpr YesNoQuestion kReadAgain{.teacherKey = "asking"};
constexpr YesNoQuestion kAnotherBook{
    .look = YesNoQuestion::kLearnAgain, .text = "Read Another Book?", .teacherKey = "asking"};

class Asker : public Puppet {
 public:
  void Ask(YesNoQuestion question) {
    // Cleared first, or a test that waits for has_value would take the former answer for the new
    // one.
    yes.reset();
    StartRoutine(Await(question));
  }

  // Empty for as long as the question is open.
  std::optional<bool> yes;

 private:
  // The question is taken by value, so the routine keeps its own copy after Ask has returned.
  Routine Await(YesNoQuestion question) { yes = co_await AskYesOrNo(*this, question); }
};

class YesNoTest : public LessonTest {
 protected:
  YesNoTest() {
    Define<Asker>();
    // Two modules, so that the lesson has one to go on to when the first is skipped.
    for (int i = 0; i < 2; ++i) AddModule("Asker", {{"asking", Lines({"again"}, 2)}});
    host.On("DecodeBias", [this](const HostCall&) { Recognise(); });
  }

  // Each recording gets the next of `heard`: words, or a status.
  void Recognise() {
    ASSERT_FALSE(heard.empty()) << "it listens once too often";
    const Json next = heard.front();
    // Taken off the list before anything is sent, so a reply that leads straight to another
    // recording finds the next entry.
    heard.erase(heard.begin());
    host.Send("DidStartRecording");
    host.Send("DidStopRecording");
    // A number is a status with no words, so -11 becomes an empty answer with status -11; a string
    // is an answer with status 0.
    host.Send("AsrReturn", WriteJson(next.is_number() ? Json{{"answer", ""}, {"status", next}}
                                                      : Json{{"answer", next}, {"status", 0}}));
  }

  // Null when no panel is open. Shows and TextOn don't check for that, so they need an open one.
  static YesNoPanel* Panel() {
    return LessonPanel::OfLesson()->LessonModuleRoot->FindBelow<YesNoPanel>();
  }
  static bool Shows(const char* part) { return Panel()->object->Find(part)->IsShown(); }
  static std::string TextOn(const char* part) {
    return Panel()->object->Find(part)->FindBelow<Text>()->GetText();
  }
  std::vector<Json> Results() const { return Tracked("YesOrNoResult"); }

  std::vector<Json> heard;
};

TEST_F(YesNoTest, TheRightChildAgreesOnceInAModuleByVoiceOrByButton) {
  host.On("DecodeBias", [this](const HostCall& call) { standIn->microphone.Handle(call); });
  Asker& asker = Reach<Asker>();
  for (const YesNoQuestion& question : {kReadAgain, kReadAllPages}) {
    // Seating the child anew starts the count again, so the second question also gets one yes and
    // then a no.
    Seat(ChildKind::Right);
    for (const bool agrees : {true, false}) {
      asker.Ask(question);
      ASSERT_TRUE(PlayUntil([&] { return asker.yes.has_value(); }));
      EXPECT_EQ(asker.yes, agrees);
    }
  }
}

TEST_F(YesNoTest, EveryAnswerIsReportedOnceAndDecides) {
  constexpr int kSilence = -11, kNotUnderstood = -13, kServerError = -22;
  // One row is one question. Silence (-11) makes it listen once more, and a second silence ends it
  // with a no; -13 brings up the buttons, and -22 ends it at once. A spoken yes is reported as
  // "Yes." and a tapped one as "Yes", while " ... " stands for no answer.
  const struct {
    std::vector<Json> heard;
    const char* tap;
    const char* result;
    bool buttons, yes;
  } cases[] = {
      {{"no, YES"}, nullptr, "Yes.", false, true},
      {{"Nope"}, nullptr, "No.", false, false},
      {{kSilence, "yes"}, nullptr, "Yes.", false, true},
      {{kSilence, kSilence}, nullptr, " ... ", false, false},
      {{kServerError}, nullptr, " ... ", false, false},
      {{kNotUnderstood}, "Buttons/Yes", "Yes", true, true},
      {{kSilence, kNotUnderstood}, "Buttons/No", "No", true, false},
      {{kNotUnderstood}, nullptr, " ... ", true, false},
  };
  Asker& asker = Reach<Asker>();
  for (const auto& [question, leaving] : {std::pair(kReadAgain, 2.1), {kAnotherBook, 2.5}}) {
    for (const auto& one : cases) {
      SCOPED_TRACE(std::string(question.look) + WriteJson(one.heard));
      // Results of the former case would otherwise still be counted.
      host.calls.clear();
      heard = one.heard;
      asker.Ask(question);
      if (one.tap) {
        ASSERT_TRUE(PlayUntil([] { return Shows("Buttons"); }));
        Tap(one.tap);
      }
      ASSERT_TRUE(PlayUntil([&] { return !Results().empty(); }));
      const double answered = Now().time;
      Panel()->YesClick();  // an impatient second tap
      EXPECT_EQ(TextOn("Answer"), one.result);

      ASSERT_TRUE(PlayUntil([&] { return asker.yes.has_value(); }));
      // From the report until the asker goes on, the answer stays up for 2.1 or 2.5 s, depending
      // on the question.
      EXPECT_NEAR(Now().time - answered, leaving, 0.2);
      EXPECT_EQ(asker.yes, one.yes);
      // Recognise fails on one recording too many and this on one too few, so the number of
      // recordings is exact.
      EXPECT_TRUE(heard.empty());
      EXPECT_FALSE(Panel());
      ASSERT_EQ(Results().size(), 1u);
      EXPECT_EQ(Results()[0].at("session_id"), "Asker");
      EXPECT_EQ(Results()[0].at("deal_result"), one.result);
      EXPECT_EQ(Results()[0].at("button_show"), one.buttons);
    }
  }
}

TEST_F(YesNoTest, ItListensOnlyWhenTheTeacherAndTheMascotHaveSpoken) {
  Asker& asker = Reach<Asker>();
  for (const auto& [question, text] :
       {std::pair(kReadAgain, "Read again?"), {kAnotherBook, "Read Another Book?"}}) {
    const std::string name = question.text.empty() ? "read" : "learn";
    // A silence and then an answer not understood lead through the hint and a second recording to
    // the buttons, all in one question.
    heard = {-11, -13};
    asker.Ask(question);
    EXPECT_EQ(TextOn("Question"), text);
    Play(1.9);
    EXPECT_FALSE(Shows("Hint"));
    EXPECT_EQ(heard.size(), 2u);

    const AudioSource& mascot = AudioManager::S().ZibboVoice();
    ASSERT_TRUE(PlayUntil([&] { return mascot.IsPlaying(); }));
    EXPECT_TRUE(Shows("Hint"));
    Play(0.6);
    Look(name + "-hint");
    ASSERT_TRUE(PlayUntil([&] { return heard.empty(); }));
    EXPECT_FALSE(mascot.IsPlaying());
    EXPECT_EQ(host.Heard("DecodeBias").back().Text(2), "yes");
    Play(0.6);
    Look(name + "-buttons");
    Tap("Buttons/Yes");
    Play(0.6);
    Look(name + "-answer");
    ASSERT_TRUE(PlayUntil([&] { return asker.yes.has_value(); }));
  }
}

TEST_F(YesNoTest, ButtonsAloneWaitTheirTimeAndAPauseDoesNotCount) {
  Asker& asker = Reach<Asker>();
  asker.Ask(kReadAllPages);
  EXPECT_TRUE(AudioManager::S().ZibboVoice().IsPlaying());
  Play(3);
  LessonManager::S().OnPauseBtnClick();
  Play(20);
  PauseLatch::S().GoOn();
  // 3 + 1.8 = 4.8 s have counted, and at 5.1 s the result must be there; the 20 s in between were
  // paused.
  Play(1.8);
  EXPECT_TRUE(Results().empty());
  Play(0.3);
  EXPECT_EQ(Results().size(), 1u);
  ASSERT_TRUE(PlayUntil([&] { return asker.yes == false; }, 3));

  Seat(ChildKind::Right);
  asker.Ask(kReadAllPages);
  EXPECT_TRUE(PlayUntil([&] { return asker.yes == true; }, 6));
}

TEST_F(YesNoTest, ThePanelDoesNotOutliveASkippedModule) {
  const Ref<Asker> asker = &Reach<Asker>();
  asker->Ask(kAnotherBook);
  Play(1);
  LessonManager::S().ForceNextModule_OnDebugBtnDown();
  // Waits until the old module is gone and the next one runs, for only then does a leftover panel
  // tell anything.
  ASSERT_TRUE(PlayUntil([&] { return !asker && Running(); }));
  EXPECT_FALSE(Panel());

  Reach<Asker>().Ask(kReadAllPages);
  LessonManager::S().RetryLesson(RetryType::Break);
  // Breaking off with a question open ends the lesson with -6 and reports no answer to it.
  EXPECT_EQ(PlayLesson(), "-6");
  EXPECT_TRUE(Results().empty());
}

}  // namespace
}  // namespace nimbra

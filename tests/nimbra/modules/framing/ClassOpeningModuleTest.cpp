#include "desktop/players/Person.h"
#include "engine/core/World.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/lesson/dialogs/PausePanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/modules/framing/ClassOpeningModule.h"
#include "tests/nimbra/modules/framing/FramingTest.h"

namespace nimbra {
namespace {

class ClassOpeningModuleTest : public FramingTest {
 protected:
  ClassOpeningModuleTest() {
    Lines({"hello", "101", "102", "glad", "begin", "hug", "me-too", "never-mind", "anyway"});
    // The data is untidy on purpose: empty sentences, a blank before "101", blank alternatives and
    // a curly apostrophe. Feedback comes in three forms: one sentence, a list, or a nested topic.
    // An entry whose key is empty or absent takes any other answer.
    AddModule("ClassOpeningModule", *ParseJson(R"({
      "question": ["hello", "", " 101"],
      "answer": [{"key": "Very Good, ,fine,I’m OK", "Feedback": ["glad", "", "begin"]},
                 {"key": "sad,empty", "Feedback": "hug"},
                 {"key": "happy", "Feedback": {
                    "question": ["102"],
                    "answer": [{"key": "yes", "Feedback": "me-too"}, {"Feedback": "never-mind"}]}},
                 {"key": "", "Feedback": ["anyway"]}]})"));
  }

  Json& Topic() { return Config()["lessons"][0]; }
  void Answer(const std::string& words) {
    // Words count only while the module listens, so this plays on to the next open microphone.
    // Several calls in a row answer one question after the other.
    AwaitMicrophone();
    standIn->microphone.Say(words);
  }
};

TEST_F(ClassOpeningModuleTest, APersonIsShownTheAnswersAsTheyAreWritten) {
  const desktop::Person person(standIn->microphone);
  Reach();
  AwaitMicrophone();
  Frames();
  const std::string hint = World::Current().Find("KeyHint")->FindBelow<engine::Text>()->GetText();
  EXPECT_TRUE(Contains(hint, "Very Good")) << hint;
}

// The answers are given in order, one for each question. The reply lists what is said after the
// first question's "hello 101", including a further question.
struct Exchange {
  const char* name;
  std::vector<std::string> answers;
  const char* reply;
};

class SmallTalkTest : public ClassOpeningModuleTest,
                      public testing::WithParamInterface<Exchange> {};

TEST_P(SmallTalkTest, TheTeacherRepliesToWhatTheChildSays) {
  Reach();
  for (const std::string& answer : GetParam().answers) Answer(answer);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Join(Said(), " "), std::string("hello 101 ") + GetParam().reply);
}

// Blanks in an answer matter: "is a day" would hold "sad" if they were dropped, yet it gets
// "anyway". Blanks in a key do not have to be heard, as "verygood" finds "Very Good". The order of
// the entries decides, not that of the words: in "sad but fine" the first entry has "fine" and
// wins. After "happy" the nested answers replace the first ones, so "fine" falls to the entry
// without a key.
const Exchange kExchanges[] = {
    {"CapitalsDoNotCount", {"I am very GOOD"}, "glad begin"},
    {"AWordIsNotFoundAcrossABlank", {"It is a day for fun"}, "anyway"},
    {"ABiasWordAsTheHostGotIt", {"verygood"}, "glad begin"},
    {"AnyAlternative", {"fine thanks"}, "glad begin"},
    {"AWordProcessorsSigns", {"I'm ok"}, "glad begin"},
    {"TheFirstKeyWins", {"sad but fine"}, "glad begin"},
    {"AnEmptyAlternativeMatchesNothing", {"sad"}, "hug"},
    {"AnyOtherAnswer", {"banana"}, "anyway"},
    {"Silence", {}, "anyway"},
    {"AFurtherQuestion", {"happy", "yes"}, "102 me-too"},
    {"TheFirstQuestionsKeysAreForgotten", {"happy", "fine"}, "102 never-mind"},
};
INSTANTIATE_TEST_SUITE_P(, SmallTalkTest, testing::ValuesIn(kExchanges),
                         [](const auto& test) { return test.param.name; });

TEST_F(ClassOpeningModuleTest, TheReplyToAnyOtherAnswerMayStandBeforeThoseToSome) {
  Json& answers = Topic()["answer"];
  // Moves the last entry, the one with the empty key, to the front. It would take "sad" too if
  // entries were simply tried in order, so it has to wait until all keys have failed.
  std::rotate(answers.begin(), answers.end() - 1, answers.end());
  Reach();
  Answer("sad");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Said(), (Texts{"hello", "101", "hug"}));
}

TEST_F(ClassOpeningModuleTest, AFailedRecognitionIsNotTakenForWords) {
  Reach();
  AwaitMicrophone();
  host.Send("AsrReturn", R"({"answer": "", "status": -11})");
  PlayLesson();
  EXPECT_EQ(Said().back(), "anyway") << "\"EMPTY_AUDIO\" holds the key \"empty\"";
}

TEST_F(ClassOpeningModuleTest, EachQuestionIsShownAndReported) {
  const auto& module = Reach<ClassOpeningModule>();
  EXPECT_FALSE(module.SpeechBubble->IsShown()) << "the mascot comes first";
  ASSERT_TRUE(PlayUntil([&] { return module.SpeechBubble->IsShown(); }));
  EXPECT_EQ(Said(), (Texts{"hello", "101"})) << "the bubble comes with its words";
  Answer("happy");
  // The bubble keeps the first question while the answer is taken and changes by the time the
  // microphone opens for the second.
  EXPECT_EQ(module.SpeechText->GetText(), "Line 101");
  AwaitMicrophone();
  EXPECT_EQ(module.SpeechText->GetText(), "Line 102");
  // The number of a topic comes from its sentence: "101" and "102" are reported, while "hello" is
  // no number and leaves no entry.
  EXPECT_EQ(Json(Reports(E_DATA_TYPE::SmallTalk)),
            *ParseJson(R"([{"TalkID": 101}, {"TalkID": 102}])"));
}

TEST_F(ClassOpeningModuleTest, APauseInTheQuestionCanBeEndedByTheChild) {
  // The topic is changed before the lesson starts, because the module reads it from there.
  Topic()["question"] = {"hello", "Pause", "101"};
  Reach();
  ASSERT_TRUE(PlayUntil([] { return LessonRoom::LessonPause(); }));
  EXPECT_TRUE(UIManager::TryGetUI<PausePanel>());
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  // The child's answer leads straight to the first reply, and "101", which stood after the pause,
  // is not said.
  EXPECT_EQ(Join(Said(), " "), "hello glad begin");
}

TEST_F(ClassOpeningModuleTest, WithoutKeysOrATopicNumberItAsksAndGoesOn) {
  Topic()["question"] = {"hello"};
  // The one entry has no key, so there is nothing to listen for: its feedback stays unsaid and the
  // lesson goes on after "hello".
  Topic()["answer"] = *ParseJson(R"([{"Feedback": "anyway"}])");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Said(), Texts{"hello"});
  EXPECT_TRUE(Reports(E_DATA_TYPE::SmallTalk).empty());
}

TEST_F(ClassOpeningModuleTest, TheDayLastsFromSixToSix) {
  // The clock stands at half past, so 5:30 is still night, 6:30 and 17:30 are day and 18:30 is
  // night again.
  for (const auto& [hour, isDay] : {std::pair{5, false}, {6, true}, {17, true}, {18, false}}) {
    SetClock(hour, 30);
    StartLesson();
    const auto& module = Reach<ClassOpeningModule>();
    EXPECT_EQ(module.DayTimeObject->IsShown(), isDay) << hour;
    EXPECT_EQ(module.NightTimeObject->IsShown(), !isDay) << hour;
    AwaitMicrophone();
    Shot(std::to_string(hour));
    // Playing to the end lets the next round start a lesson of its own, with the clock already set
    // for it.
    PlayLesson();
  }
}

}  // namespace
}  // namespace nimbra

#include "nimbra/games/choice/SelectCorrectPictureModule.h"
#include "nimbra/games/choice/SelectPicItem.h"
#include "nimbra/props/PointingHand.h"
#include "tests/nimbra/games/CardGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using BigWheelTest = CardGameTest;

TEST_F(BigWheelTest, TodaysWordsRideWithTheFirstOthersAndWrongTapsCostStars) {
  SetWordCount(6);
  for (int word = 0; word < 6; ++word)
    WordData(word)["study_state"] = word < 2 ? "studied" : "today";
  AddGame("PointRightPicModule_6Select");
  for (const int mistakes : {3, 0, 2, 1}) {
    const int asked = Offer(true).Get<SelectPicItem>()->Index;
    std::multiset<int> words;
    for (const SelectPicItem* card : AllShown<SelectPicItem>()) words.insert(card->Index);
    EXPECT_THAT(words, ElementsAre(0, 0, 1, 1, asked, asked));
    for (int i = 0; i < mistakes; ++i) Pick(false);
    Pick(true);
    Pick(true);
  }
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(1, 3, 2, 2));
  EXPECT_EQ(HeardLike("good").size(), 4);
  EXPECT_THAT(HeardLike("oops"), IsEmpty());
  EXPECT_THAT(Reported(E_DATA_TYPE::WordInfo, "Word"),
              testing::UnorderedElementsAre("fish", "bird", "pig", "cow"));
}

TEST_F(BigWheelTest, TheWordIsRepeatedAfterEightSecondsOrOnATapAndTheHandComesEveryTwelve) {
  SetWords({"cat"});
  AddGame("PointRightPicModule_6Select");
  Offer(true);
  EXPECT_EQ(AllShown<SelectPicItem>().size(), 2);
  EXPECT_NEAR(SecondsUntil([&] { return HeardLike("cat-slow").size() == 2; }), 8, 0.2);
  EXPECT_NEAR(SecondsUntil([] { return !AllShown<PointingHand>().empty(); }), 1.5, 0.3);
  EXPECT_TRUE(Part("Sign/Ear").FindBelow<PointingHand>(Among::Shown)) << "which gives nothing away";
  const double first = Now().time;
  Tap("Sign");
  Play(3);
  EXPECT_EQ(HeardLike("cat-slow").size(), 3);
  SecondsUntil([] { return !AllShown<PointingHand>().empty(); });
  EXPECT_NEAR(Now().time - first, 12, 0.2);
}

class SelectPictureTest : public CardGameTest {
 protected:
  using Module = SelectCorrectPictureModule;

  void AddQuiz(int pages, const Texts& range = {}) {
    SetPageCount(pages);
    AddGame("SelectCorrectPictureModule", range,
            {{"listening_command_sentence", Lines({"listen", "well"})},
             {"short_encourage", Lines({"courage"})},
             {"session_rule", Lines({"rule"})},
             {"reading_command_sentence", Lines({"read"})},
             {"tryagain_command_sentence", Lines({"again"})}});
  }
  Texts Picks(const char* field) const { return Reported(E_DATA_TYPE::ChooseAndRead, field); }
};

TEST_F(SelectPictureTest, ThreePagesAreAskedEachWrongTapCostsAStarAndTheAnswerIsGivenAtLast) {
  AddQuiz(5);
  const std::string first = AwaitQuestion();
  Pick(false);
  Pick(false);
  Pick(true);
  Offer(true);
  const std::string second = Heard().back();
  Pick(true);
  Offer(true);
  const std::string third = Heard().back();
  EXPECT_NEAR(AwaitClip("courage"), 4, 0.2);
  EXPECT_NEAR(AwaitClip(third), 8.5, 0.2);
  EXPECT_EQ(PlayLesson(), "0");

  EXPECT_THAT(Heard(), ElementsAre("start", "listen", "well", first, "oops", "oops", first, second,
                                   second, third, "courage", third, "end"));
  EXPECT_EQ((std::set{first, second, third}).size(), 3);
  EXPECT_THAT(Stars(), ElementsAre(1, 3));
  const auto other = testing::Ne(LineOf(first));
  EXPECT_THAT(Picks("Word"), ElementsAre(other, other, LineOf(first), LineOf(second), "TimeOut"));
  EXPECT_EQ(Picks("TargetWord").back(), LineOf(third));
}

TEST_F(SelectPictureTest, AShortRangeHasFewerRoundsAndAShortBookNone) {
  AddQuiz(2, {"2", "8", "1"});
  AddQuiz(2);
  Seat(ChildKind::Right);
  Reach();
  AwaitClip("end");
  EXPECT_TRUE(Running()->object->Find("Result1")->IsShown());
  EXPECT_FALSE(Running()->object->Find("Result2")->IsShown());
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
  EXPECT_THAT(Said(), ElementsAre("start", "listen", "well", "end", "start", "end"));
}

TEST_F(SelectPictureTest, AChildWhoComesBackHearsTheRuleAndTheQuestionAgain) {
  AddQuiz(3, {"1"});
  AwaitQuestion();
  GoAway();
  Play(20);
  EXPECT_THAT(Picks("Word"), IsEmpty());
  ComeBack();
  AwaitClip("rule");
  AwaitClip("page1");
  Pick(true);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(SelectPictureTest, ARoundThatIsSentToReadingLetsTheChildReadAndAsksAgain) {
  AddQuiz(3, {"1", "2"});
  const std::string asked = AwaitQuestion(), other = asked == "page1" ? "page2" : "page1";
  Pick(false);
  Reach<Module>().ReadWrongPic();
  SecondsUntil([&] { return standIn->microphone.Waiting(); });
  EXPECT_THAT(standIn->microphone.Waiting()->text, testing::HasSubstr(other.substr(4)));
  standIn->microphone.SayRight();
  Offer(true);
  Reach<Module>().ReadRightPic();
  AwaitClip(other);
  EXPECT_THAT(Heard(), ElementsAre("start", "listen", "well", asked, "oops", "read", other, "good",
                                   "again", asked, "good", "read", asked, other));
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(SelectPictureTest, ARoundMayBeEnteredAtAnyOfItsSteps) {
  AddQuiz(3, {"1", "2"});
  const std::string asked = AwaitQuestion(), other = asked == "page1" ? "page2" : "page1";
  const auto heardFrom = [&](int step, const std::string& last) {
    const size_t before = Heard().size();
    Reach<Module>().SetStep(step);
    if (step == 10) {
      SecondsUntil([&] { return standIn->microphone.Waiting(); });
      standIn->microphone.SayRight();
    }
    AwaitClip(last);
    const Texts heard = Heard();
    return Texts(heard.begin() + before, heard.end());
  };
  EXPECT_THAT(heardFrom(12, asked), ElementsAre("again", asked));
  EXPECT_THAT(heardFrom(11, asked), ElementsAre("again", asked));
  EXPECT_THAT(heardFrom(10, asked), ElementsAre(other, "good", "again", asked));
  EXPECT_THAT(heardFrom(5, other), ElementsAre("read", asked, other));
  FinishWith(ChildKind::Right);
}

TEST_F(SelectPictureTest, AWrongChoiceFromOutsideCostsAStarAndReadingAlongEarnsMore) {
  AddQuiz(3, {"1", "2"});
  const std::string asked = AwaitQuestion(), other = asked == "page1" ? "page2" : "page1";
  Reach<Module>().SelectWrong(Offer(false).SiblingIndex());
  Frames();
  Pick(true);
  EXPECT_THAT(Picks("Word"), ElementsAre(LineOf(asked)));

  AwaitClip(asked);
  Reach<Module>().RecordReading();
  SecondsUntil([&] { return standIn->microphone.Waiting(); });
  EXPECT_THAT(standIn->microphone.Waiting()->text, testing::HasSubstr(asked.substr(4)));
  standIn->microphone.SayRight();
  AwaitClip(other);
  EXPECT_THAT(Heard(), ElementsAre("start", "listen", "well", asked, "oops", asked, "good", other));
  EXPECT_THAT(Stars(), ElementsAre(2, 3));
}

}  // namespace
}  // namespace nimbra

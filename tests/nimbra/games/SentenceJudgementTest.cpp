/*
 * Plays the game that shows a picture with a sentence and asks whether the two belong together.
 * Tests take the questions from the running module, wait until the buttons are on offer, and
 * answer rightly, wrongly or not at all. The outcome is read from the line, the crossed-out
 * sentence, the verdict and the paleness of the buttons, and from the clips in the order they were
 * heard. Since which lines are swapped is not known beforehand, expectations are worked out from
 * the questions themselves.
 */
#include <set>

#include "engine/draw/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "nimbra/games/judgement/SentenceJudgementModule.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class SentenceJudgementTest : public BookGameTest {
 protected:
  using Question = SentenceJudgementModule::Question;

  SentenceJudgementModule& Game() { return Reach<SentenceJudgementModule>(); }
  void AwaitButtons() {
    SecondsUntil([] { return !desktop::OnOffer().empty(); });
  }
  void Answer(const Question& question, bool right) {
    AwaitButtons();
    // "Yes" is tapped when the pair matches and a right answer is wanted, and also when it does
    // not match and a wrong one is wanted. The other two cases give "No".
    Tap(question.Matches() == right ? "Yes" : "No");
  }
  static std::string Clip(int page) { return Format("page{0}", page); }
  std::string Correction() { return Game().object->Find("Line")->FindBelow<Text>()->GetText(); }
  std::string CrossedOut() {
    SceneObject* heard = Game().object->Find("Heard");
    // A hidden sentence reads as empty, so one comparison covers both what is shown and whether it
    // is shown.
    return heard->IsShown() ? heard->FindBelow<Text>()->GetText() : "";
  }
  std::string PaleButton() {
    std::string pale;
    // With both buttons pale the result is "YesNo", with neither it is empty, so a test that
    // expects one name also proves that the other button is at full strength.
    for (const char* answer : {"Yes", "No"})
      if (Game().object->Find(answer)->Get<CanvasGroup>()->alpha < 1) pale += answer;
    return pale;
  }
  std::string Verdict() {
    SceneObject* box = Game().object->Find("Verdict");
    return box->IsShown() ? box->FindBelow<Text>()->GetText() : "";
  }
};

class JudgementBookTest : public SentenceJudgementTest, public testing::WithParamInterface<int> {};

TEST_P(JudgementBookTest, HalfOfUpToFourPagesGetAnotherPagesLine) {
  const int pages = GetParam();
  SetBook(pages + 1);
  PageData(0) = PageData(pages + 1);  // the cover has another name
  // The last page has been copied to the cover and is now removed, which leaves pages 1 to the
  // given number. A cover that slipped into the questions would fail the range check as 0.
  Config()["book_pages"].erase(std::to_string(pages + 1));
  for (int play = 0; play < 5; ++play) Add("SentenceJudgementModule");
  Seat(ChildKind::Right);
  for (size_t play = 1; play <= 5; ++play) {
    Reach();
    // This waits until as many modules have started as this round needs, so the questions are not
    // those of the round before.
    SecondsUntil([&] { return StartedModules().size() == play; });
    const std::vector<Question> questions = Game().Questions();
    std::set<int> pictures;
    for (const Question& question : questions) {
      pictures.insert(question.picture);
      for (const int page : {question.picture, question.line})
        EXPECT_TRUE(page >= 1 && page <= pages);
    }
    EXPECT_EQ(std::ssize(pictures), std::min(pages, 4));
    // Whole-number division gives 0, 1, 1 and 2 mismatches for books of 1, 2, 3 and 7 pages; a
    // single page has no other line to borrow.
    EXPECT_EQ(std::ranges::count(questions, false, &Question::Matches), std::min(pages, 4) / 2);
  }
}

INSTANTIATE_TEST_SUITE_P(Pages, JudgementBookTest, testing::Values(1, 2, 3, 7));

TEST_F(SentenceJudgementTest, ARangeIsShownInItsOrderAndEveryAnswerEndsWithThePicturesOwnLine) {
  SetBook(7);
  Add("SentenceJudgementModule", Texts{"7", "3", "12", "5"});
  const std::vector<Question> asked = Game().Questions();
  ASSERT_EQ(asked.size(), 3u);
  EXPECT_THAT((std::vector{asked[0].line, asked[1].line, asked[2].line}),
              UnorderedElementsAre(3, 5, 7));

  Answer(asked[0], true);
  // The wrong answer at first leaves the button that was right pale, and a second later the other
  // one. The line is the picture's own, while the crossed-out text appears just when the question
  // had borrowed another page's line.
  Answer(asked[1], false);
  EXPECT_EQ(Verdict(), asked[1].Matches() ? "Yes" : "No");
  EXPECT_EQ(Correction(), "This is page 3.");
  EXPECT_EQ(CrossedOut(), asked[1].Matches() ? "" : Format("This is page {0}.", asked[1].line));
  EXPECT_EQ(PaleButton(), asked[1].Matches() ? "Yes" : "No");
  Play(1);  // then the right one shines
  EXPECT_EQ(PaleButton(), asked[1].Matches() ? "No" : "Yes");
  AwaitButtons();
  // Nobody answers the third question: its line is heard twice in all, and after 12 seconds the
  // game gives the verdict itself, without praise.
  EXPECT_NEAR(SecondsUntil([&] { return !Verdict().empty(); }), 12, 0.1);
  EXPECT_EQ(PaleButton(), asked[2].Matches() ? "No" : "Yes");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", Clip(asked[0].line), "good", "page7",  //
                                   Clip(asked[1].line), "oops", "page3",           //
                                   Clip(asked[2].line), Clip(asked[2].line), "page5", "end"));

  Texts starts;
  for (const Json& start : Reports(E_DATA_TYPE::PageStart)) starts.push_back(start.at("PageID"));
  // The pages are counted by question from 0, not by their numbers 7, 3 and 5 in the book, and two
  // starts are reported for each.
  EXPECT_THAT(starts, ElementsAre("page0", "page0", "page1", "page1", "page2", "page2"));
}

TEST_F(SentenceJudgementTest, ThePlainFormReadsNoAnswerAndGoesOnWithoutItsSentence) {
  AddModule("SentenceJudgementModule_KL", {{"feedback_postive", Lines({"yes"})}});
  const std::vector<Question> asked = Game().Questions();
  Answer(asked[0], true);
  EXPECT_EQ(Verdict(), "");
  Answer(asked[1], false);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre(Clip(asked[0].line), "yes", Clip(asked[1].line)));
}

TEST_F(SentenceJudgementTest, ThePlainFormsLongFeedbackDoesNotTalkOverTheNextQuestion) {
  AddModule("SentenceJudgementModule_KL", {{"feedback_postive", Lines({"yes", "well", "done"})}});
  const std::vector<Question> asked = Game().Questions();
  Answer(asked[0], true);
  AwaitButtons();
  // The pause gives "done" time to be heard if it were still waiting; the next question must have
  // dropped it.
  Play(3);
  EXPECT_THAT(Heard(), ElementsAre(Clip(asked[0].line), "yes", "well", Clip(asked[1].line)));
}

TEST_F(SentenceJudgementTest, ALookAwayDuringThePlainFormsFeedbackDoesNotCutTheNextQuestionOff) {
  WelcomeAfterAbsence();
  AddModule("SentenceJudgementModule_KL", {{"feedback_postive", Lines({"yes", "well"})}});
  const std::vector<Question> asked = Game().Questions();
  Answer(asked[0], true);
  AwaitClip("well");
  GoAway();
  // The child returns once the next question is being read, so its clip staying the last one heard
  // shows that neither the old feedback nor a welcome came after it.
  AwaitClip(Clip(asked[1].line));
  ComeBack();
  AwaitButtons();
  EXPECT_EQ(Heard().back(), Clip(asked[1].line));
}

TEST_F(SentenceJudgementTest, ItWaitsForAChildWhoHasGoneAwayAndSkipsABookWithoutPages) {
  WelcomeAfterAbsence();
  Add("SentenceJudgementModule", Texts{"9"});
  Add("SentenceJudgementModule", Texts{"1"});
  Reach();
  AwaitClip("page1");
  AwaitButtons();
  GoAway();
  // 40 seconds is well past the 12 after which a silent child gets the verdict, so the empty
  // verdict shows that the time away is not counted.
  Play(40);
  EXPECT_EQ(Verdict(), "");
  ComeBack();
  Make(true);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Heard(), ElementsAre("start", "page1", "page1", "welcome", "good", "page1", "end"));
}

}  // namespace
}  // namespace nimbra

/*
 * Plays lessons made of review modules: the week's cards, pictures matched with words, and missed
 * words that are picked and then read aloud. Their words come from the review data, as missed or
 * past ones, or from the present lesson, and the tests fill these sources before Reach or
 * PlayLesson starts the lesson. Matching is played through the fixture's helpers: AwaitGroup waits
 * until the cards can be moved, then lines and taps join Card(i) with WordOf(i). Stars, reported
 * words and the clips that were heard show how a review went.
 */
#include <gmock/gmock.h>

#include "engine/ui/Hand.h"
#include "nimbra/games/choice/MistakeReview.h"
#include "nimbra/lesson/parts/ColouringPicture.h"
#include "nimbra/modules/vocabulary/review/CWVReviewWordItem.h"
#include "nimbra/modules/vocabulary/review/LearnedReview_CardItem.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kWeek[] = "ReadAfterMeModule_Review_L0";

class WordReviewsTest : public VocabularyTest {
 protected:
  // --- Matching ---

  static LearnedReview_CardItem& Card(int i) {
    return *Part(Format("Picture{0}", i)).Get<LearnedReview_CardItem>();
  }
  // Follows the card's target at the time of the call. A new group brings other words, so look it
  // up again instead of keeping the result.
  static SceneObject& WordOf(int card) { return *Card(card).LeardTarget->object; }
  static int Threads() {  // beside the two ends of the one that is being drawn
    return std::ranges::count_if(Part("Threads").Children(), &SceneObject::IsShown) - 2;
  }
  void AwaitGroup() {
    // A failed ASSERT leaves this helper but not the test that called it, which then plays on.
    ASSERT_TRUE(PlayUntil([] { return Card(0).CanDrag; }));
  }
};

TEST_F(WordReviewsTest, TheWeekAsksThreeOfNineCardsAndEveryThirdFailedRepeatAgain) {
  SetWordCount(12);
  AddTalking(kWeek, {{"command_sentence", Lines({"command"})},
                     {"feedback_echo", Lines({"echo"})},
                     {"feedback_asking_again", Lines({"again"})}});
  // The first two cards use two scores each: 0, the echo, 0 again. The third card's repeat is the
  // third to fail, so it is asked again and gets the 0.5. That makes 2 + 2 + 3 = 7 scores before
  // the one more.
  Score({"0", "0", "0", "0", "0", "0", "0.5", /* one more: */ "0.5"});
  // Nine cards although there are twelve words, and one further item of the same type.
  EXPECT_EQ(Reach().object->FindAllBelow<CWVReviewWordItem>().size(), 1u + 9);
  ASSERT_TRUE(PlayUntil([] { return Part("Buttons").IsShown(); }, 120));
  // Two idle minutes must not end the review: the buttons still work afterwards.
  Play(120);
  const auto named = [&] {  // each by a tab below its picture
    return std::ranges::count_if(AllShown<CWVReviewWordItem>(), [](const auto* card) {
      // The scale counts as well, since a tab that has shrunk to nothing can still be marked as
      // shown.
      SceneObject* tab = card->object->Find("Face/Tab");
      return tab->Find("Said")->IsShown() && tab->LocalScale().x > 0.01f;
    });
  };
  EXPECT_EQ(named(), 9);
  Tap("OneMore");
  Play(1);
  EXPECT_EQ(named(), 0) << "beside the picked card's large name";
  ASSERT_TRUE(PlayUntil([] { return Part("Buttons").IsShown(); }));
  Tap("Finish");
  ASSERT_EQ(PlayLesson(), "0");

  EXPECT_EQ(Join(Said(), " "), "command echo good echo good echo again good great end");
  EXPECT_THAT(Stars(), ElementsAre(2, 2));
  const Texts asked = ReportedWords();
  // Three cards and the one more, with no word asked twice.
  EXPECT_EQ(std::set(asked.begin(), asked.end()).size(), 4u);
}

TEST_F(WordReviewsTest, ALessonOfNothingButMistakesIsDoneThoughTheChildNeverSpeaks) {
  SetReviewWords({"ant", "bee", "owl"});
  // The lesson has no words of its own, so the missed ones alone must carry it to the end code 0.
  Config()["words"] = Json::object();
  AddTalking("MistakeReview");
  Seat(ChildKind::Silent);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), IsEmpty());
}

TEST_F(WordReviewsTest, AReviewExpectsAWordAsTheLessonDid) {
  SetWords({"B"});
  WordData(0)["spell"] = "bee";
  // Builds the missed words from the lesson's words as they are now, so the changed spell has to
  // be set before.
  standIn->Learn({{"review_data", {{"error_words", Config()["words"]}}}});
  const Texts modules{"ReadAfterMeModule", "VocabReviewReadingModule", kWeek,
                      "ReadAfterMeReviewModule", "MistakeReview"};
  for (const std::string& module : modules) AddTalking(module);
  Score({"0.5"});  // the word review asks for more
  Seat(ChildKind::Right);
  ASSERT_EQ(PlayLesson(), "0");
  Texts expected;
  for (const HostCall& call : host.Heard("Eval")) expected.push_back(call.Text(0));
  // One evaluation for each of the five modules, and in none of them the name B.
  EXPECT_EQ(expected, Texts(modules.size(), "bee"));
}

TEST_F(WordReviewsTest, AGroupIsMatchedByLinesOrTapsAndPaysForItsOwnMistakes) {
  SetReviewWords({}, {"ant", "bee", "owl", "hen"});
  AddTalking("LearnedVocabReview");
  Reach();
  AwaitGroup();
  Frames(2);
  EXPECT_TRUE(Part("Hand").IsShown()) << "at once, the first time";
  const int first = Card(0).TheIndex;

  Drag(*Card(0).object, *Card(1).object);  // these three count for nothing
  Drag(*Card(0).object, Part("Kitten"));
  Touch(WordOf(0));
  // Wrong lines like this one bring the first group down to 2 stars. The second group counts
  // afresh and earns 3.
  Drag(*Card(0).object, WordOf(1));
  // A line may also start at the word and end at the picture.
  Drag(WordOf(0), *Card(0).object);
  Drag(*Card(1).object, WordOf(0));  // which is taken
  // The next tap replaces this choice, so the word tapped after it is joined with picture 1. Were
  // picture 2 still chosen, the pair would be wrong and there would be one thread instead of two.
  Touch(*Card(2).object);
  Touch(*Card(1).object);
  Touch(WordOf(1));
  EXPECT_EQ(Threads(), 2);
  Drag(*Card(2).object, WordOf(2));

  AwaitGroup();
  // Four words do not fill two groups of three, so after the one new word the second group starts
  // again with the first group's.
  EXPECT_EQ(Card(1).TheIndex, first);
  // The hand has helped once already and now comes only after 5 seconds without a move.
  EXPECT_NEAR(SecondsUntil([] { return Part("Hand").IsShown(); }), 5, 0.2);
  for (int i = 0; i < 3; ++i) Drag(*Card(i).object, WordOf(i));
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(2, 3));
  EXPECT_EQ(Transcript(), "great great end");
}

TEST_F(WordReviewsTest, OnlyTheLastPicturesStayUntilSheHasPraised) {
  SetReviewWords({}, {"ant", "bee", "owl", "hen"});
  AddTalking("LearnedVocabReview");
  // The praise takes 4 seconds. The next group is ready after 2, while she is still speaking, but
  // 3 seconds after the last match the pictures have not moved yet.
  Lines({"great"}, 4);
  Reach();
  const auto match = [&] {
    AwaitGroup();
    for (int i = 0; i < 3; ++i) Drag(*Card(i).object, WordOf(i));
  };
  match();
  EXPECT_NEAR(SecondsUntil([] { return Card(0).CanDrag; }), 1 + 0.5 + 0.5, 0.2);
  match();
  Play(3);
  EXPECT_EQ(Running()->ContentGO->LocalPosition().x, 0);
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(WordReviewsTest, TwoHandsMatchTwoPicturesAtATime) {
  SetReviewWords({}, {"ant", "bee", "owl", "hen", "cow", "pig"});
  AddTalking("LearnedVocabReview");
  Reach();
  AwaitGroup();
  Hand left(0), right(1);
  const auto awaitBoth = [&] {
    ASSERT_TRUE(PlayUntil([&] { return !left.Busy() && !right.Busy(); }));
  };
  // A Hand only begins its drag here and carries it on while frames are played. The other one
  // starts three frames later, so both lines are drawn at the same time.
  left.Drag(*Card(0).object, WordOf(0));
  Frames(3);
  right.Drag(*Card(1).object, WordOf(1));
  awaitBoth();
  EXPECT_EQ(Threads(), 2);
  Drag(*Card(2).object, WordOf(2));

  AwaitGroup();
  left.Drag(WordOf(0), *Card(0).object);
  Frames(3);
  right.Tap(*Card(0).object);  // which then has its word, and no other is judged by it
  awaitBoth();
  // Tapping the word first shows whether picture 0 is still chosen: it would be judged with the
  // wrong word, and the second group would lose its 3 stars.
  for (const int card : {1, 2}) {
    Touch(WordOf(card));
    Drag(*Card(card).object, WordOf(card));
  }
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
  EXPECT_EQ(Logged("Exception"), 0);
}

TEST_F(WordReviewsTest, OfTwoWordsThatReadAlikeEitherIsRight) {
  Json past = Config()["words"];
  for (int words = 0; Json & word : past) {
    word["id"] = "past " + TextOf(word["id"]);
    // Gives ant, Ant, ant, which differ in nothing but the capital.
    word["name"] = word["word"] = ++words % 2 ? "ant" : "Ant";
  }
  standIn->Learn({{"review_data", {{"past_words", past}}}});
  AddTalking("LearnedVocabReview");
  Reach();
  AwaitGroup();
  Drag(*Card(0).object, WordOf(1));
  // WordOf(1) is looked up anew and need not be the word that picture 0 has just taken.
  Drag(*Card(1).object, WordOf(1));
  Drag(*Card(2).object, WordOf(2));
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(WordReviewsTest, BesideAMissedWordLiesNoOtherThatReadsLikeIt) {
  SetReviewWords({"Ant", "ant", "bee"});
  AddTalking("MistakeReview");
  const auto& review = Reach<MistakeReview>();
  Answers answers;
  // The comma runs ListAnswers first and then gives the test of its result, so the wait ends as
  // soon as there is something to pick.
  ASSERT_TRUE(PlayUntil([&] { return review.ListAnswers(answers), !answers.moves.empty(); }));
  const bool asksForBee = ReportedWords().back() == "bee";
  // Which word comes first is not fixed. For bee all three can lie there; for either ant the other
  // one is left out, which leaves 2.
  EXPECT_EQ(answers.moves.size(), asksForBee ? 3u : 2u);
}

TEST_F(WordReviewsTest, MissedWordsEarnStarsByPickingAndColoursByReading) {
  SetWords({"ant", "bee", "owl"});
  WordData(2).erase("normal_audio");  // so nobody asks for it
  standIn->Learn({{"review_data", {{"error_words", Config()["words"]}}}});
  AddTalking("MistakeReview", {{"short_encourage", Lines({"courage"})}});
  Score({"0.1", "0.4"});
  auto& review = Reach<MistakeReview>();
  // Two words can be asked for, with 3 stars each.
  EXPECT_EQ(review.TotalStar, 6);
  // The count is taken once, when the inner lambda is made, so the wait is for a further
  // evaluation and not for one that an earlier word has left.
  const auto colourAfterReading = [&] {
    EXPECT_TRUE(
        PlayUntil([&, before = host.Count("Eval")] { return host.Count("Eval") > before; }));
    Play(0.7);
    return review.object->FindBelow<ColouringPicture>()->Mask();
  };
  const auto pick = [&](bool right) {
    Answers answers;
    ASSERT_TRUE(PlayUntil([&] { return review.ListAnswers(answers), !answers.moves.empty(); }));
    // Takes the first answer that is right or wrong as wanted. There must be one, since the result
    // of find is used unchecked.
    Touch(*std::ranges::find(answers.moves, right, &Answers::Move::right)->object);
  };

  pick(false);
  pick(true);
  // The score 0.1 leaves the picture without colour, while 0.4 for the next word colours it fully.
  EXPECT_EQ(colourAfterReading(), 0);
  const SceneObject& lastLantern = *review.object->Find("Lantern3/Lit");
  EXPECT_FALSE(lastLantern.IsShown());
  AwaitClip("courage");  // and no pick follows
  EXPECT_EQ(colourAfterReading(), 1);
  EXPECT_TRUE(lastLantern.IsShown());
  ASSERT_EQ(PlayLesson(), "0");
  // A single entry for two words: it belongs to the one that was picked, and the wrong pick has
  // cost it a star.
  EXPECT_THAT(Stars(), ElementsAre(2));
  EXPECT_THAT(ReportedWords(), testing::UnorderedElementsAre("ant", "bee"));
  EXPECT_EQ(host.Heard("Eval").at(1).Text(0), ReportedWords()[1]);
}

TEST_F(WordReviewsTest, ModulesWithoutEnoughContentOrAnyLineEndByThemselves) {
  SetWords({});
  SetPages({});
  SetReviewWords({}, {"ant", "bee"});
  const Texts played{kWeek,
                     "LearnedVocabReview",
                     "VocabReviewReadingModule",
                     "ReadAfterMeModule",
                     "ReadAfterMeModule_L0",
                     "SelectSpellingModule",
                     "QuestionAnswer",
                     "PicBookVocabModule"};
  // Without missed words these two do not even start, so they are absent from the started modules.
  // The eight others do start and must find their own way out.
  for (const char* dropped : {"MistakeReview", "ReadAfterMeReviewModule"}) AddModule(dropped);
  for (const std::string& name : played) AddModule(name);
  Prefs().SetInt("_USER_SELECTED", 1);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_EQ(StartedModules(), played);
  // Two past words are too few for a group of three pictures.
  EXPECT_EQ(Logged("review word count is Too little, the num is 2"), 1);
  EXPECT_EQ(Logged("can't go on"), 0);
  EXPECT_THAT(Stars(), IsEmpty());
}

}  // namespace
}  // namespace nimbra

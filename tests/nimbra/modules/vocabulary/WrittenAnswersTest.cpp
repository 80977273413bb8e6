/*
 * Checks two quizzes, one with answer cards to tap and one with word tiles to tap or drag, by
 * their stars, their reports and the clips that were heard. Each fixture builds the lesson data
 * and brings the lesson to a known clip; the tests then touch cards or tiles and let time pass,
 * since whether a touch counts depends on when it comes. Stars and transcript are compared at the
 * end, after PlayLesson has run out the rest.
 */
#include <gmock/gmock.h>

#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "engine/ui/Text.h"
#include "nimbra/modules/vocabulary/quiz/QuestionAnswer.h"
#include "nimbra/modules/vocabulary/quiz/SelectSpellingModule.h"
#include "nimbra/modules/vocabulary/quiz/SelectWordDragItem.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

class QuestionAnswerTest : public VocabularyTest {
 protected:
  // Its second option is the right one.
  Json Exercise(const std::string& id, int options) {
    // The recording carries the id as its name and lasts 2 s, so AwaitClip and Transcript can tell
    // the exercises apart. With a single option, no index equals 1 and the exercise has no right
    // answer.
    Json exercise{{"id", id}, {"content", {{"text", id}, {"transcript_id", Lines({id}, 2)[0]}}}};
    for (int i = 0; i < options; ++i)
      exercise["options"].push_back({{"content", {{"text", "an option"}}}, {"is_answer", i == 1}});
    return exercise;
  }
};

TEST_F(QuestionAnswerTest, OnlyARightFirstTapIsWorthThreeStarsAndATapRestartsTheClock) {
  AddTalking("QuestionAnswer",
             {{"exercises", {Exercise("first", 2), Exercise("second", 6), Exercise("third", 3)}}});
  EXPECT_EQ(Reach().TotalStar, 9);
  AwaitClip("first");
  EXPECT_FALSE(Running()->object->Find("Answers/C")->IsShown());
  SceneObject& card = Part("Answers/A");
  // In world coordinates, because the card's origin need not be its middle. Without a picture the
  // text belongs there.
  const Vec3 middle = card.ToWorld(Vec3(card.LocalRect().Center(), 0));
  EXPECT_LT(glm::distance(middle, card.Find("Text")->Position()), 0.01f) << "without a picture";
  // Too early to count: the transcript has no "oops" for it, and the exercise still earns its
  // three stars.
  Tap("Answers/A");  // while she reads
  Play(2);
  Tap("Answers/B");
  // The second tap on the right card must change nothing; "great" is heard once.
  Tap("Answers/B");

  AwaitClip("second");
  // Just past the 2 s of reading, so taps count from here. The second tap on D brings no further
  // "oops", but one wrong tap is enough to leave a single star.
  Play(2.1);
  Tap("Answers/D");
  Play(2);
  Tap("Answers/D");
  Tap("Answers/B");

  AwaitClip("third");
  Play(2 + 1);
  // Measures how long it takes until a card has grown by more than 5 percent. The cards do so one
  // after the other, B about a quarter of a second after A.
  const auto nods = [this](const char* answer) {
    return SecondsUntil([&] { return Part(answer).LocalScale().x > 1.05f; });
  };
  EXPECT_NEAR(nods("Answers/A"), 5.2, 0.15);
  EXPECT_NEAR(nods("Answers/B"), 0.25, 0.1);
  Play(12);
  Tap("Answers/A");
  // The 20 s are counted from the tap just made, although 12 s and more had gone by before it.
  // Running out of time gives the second "oops" of this exercise and one star.
  EXPECT_NEAR(SecondsUntil([&] { return Stars().size() == 3; }), 20, 0.2);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 1, 1));
  EXPECT_EQ(Transcript(), "start first great second oops great third oops oops end");
}

TEST_F(QuestionAnswerTest, TheAnswersAreRememberedButForAYesWhatItWasAskedAbout) {
  const auto side = [&](const std::string& text, const std::string& picture) -> Json {
    return {{"text", text}, {"image_url", picture.empty() ? "" : Picture(picture)}};
  };
  const auto ask = [](const Json& question, const Json& answer) -> Json {
    return {{"content", question}, {"options", {{{"content", answer}, {"is_answer", true}}}}};
  };
  // The answer's own picture is remembered for "dog" and "please". For "yes" a thumb would say
  // nothing, so the cat from the question is kept.
  AddTalking("QuestionAnswer", {{"exercises",
                                 {ask(side("Who barks?", "bone"), side("dog", "dog")),
                                  ask(side("Is this a cat?", "cat"), side("yes", "thumb")),
                                  ask(side("What do you say?", ""), side("please", "hands"))}}});
  const QuestionAnswer& module = Reach<QuestionAnswer>();
  Seat(ChildKind::Right);
  ASSERT_TRUE(PlayUntil([&] { return module.Named().size() == 3; }));
  Texts pictures;
  for (const Learnt& item : module.Named()) pictures.push_back(Split(item.picture, '/').back());
  EXPECT_THAT(pictures, ElementsAre("dog.png", "cat.png", "hands.png"));
}

TEST_F(QuestionAnswerTest, EachQuestionThatIsAskedHasItsAnswerAmongTheCards) {
  Json last = Exercise("last", 6);
  // Moves the right option from the second place to the sixth, where it still has to reach a card.
  // "none" has no right option, is not asked and adds nothing to TotalStar.
  std::swap(last["options"][1], last["options"][5]);
  AddTalking("QuestionAnswer", {{"exercises", {Exercise("none", 1), last}}});
  EXPECT_EQ(Reach().TotalStar, 3);
  Seat(ChildKind::Right);
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
  EXPECT_EQ(Transcript(), "start last great end");
}

class SelectSpellingTest : public VocabularyTest {
 protected:
  void Begin(const Texts& range) {
    AddTalking("SelectSpellingModule", {{"available_pages_range", range},
                                        {"command_sentence", Lines({"command"}, 3)},
                                        {"session_rule", Lines({"rule"})}});
    Reach();
    AwaitClip("command");
  }
  // Runs on until the module itself offers a move, that is, until the tiles can be dragged.
  void AwaitTiles() {
    const auto& module = Reach<SelectSpellingModule>();
    Answers answers;
    ASSERT_TRUE(PlayUntil([&] { return module.ListAnswers(answers), !answers.moves.empty(); }));
  }

  static std::vector<SelectWordDragItem*> Tiles() { return AllShown<SelectWordDragItem>(); }
  static Texts Written() {
    Texts words;
    for (const SelectWordDragItem* tile : Tiles()) words.push_back(tile->SelfText->GetText());
    return words;
  }
  // Takes the first shown tile that is right or wrong as asked, and such a tile must be there, as
  // the search result is used unchecked. Without a target it taps the tile; with one it drags it
  // there.
  void Touch(bool right, const std::string& onto = {}) {
    const std::vector<SelectWordDragItem*> tiles = Tiles();
    const SceneObject& tile =
        *(*std::ranges::find(tiles, right, &SelectWordDragItem::IsRight))->object;
    onto.empty() ? LessonTest::Touch(tile) : Drag(tile, Part(onto));
  }
  size_t Matches() const { return Reports(E_DATA_TYPE::MatchResult).size(); }
};

TEST_F(SelectSpellingTest, EachWrongPressCostsOneStarButNeverTheLast) {
  // An empty range gives three rounds here. Their reports add up to 1 + 2 + 3: a drop on the title
  // is not reported, and neither is a press after the right word is in place.
  Begin({});
  AwaitTiles();
  Touch(true, "Title");
  EXPECT_EQ(Matches(), 0u);
  Touch(true, "Slot");
  Touch(false);  // too late to count

  AwaitTiles();
  Touch(false);
  Touch(true);

  AwaitTiles();
  Touch(false, "Title");
  Touch(false, "Slot");
  Touch(false);
  // Two minutes of waiting neither end the round nor cost a star; the two reported mistakes alone
  // bring it down to 1.
  Play(120);
  Touch(true);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 2, 1));
  EXPECT_EQ(Matches(), 1u + 2 + 3);
}

TEST_F(SelectSpellingTest, WhileTheChildWaitsTheTilesOnlyWobble) {
  Begin({"0"});
  AwaitTiles();
  const size_t shown = Running()->object->ChildCount();
  std::vector<SelectWordDragItem*> tiles = Tiles();
  for (int wobble = 0; wobble < 5; ++wobble) {
    // All tiles must be turned in the same frame. The 0.6 s afterwards let them come to rest, or
    // the next wait would end at once.
    const auto turns = [](auto* tile) { return tile->object->LocalEuler().z != 0; };
    EXPECT_NEAR(SecondsUntil([&] { return std::ranges::all_of(tiles, turns); }), 3.5, 0.7);
    Play(0.6);
    // No child has been added to the module, so nothing but the wobble prompts the child.
    EXPECT_EQ(Running()->object->ChildCount(), shown);
  }
  EXPECT_EQ(TimesHeard("command"), 1);
  Touch(true, "Slot");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3));
}

TEST_F(SelectSpellingTest, LockedTilesTakeTapsButNoDrags) {
  SetWordCount(5);
  Begin({"4", "2"});
  EXPECT_THAT(Written(), UnorderedElementsAre("pig", "cat", "dog"));
  // There is no AwaitTiles before this, so the command is still being read. The drag has no
  // effect, while the tap after it completes the round.
  Touch(true, "Slot");
  EXPECT_EQ(Matches(), 0u);
  Touch(true);
  AwaitTiles();
  EXPECT_THAT(Written(), UnorderedElementsAre("fish", "cat", "dog"));

  ModuleRegistry::S().Add<SelectSpellingModule>();  // else no check would stop it
  // After the return the rule is read again and the current word is said, and the round can still
  // earn all its stars.
  GoAway();
  Play(3);
  ComeBack();
  AwaitClip("fish-normal");
  Touch(true);
  ASSERT_EQ(PlayLesson(), "0");
  EXPECT_THAT(Stars(), ElementsAre(3, 3));
  EXPECT_THAT(Transcript(),
              testing::StartsWith("start command pig-normal great welcome rule fish-normal"));
}

TEST_F(SelectSpellingTest, AWordInTheOtherHandGoesHomeWhenTheRightOneIsPlaced) {
  Begin({"0"});
  AwaitTiles();
  const std::vector<SelectWordDragItem*> tiles = Tiles();
  const SceneObject& wrong =
      *(*std::ranges::find(tiles, false, &SelectWordDragItem::IsRight))->object;
  const Vec3 home = wrong.Position();
  // Finger 1 holds the wrong tile while Touch works with another. It is not lifted, so the tile
  // has to go home by itself, and without being reported as a try.
  Service<Input>().Press(ScreenCenter(wrong), 1);
  Service<Input>().Move(ScreenCenter(Part("Title")), 1);
  Frames(2);
  EXPECT_GT(glm::distance(wrong.Position(), home), 1);
  Touch(true, "Slot");
  EXPECT_LT(glm::distance(wrong.Position(), home), 0.01f);
  EXPECT_EQ(Matches(), 1u);
}

TEST_F(SelectSpellingTest, OtherWordsFillUpAndSpareTilesHide) {
  SetWords({"cat", "dog"});
  // The range names only "cat"; "dog" comes from outside it. With two words in all, just two tiles
  // are shown.
  Begin({"0"});
  EXPECT_THAT(Written(), UnorderedElementsAre("cat", "dog"));
}

TEST_F(SelectSpellingTest, NoOtherTileSaysWhatTheDrawingCouldMeanToo) {
  SetWords({"sheep", "Sheep", "baa", "cow", "dog"});
  // "baa" now shares the drawing of "sheep", and "Sheep" differs only in its capital, so just
  // "cow" and "dog" are left as wrong tiles.
  WordData(2)["pic-cartoon-color"] = WordData(0)["pic-cartoon-color"];
  Begin({"0"});
  EXPECT_THAT(Written(), UnorderedElementsAre("sheep", "cow", "dog"));
}

}  // namespace
}  // namespace nimbra

/*
 * Plays whole lessons around a module that asks for the word of a picture, and checks stars,
 * spoken clips, pictures and calls to the host. In a typical case Add puts the module with its
 * lines and word range into the lesson, Score lays out the results of the coming evaluations,
 * Reach runs up to the module, and PlayLesson plays the rest and gives the end code. The
 * transcript then shows the path taken: great or good after a passed answer, oops, it-is and the
 * word's own clip after a missed one.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/modules/vocabulary/words/WhatIsThisModule.h"
#include "tests/nimbra/modules/vocabulary/VocabularyTest.h"

namespace nimbra {
namespace {

class WhatIsThisModuleTest : public VocabularyTest {
 protected:
  // The range lists word indices as text, in the order of asking. The three kinds of line get
  // different clips, so a transcript tells which of them was spoken.
  void Add(const Texts& range) {
    AddTalking("WhatIsThisModule", {{"available_pages_range", range},
                                    {"command_sentence", Lines({"what"})},
                                    {"feedback_command", Lines({"it-is"})},
                                    {"session_rule", Lines({"rule"})}});
  }
};

TEST_F(WhatIsThisModuleTest, TheScoreDecidesStarsAndReaction) {
  // Index 2 stands here twice and is asked twice: fish, cat, fish. Three questions of up to 3
  // stars make the total of 9.
  Add({"2", "0", "2"});
  // 0.39 and 0.4 lie on either side of the pass mark: the one brings oops and 1 star, the other
  // good and 3 stars. 0.9 earns no more stars than 0.4, but a great.
  Score({"0.9", "0.39", "0.4"});
  WhatIsThisModule& module = Reach<WhatIsThisModule>();
  EXPECT_EQ(module.TotalStar, 9);

  AwaitClip("great");
  Play(0.3);
  EXPECT_EQ(module.CorrectImage->alpha, 1);
  EXPECT_EQ(module.WordText->GetText(), "fish");
  AwaitClip("cat-normal");
  EXPECT_EQ(module.CorrectImage->alpha, 0);
  EXPECT_EQ(module.WordText->GetText(), "cat");

  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), "start what great what oops it-is cat-normal what good end");
  EXPECT_EQ(Stars(), (std::vector{3, 1, 3}));
  EXPECT_EQ(Reports(E_DATA_TYPE::WordInfo).size(), 3);
}

TEST_F(WhatIsThisModuleTest, TheHostRecordsTheAnswerAndMakesAVideoOfIt) {
  // Blanks and capitals must not reach the evaluation: " Dawg " is sent as dawg. The word's name
  // stays dog, and that is what the video call gets.
  WordData(1).update({{"spell", " Dawg "}, {"dubber_with_id", "dubber"}});
  Add({"1"});
  Seat(ChildKind::Right);
  Reach();
  const std::string folder = UserDataManager::S().SavePath() + "/WhatIsThisModule/Word_1_SayIt/";
  const std::string prefix = LessonRoom::S().CurrentPrefix;
  PlayLesson();

  // The list is both the filter and the expected order: evaluation, upload, then video.
  const Texts steps = {"Eval", "UploadCaptures", "VideoGenerate"};
  ASSERT_EQ(host.Methods(steps), steps);
  const HostCall eval = host.Heard("Eval")[0];
  EXPECT_EQ(eval.Text(0), "dawg");
  EXPECT_EQ(eval.Text(1), folder + prefix + "SayIt_1.wav");
  const HostCall video = host.Heard("VideoGenerate")[0];
  EXPECT_EQ((Texts{video.Text(0), video.Text(1), video.Text(2), video.Text(3), video.Text(5)}),
            (Texts{folder, "id-dog", WordData(1)["pic-cartoon-color"], "dog", "dubber"}));
  EXPECT_EQ(std::ranges::count(host.Heard("EventTrack"), "Repetition",
                               [](const HostCall& call) { return call.Text(0); }),
            1);
}

TEST_F(WhatIsThisModuleTest, EveryChildReachesTheEndAlsoWithoutAnySentence) {
  AddModule("WhatIsThisModule");
  const std::pair<ChildKind, int> children[] = {
      {ChildKind::Right, 3}, {ChildKind::Wrong, 1}, {ChildKind::Silent, 1}};
  for (const auto& [kind, stars] : children) {
    // Calls heard from the child before would otherwise still be in the list.
    host.calls.clear();
    Seat(kind);
    ASSERT_EQ(PlayLesson(), "0");
    // Round brackets make three entries of one value, for the three words; braces would make the
    // two entries 3 and stars.
    EXPECT_EQ(Stars(), std::vector(3, stars));
  }
  Seat(ChildKind::Random);  // it pauses too, and may skip the module
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(WhatIsThisModuleTest, EachPictureIsWrappedUntilItIsTheChildsTurn) {
  Add({"0", "0"});  // the last one may be the first one, too
  Score({"1", "1"});
  const WhatIsThisModule& module = Reach<WhatIsThisModule>();
  const SceneObject& paper = *module.Wrapping->object->Find("Left");
  for (size_t word = 0; word < 2; ++word) {
    AwaitClip("what");
    EXPECT_EQ(paper.LocalScale().x, 1);
    // Word 0 waits for the first Eval and word 1 for the second, so the call left over from the
    // first question cannot end the second wait early.
    ASSERT_TRUE(PlayUntil([&] { return host.Heard("Eval").size() > word; }));
    EXPECT_EQ(paper.LocalScale().x, 0);
    AwaitClip("great");
  }
  AwaitClip("end");
  Play(0.5);
  EXPECT_EQ(paper.LocalScale().x, 1) << "all bow before the closed present";
}

TEST_F(WhatIsThisModuleTest, AHostThatNeverAnswersCostsOnlyStars) {
  Add({"0"});
  // Takes the call and gives no result, so the module has to stop waiting by itself. It then goes
  // on as after a missed answer, with 1 star.
  host.On("Eval", [](const HostCall&) {});
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), "start what oops it-is cat-normal end");
  EXPECT_EQ(Stars(), std::vector{1});
}

TEST_F(WhatIsThisModuleTest, ARangeWithoutAnyWordLeadsStraightToTheEnd) {
  // Three words have the indices 0 to 2, so 3 lies just behind them and -1 before them. Both are
  // logged and dropped, and the lesson ends with -4 instead of 0.
  Add({"3", "-1"});
  EXPECT_EQ(PlayLesson(), "-4");
  EXPECT_EQ(Transcript(), "start end");
  EXPECT_EQ(Logged("which is no word"), 2);
}

TEST_F(WhatIsThisModuleTest, AnAnimationLoopsSilentlyFromTheStart) {
  Animate(0);
  Add({"0", "1"});
  Score({"1", "1"});
  const WordPicture& picture = *Reach<WhatIsThisModule>().WordImage;
  AwaitClip("great");
  EXPECT_EQ(picture.Picture->texture->name, "pictures___cat-background.png");
  // One run takes about 2 seconds, so a greater time means that the animation went round while the
  // question was open.
  EXPECT_GT(picture.Animation->Time(), 2);

  AwaitClip("what");
  EXPECT_EQ(picture.Picture->texture->name, "pictures___dog-color.png");
  EXPECT_FALSE(picture.IsAnimated());
  EXPECT_EQ(Logged("PlaySound url"), 0);
}

TEST_F(WhatIsThisModuleTest, ALettersAnimationWaitsForTheAnswer) {
  // In an alphabet lesson the still picture stays through question and praise. The animation then
  // runs once, with its sound, and its 2 seconds pass before the end clip.
  lesson["type"] = "alphabet";
  Animate(0);
  Add({"0"});
  Score({"1"});
  const WordPicture& picture = *Reach<WhatIsThisModule>().WordImage;
  AwaitClip("great");
  EXPECT_EQ(picture.Picture->texture->name, "pictures___cat-color.png");

  ASSERT_TRUE(PlayUntil([&] { return picture.IsAnimated(); }));
  EXPECT_NEAR(AwaitClip("end"), 2, 0.1);
  EXPECT_EQ(Logged("PlaySound url"), 1);
}

// --- Away and back ---

struct Absence {
  // Becomes the last part of the test's name in gtest, so it must be unique and consist of letters
  // and digits.
  const char* name;
  const char* during;
  std::vector<std::string> scores;
  const char* heard;
  int stars;
};

// Adds the parameter to the existing fixture; testing::TestWithParam would bring in testing::Test
// a second time.
class WhatIsThisAwayTest : public WhatIsThisModuleTest,
                           public testing::WithParamInterface<Absence> {};

TEST_P(WhatIsThisAwayTest, TheChildLosesNothing) {
  Add({"0"});
  Score(GetParam().scores);
  const LessonModule& module = Reach();
  AwaitClip(GetParam().during);
  GoAway();
  Play(20);
  ASSERT_TRUE(module.IsInPause);

  // A 1 is ready for whatever is asked after the return. Oops thus still reaches 3 stars through a
  // second question, while Answer and Word keep their 1 star, because the solution was already
  // being told.
  Score({"1"});
  ComeBack();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), GetParam().heard);
  EXPECT_EQ(Stars(), std::vector{GetParam().stars});
}

INSTANTIATE_TEST_SUITE_P(
    During, WhatIsThisAwayTest,
    testing::Values(
        Absence{"Question", "what", {"0"}, "start what welcome rule great end", 3},
        Absence{"Praise", "great", {"1"}, "start what great end welcome", 3},
        Absence{"Oops", "oops", {"0"}, "start what oops welcome what great end", 3},
        Absence{"Answer", "it-is", {"0"}, "start what oops it-is welcome cat-normal end", 1},
        Absence{"Word", "cat-normal", {"0"}, "start what oops it-is cat-normal welcome end", 1}),
    [](const auto& info) { return info.param.name; });

// Without an interruption the lesson's time runs on, and the recorder hears only silence.
TEST_F(WhatIsThisModuleTest, AnAnswerThatComesWhileTheChildIsAwayDoesNotCount) {
  Add({"0"});
  // The 0 is spent on the single evaluation within the 90 seconds, and no oops may follow from it.
  // The 1 is left for the answer after the return.
  Score({"0", "1"});
  LessonModule& module = Reach();
  AwaitClip("what");
  module.IsInPause = true;
  Play(90);
  ASSERT_EQ(host.Count("Eval"), 1);

  LessonModule::Current()->OnUserBack();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Transcript(), "start what welcome rule great end");
  EXPECT_EQ(Stars(), std::vector{3});
}

}  // namespace
}  // namespace nimbra

/*
 * Runs a small module built on WordPictureModule to check how a word's card is shown, animated and
 * sent away. LookModule goes through the words and notes in stage which step comes next; the tests
 * let PlayTo run the lesson up to such a step and then look at positions, textures and times. The
 * stages come round again with each word, so a test gets to the next word by waiting for a stage
 * that differs from the present one.
 */
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/modules/vocabulary/words/WordPictureModule.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class LookModule : public WordPictureModule {
 public:
  // Set just before a step begins, so whoever sees a new value finds that step at its start.
  // kIsClosed comes once, after the last word.
  enum Stage { kBefore, kReads, kPlays, kFlies, kIsClosed } stage = kBefore;
  using WordPictureModule::CartoonPicture, WordPictureModule::MovedPicture;

 private:
  Routine Story() override {
    for (const int word : AvailableWords()) {
      stage = kReads;
      ShowWord(word);
      // Not awaited: the word is spoken while the content is still sliding.
      SlideIn(ContentGO);
      co_await SayWord(word);
      stage = kPlays;
      // The flight of the word before left this card tilted at the far end, so it has to be put
      // back before it is shown again.
      ResetMoveImage();
      co_await PlayWordAnimation();
      stage = kFlies;
      co_await MovedImageOut();
    }
    CloseWords();
    stage = kIsClosed;
  }
};

class WordPictureModuleTest : public LessonTest {
 protected:
  WordPictureModuleTest() {
    Define<LookModule>();
    // Both cards lie at 0,20, so the moved one takes over exactly where the first one lay. Away
    // marks the end of its flight.
    BuiltIn().Define("LessonModule/LookModule.xml", R"(
      <Object anchor="fill">
        <LookModule ContentGO="Content" CartoonImage_Rect="Card" WordText="Card/Word"
                    MovedImage_Rect="Moved" MovedWordText="Moved/Word" MoveEndTransform="Away"/>
        <Object name="Content">
          <LessonModule.Parts.PictureCard name="Card" at="0,20"/>
          <LessonModule.Parts.PictureCard name="Moved" at="0,20"/>
          <Object name="Away" at="-1500,200"/>
        </Object>
      </Object>)");
    AddModule("LookModule",
              {{"start_sentence", Lines({"start"})}, {"end_sentence", Lines({"end"})}});
  }

  // Gives the seconds that it took.
  double PlayTo(LookModule::Stage stage) {
    SCOPED_TRACE(stage);
    // The cast is unchecked, so a LookModule must be running whenever the condition is tested.
    return SecondsUntil([&] { return static_cast<LookModule*>(Running())->stage == stage; });
  }
};

TEST_F(WordPictureModuleTest, ACardIsShownAnimatedAndSentAway) {
  Animate(0);
  LookModule& module = Reach<LookModule>();
  SceneObject& moved = *module.MovedImage_Rect;
  PlayTo(LookModule::kReads);
  const Vec3 home = module.ContentGO->Position();
  Play(0.5);
  EXPECT_TRUE(Near(module.ContentGO->Position(), home)) << "the first word does not slide in";
  EXPECT_EQ(module.CartoonPicture->Picture->texture->name, "pictures___cat-color.png");
  EXPECT_FALSE(moved.IsShown());

  PlayTo(LookModule::kPlays);
  EXPECT_TRUE(moved.IsShown() && !module.CartoonImage_Rect->IsShown());
  EXPECT_EQ(module.MovedPicture->Picture->texture->name, "pictures___cat-background.png");
  EXPECT_EQ(module.MovedWordText->GetText(), "cat");
  // One full run of the animation lies between the two stages.
  EXPECT_NEAR(PlayTo(LookModule::kFlies), 2, 0.1);
  EXPECT_EQ(Logged("PlaySound url"), 1);

  Play(0.75);
  EXPECT_NEAR(moved.LocalEuler().z, 10, 0.01);
  EXPECT_TRUE(Near(moved.Position(), module.MoveEndTransform->Position(), 0.5f));

  PlayTo(LookModule::kReads);
  // From the second word on there is a slide: the content starts more than 5 units to the right
  // and is home before the card flies.
  EXPECT_GT(module.ContentGO->Position().x, home.x + 5);
  EXPECT_EQ(module.WordText->GetText(), "dog");
  PlayTo(LookModule::kFlies);
  EXPECT_TRUE(Near(module.ContentGO->Position(), home));
  // The flight is just beginning, hence the tolerance. Without the reset the card would still be
  // near -1500,200 with its tilt of 10 degrees.
  EXPECT_TRUE(Near(moved.AnchoredPosition(), {0, 20}, 10));
  EXPECT_LT(moved.LocalEuler().z, 5);

  PlayTo(LookModule::kIsClosed);
  EXPECT_FALSE(module.ContentGO->IsShown());
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Join(Heard(), " "), "start cat-normal dog-normal fish-normal end");
  EXPECT_EQ(Reports(E_DATA_TYPE::WordInfo).at(2).at("WordID"), "id-fish");
}

TEST_F(WordPictureModuleTest, AnAnimationThatCannotBeBuiltLeavesTheStillPicture) {
  Animate(0);
  Animate(1);
  WordData(1)["animation_rectangular_jsonV2"] = Publish("skeletons/broken.json", "{");
  LookModule& module = Reach<LookModule>();
  PlayTo(LookModule::kFlies);
  // Weak pointers, because shared ones would keep the picture and the skeleton alive themselves.
  // The assertion below makes sure that there was a skeleton at all; otherwise its being gone
  // later would prove nothing.
  const std::weak_ptr<Texture> background = module.MovedPicture->Picture->texture;
  const std::weak_ptr<const Skeleton> skeleton = module.MovedPicture->Animation->GetSkeleton();
  ASSERT_FALSE(skeleton.expired());

  PlayTo(LookModule::kReads);
  // Covers both the spoken word and the animation step. A single run would already take 2 seconds,
  // so below 1.2 none was played.
  EXPECT_LT(PlayTo(LookModule::kFlies), 1.2);
  EXPECT_EQ(module.MovedPicture->Picture->texture->name, "pictures___dog-color.png");
  EXPECT_TRUE(background.expired() && skeleton.expired());
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(WordPictureModuleTest, TheCardWaitsForAChildWhoHasGoneAway) {
  LookModule& module = Reach<LookModule>();
  PlayTo(LookModule::kReads);
  GoAway();
  Play(20);
  EXPECT_TRUE(module.IsInPause);
  // Reading a word takes far less than 20 seconds, so it is the pause that holds the story here.
  // After the return the word is not spoken again.
  EXPECT_EQ(module.stage, LookModule::kReads);

  ComeBack();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Join(Heard(), " "), "start cat-normal dog-normal fish-normal end");
}

}  // namespace
}  // namespace nimbra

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
  enum Step { Read = 2, Watch, Fly, EndSentence };
  using WordPictureModule::CartoonPicture, WordPictureModule::MovedPicture;

 private:
  Routine Story() override {
    for (const int word : AvailableWords()) {
      EnterStep(Read);
      ShowWord(word);
      SlideIn(ContentGO);
      co_await SayWord(word);
      EnterStep(Watch);
      ResetMoveImage();
      co_await PlayWordAnimation();
      EnterStep(Fly);
      co_await MovedImageOut();
    }
    CloseWords(EndSentence);
  }
};

class WordPictureModuleTest : public LessonTest {
 protected:
  WordPictureModuleTest() {
    Define<LookModule>();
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
  double PlayTo(int step) {
    SCOPED_TRACE(step);
    return SecondsUntil([&] { return Running()->CurrentStep == step; });
  }
};

TEST_F(WordPictureModuleTest, ACardIsShownAnimatedAndSentAway) {
  Animate(0);
  LookModule& module = Reach<LookModule>();
  SceneObject& moved = *module.MovedImage_Rect;
  PlayTo(LookModule::Read);
  const Vec3 home = module.ContentGO->Position();
  Play(0.5);
  EXPECT_TRUE(Near(module.ContentGO->Position(), home)) << "the first word does not slide in";
  EXPECT_EQ(module.CartoonPicture->Picture->texture->name, "pictures___cat-color.png");
  EXPECT_FALSE(moved.IsShown());

  PlayTo(LookModule::Watch);
  EXPECT_TRUE(moved.IsShown() && !module.CartoonImage_Rect->IsShown());
  EXPECT_EQ(module.MovedPicture->Picture->texture->name, "pictures___cat-background.png");
  EXPECT_EQ(module.MovedWordText->GetText(), "cat");
  EXPECT_NEAR(PlayTo(LookModule::Fly), 2, 0.1);
  EXPECT_EQ(Logged("PlaySound url"), 1);

  Play(0.75);
  EXPECT_NEAR(moved.LocalEuler().z, 10, 0.01);
  EXPECT_TRUE(Near(moved.Position(), module.MoveEndTransform->Position(), 0.5f));

  PlayTo(LookModule::Read);
  EXPECT_GT(module.ContentGO->Position().x, home.x + 5);
  EXPECT_EQ(module.WordText->GetText(), "dog");
  PlayTo(LookModule::Fly);
  EXPECT_TRUE(Near(module.ContentGO->Position(), home));
  EXPECT_TRUE(Near(moved.AnchoredPosition(), {0, 20}, 10));
  EXPECT_LT(moved.LocalEuler().z, 5);

  PlayTo(LookModule::EndSentence);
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
  PlayTo(LookModule::Fly);
  const std::weak_ptr<Texture> background = module.MovedPicture->Picture->texture;
  const std::weak_ptr<const Skeleton> skeleton = module.MovedPicture->Animation->GetSkeleton();
  ASSERT_FALSE(skeleton.expired());

  PlayTo(LookModule::Read);
  EXPECT_LT(PlayTo(LookModule::Fly), 1.2);
  EXPECT_EQ(module.MovedPicture->Picture->texture->name, "pictures___dog-color.png");
  EXPECT_TRUE(background.expired() && skeleton.expired());
  EXPECT_EQ(PlayLesson(), "0");
}

TEST_F(WordPictureModuleTest, TheCardWaitsForAChildWhoHasGoneAway) {
  LookModule& module = Reach<LookModule>();
  PlayTo(LookModule::Read);
  GoAway();
  Play(20);
  EXPECT_TRUE(module.IsInPause);
  EXPECT_EQ(module.CurrentStep, LookModule::Read);

  ComeBack();
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_EQ(Join(Heard(), " "), "start cat-normal dog-normal fish-normal end");
}

}  // namespace
}  // namespace nimbra

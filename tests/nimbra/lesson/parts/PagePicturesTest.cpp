/*
 * Loads pictures of one skeleton onto two views and checks which of them a start sets going. Two
 * loads share the second view, and the start of the earlier one must not move what the later one
 * put there.
 */
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/parts/PagePictures.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using PagePicturesTest = LessonTest;

TEST_F(PagePicturesTest, APictureWaitsOnOneViewUntilThatIsStarted) {
  // The event at 2 seconds is all that gives "p2" a length, and the expected animation time and
  // playing time below rest on it.
  Config()["spine_animation"] = {
      {"json", Publish("skeletons/book.json", R"({"bones": [{"name": "root"}], "animations": {
          "p1": {"events": [{"time": 1, "name": "bark"}]},
          "p2": {"events": [{"time": 2, "name": "bark"}]}}})")},
      {"atlas",
       Publish("skeletons/book.atlas", "book.png\nsize: 8,8\nbody\n  xy: 0,0\n  size: 8,8\n")},
      {"png", Picture("book")}};
  Define<Puppet>();
  AddModule("Puppet");
  SceneObject* views[] = {SceneObject::Make("First", Reach<Puppet>().object),
                          SceneObject::Make("Second", Running()->object)};

  PagePictures pictures;
  pictures.InitSkeletonGraphic(1, 2);
  pictures.LoadSkeletonAsset(0, 1, views[0], 0);
  pictures.LoadSkeletonAsset(0, 2, views[1], 1);
  pictures.LoadSkeletonAsset(1, 2, views[1], 1);
  EXPECT_EQ(Logged("There is no picture 1"), 1);
  EXPECT_FALSE(views[0]->Child(0)->IsShown());
  EXPECT_EQ(pictures.animationTime, 2);

  const SkeletonView& shown = *views[1]->Child(0)->Get<SkeletonView>();
  // Three seconds are more than the whole animation lasts, so a time of 0 proves that starting
  // index 0 left the shared view alone.
  pictures.StartSpineAnimation(0);
  Play(3);
  EXPECT_EQ(shown.Time(), 0);
  pictures.StartSpineAnimation(1);
  EXPECT_NEAR(SecondsUntil([&] { return shown.IsComplete(); }), 2, 0.1);
}

}  // namespace
}  // namespace nimbra

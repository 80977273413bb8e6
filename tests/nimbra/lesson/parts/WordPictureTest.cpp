/*
 * Checks how a word's picture chooses its file, holds and plays its animation, and lets its figure
 * step out for a bow. Each picture is made inside the running puppet module, and word 0 has an
 * animation while word 1 is a still. The bows are followed by the curtain calls that are shown, by
 * the picture's own figure turning invisible and by the things around that give way.
 */
#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/CurtainCall.h"
#include "nimbra/lesson/parts/GivesWay.h"
#include "nimbra/lesson/parts/WordPicture.h"
#include "nimbra/lesson/show/Performer.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

class WordPictureTest : public LessonTest {
 protected:
  WordPictureTest() {
    // The animation has to be in the lesson's data before a test reaches the module, so it is set
    // up here along with the module.
    Animate(0);
    Define<Puppet>();
    AddModule("Puppet");
  }

  // The picture becomes a child of the running module's object, so this call also starts the
  // lesson and plays up to that module.
  WordPicture& Make(const std::string& attributes) {
    SceneObject* module = Reach().object;
    return *Screen("<LessonModule.Parts.WordPicture " + attributes + "/>", module)
                ->Get<WordPicture>();
  }
};

TEST_F(WordPictureTest, KindAndShapeChooseTheFiles) {
  // For word 0 the shape decides between "background" and "square". For word 1 the kind decides,
  // and in the last row "choose" wins over the square shape.
  const std::tuple<const char*, int, const char*> cases[] = {
      {"", 0, "cat-background.png"},      {"shape='square'", 0, "cat-square.png"},
      {"", 1, "dog-color.png"},           {"kind='line'", 1, "dog-line.png"},
      {"kind='live'", 1, "dog-live.png"}, {"kind='choose' shape='square'", 1, "dog-choose.png"}};
  for (const auto& [attributes, word, file] : cases) {
    WordPicture& picture = Make(attributes);
    picture.Show(word);
    EXPECT_EQ(picture.Picture->texture->name, std::string("pictures___") + file);
    // Without clearing, the texture from the call by number could still be there and would hide a
    // record that loads nothing.
    picture.Clear();
    picture.Show(Running()->LessonData->config().words().at(std::to_string(word)));
    EXPECT_EQ(picture.Picture->texture->name, std::string("pictures___") + file) << "as a record";
  }
}

TEST_F(WordPictureTest, TheAnimationIsHeldUntilPlayedAndFollowsTheWidth) {
  WordPicture& picture = Make("shape='square' size='1742,1742' sounds='true'");
  picture.Show(0);
  Play(3);
  EXPECT_EQ(picture.Animation->Time(), 0);
  // The scale follows the width: 1742 gives 2 and, after the change of size below, 871 gives 1.
  EXPECT_EQ(picture.Animation->object->LocalScale().x, 2);

  picture.object->SetSize({871, 871});
  const Completion played = picture.Play();
  Play(1.5);
  EXPECT_EQ(picture.Animation->object->LocalScale().x, 1);
  EXPECT_EQ(Logged("PlaySound url"), 1);
  EXPECT_FALSE(played.Ended());

  // Word 1 has no animation. Showing it must end the completion of the one before, or a waiting
  // routine would hang, and playing it must be over at once.
  picture.Show(1);
  EXPECT_TRUE(played.Ended()) << "nobody waits for an animation that was replaced";
  EXPECT_TRUE(picture.Play().Ended());
}

TEST_F(WordPictureTest, ItsFigureStepsOutOfTheCardAndIsBackInTime) {
  WordPicture& picture = Make("");
  picture.Show(0);
  picture.Loop();
  const auto outside = [&] { return AllShown<CurtainCall>(); };
  const auto isInCard = [&] { return picture.Animation->color.a == 1; };

  // One second is too short for a bow and nothing may appear. With three seconds the figure is out
  // at 1.5 and back in the card at 3.
  CurtainCall::Of(picture, 1);
  EXPECT_TRUE(outside().empty()) << "there is no time for a bow";
  CurtainCall::Of(picture, 3);
  Play(1.5);
  ASSERT_EQ(outside().size(), 1);
  EXPECT_FALSE(isInCard());
  // The drawn height is multiplied by the body's scale, since the figure is expected to be 650
  // high on the canvas whatever the size of its skeleton.
  const float scale = outside()[0]->Body->Body->LocalScale().y;
  EXPECT_NEAR(outside()[0]->Figure->DrawnRect().Size().y * scale, 650, 1);
  Play(1.5);
  EXPECT_TRUE(outside().empty());
  EXPECT_TRUE(isInCard());

  CurtainCall::Of(picture, 3);
  Play(1.5);
  // The change comes halfway through a bow, when the figure is hidden in the card. Both must be
  // undone: the caller outside goes, and word 0 is whole when it is shown again.
  picture.Show(1);
  Play(0.1);
  EXPECT_TRUE(outside().empty()) << "the next word has come";
  picture.Show(0);
  EXPECT_TRUE(isInCard());
  picture.ShowStill(0);
  CurtainCall::Of(picture, 3);
  EXPECT_TRUE(outside().empty()) << "nobody is in a still picture";
}

TEST_F(WordPictureTest, ItsFigureLeavesTheWordInViewAndALetterStaysInside) {
  WordPicture& picture = Make("size='425,294'");
  picture.object->Parent()->SetSize({1440, 1080});
  picture.Show(0);
  picture.Loop();
  Text& word = *Screen("<Text at='0,-220' size='800,120' fontSize='88' wrap='false'/>",
                       picture.object->Parent())
                    ->Get<Text>();
  const auto call = [&](const char* text) {
    // Three seconds let the bow of an earlier call end first, so that the list returned after the
    // next 1.5 seconds holds none but the new one.
    Play(3);
    word.SetText(text);
    CurtainCall::Of(picture, 3, &word);
    Play(1.5);
    return AllShown<CurtainCall>();
  };
  const auto thingAt = [&](const std::string& x) {
    // The scale of 0.8 differs from 1 on purpose: a thing that gave way has to come back to its
    // own scale, not to full size.
    return Screen("<Object at='" + x + ",0' size='90,90' scale='0.8'><GivesWay/></Object>",
                  picture.object->Parent());
  };
  SceneObject* inItsPlace = thingAt("-600");
  SceneObject* elsewhere = thingAt("600");
  EXPECT_TRUE(call("a").empty());

  const auto beside = call("cat");
  ASSERT_EQ(beside.size(), 1);
  const float width =
      beside[0]->Figure->DrawnRect().Size().x * beside[0]->Body->Body->LocalScale().x;
  // The word is centred at x = 0, so the figure's distance less half its width is its inner edge,
  // and that must lie beyond half the width of the text.
  EXPECT_GT(std::abs(beside[0]->object->LocalPosition().x) - width / 2, word.ShownSize().x / 2);
  // The thing on the figure's side shrinks to nothing while the one on the other side stays as it
  // is.
  EXPECT_EQ(inItsPlace->LocalScale().x, 0);
  EXPECT_NEAR(elsewhere->LocalScale().x, 0.8f, 1e-5f);
  Play(3);
  EXPECT_NEAR(inItsPlace->LocalScale().x, 0.8f, 1e-5f);

  const auto above = call("a very big and broad cat");
  ASSERT_EQ(above.size(), 1);
  // This text is too broad to leave room beside it, so the figure stands on the lower edge of the
  // card instead.
  EXPECT_EQ(above[0]->object->LocalPosition().y, picture.object->LocalRect().min.y);
}

}  // namespace
}  // namespace nimbra

#include "engine/draw/Image.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingLive.h"
#include "nimbra/modules/vocabulary/words/CardAnim.h"
#include "nimbra/modules/vocabulary/words/Sketch.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class TeachingCardsTest : public OnCanvas<SystemTest> {
 protected:
  TeachingCardsTest() {
    Show(R"(<Kit.Backdrop name="Backdrop"/>
            <UI.VocabTeachingCard name="Card" at="-400,0" rotation="7" scale="1.2"/>
            <Kit.Panel name="Photo" at="400,0" size="500,400"><VocabTeachingLive/></Kit.Panel>)");
    card = &Named<VocabTeachingCard>("Card");
    photo = &Named<VocabTeachingLive>("Photo");
    const Callback<bool> drag{this, [this](bool left) { told += left ? "left " : "right "; }};
    card->Init(5, {this, [this](int index) { told += Format("card{0} ", index); }}, drag);
    photo->Init({this, [this] { told += "photo "; }}, drag);
  }

  bool CardRests() const {
    return card->object->LocalScale().x == 1.2f && card->object->LocalEuler().z == 7;
  }
  // Both end beside what they began on, so they are no clicks.
  void DragCardLeft() { Drag(Pixel(-400, 0), Pixel(-900, 0), 2); }
  void DragPhotoRight() { Drag(Pixel(400, 0), Pixel(900, 0), 2); }

  Ref<VocabTeachingCard> card;
  Ref<VocabTeachingLive> photo;
  std::string told;
};

TEST_F(TeachingCardsTest, TheyReportOneDragForEachReset) {
  const auto touchBoth = [this] {
    DragCardLeft();
    DragPhotoRight();
    Tap("Card");
    Tap("Photo");
    Frames(2);
    EXPECT_TRUE(CardRests());
    return std::exchange(told, "");
  };
  EXPECT_EQ(touchBoth(), "card5 ");
  card->ResetDragState();
  photo->ResetDragState();
  EXPECT_EQ(touchBoth(), "left right card5 ");
  EXPECT_EQ(touchBoth(), "card5 ");
}

TEST_F(TeachingCardsTest, NoTouchDuringAWobbleLeavesTheCardAskew) {
  const std::function<void()> disturbances[] = {[] {}, [this] { Tap("Card"); },
                                                [this] { DragCardLeft(); },
                                                [this] {
                                                  card->ResetDragState();
                                                  Tap("Card");
                                                }};
  for (const auto& disturb : disturbances) {
    card->ResetDragState();
    Tap("Card");
    Frames(2);
    EXPECT_LT(card->object->LocalScale().x, 1.2f * 0.97f);
    disturb();
    Play(0.5);
    EXPECT_TRUE(CardRests()) << told;
  }
  EXPECT_EQ(told, "card5 card5 card5 card5 left card5 card5 ");
}

TEST_F(TeachingCardsTest, ThePhotoComesToRestUpright) {
  photo->ResetDragState();
  photo->Shake();
  Frames(2);
  EXPECT_NE(photo->object->LocalEuler().z, 0);
  Tap("Photo");
  Play(0.5);
  EXPECT_EQ(told, "photo ");
  EXPECT_EQ(photo->object->LocalEuler(), Vec3(0));
  EXPECT_EQ(photo->object->LocalScale(), Vec3(1));
}

TEST_F(TeachingCardsTest, AFinishedCardShowsItsFaceAndTakesNoTouch) {
  Shot("back");
  card->ResetDragState();
  card->WordAnim->SetText("star");
  card->TurnOver(BuiltIn().Get<Texture>("Kit/Art/Star"));
  card->object->SetLocalEuler({0, 180, 0});
  card->SetFinishMask();
  Frames();
  card->SetFinishMask();
  Tap("Card");
  DragCardLeft();
  Play(0.5);
  Shot("face");
  EXPECT_EQ(told, "");
  EXPECT_TRUE(card->CardRawImage->IsLive() && card->WordText->IsLive() && !card->CardBG->IsLive());
  EXPECT_EQ(card->FinishMark->LocalScale(), Vec3(1));
}

class CardAnimTest : public OnCanvas<SystemTest> {
 protected:
  CardAnimTest() {
    Show(R"(<Kit.Backdrop name="Backdrop"/><LessonModule.Parts.CardAnim name="Reading"/>)");
    card = &Named<CardAnim>("Reading");
  }

  void ShowWord(const std::string& word) {
    card->SetText(word);
    card->ShowText();
  }

  Ref<CardAnim> card;
};

TEST_F(CardAnimTest, TheBarFillsAlongTheCardWhileTheWordIsRead) {
  ShowWord("banana");
  SceneObject& bar = *card->ReadProgress->object;
  const float width = card->BgMask->Size().x;
  EXPECT_GT(width, card->WordText->PreferredWidth());
  EXPECT_EQ(bar.LocalPosition().x, -width / 2);

  card->ShowProgress();
  card->TweenProgress(2);
  card->SetWordColor(2, 3);
  Play(0.5);
  EXPECT_NEAR(card->ReadProgress->color.a, 0.5, 0.05);
  Play(0.5);
  EXPECT_NEAR(bar.Size().x / width, 0.5, 0.02);
  Shot("reading");
  Play(2);
  EXPECT_EQ(bar.Size().x, width);
}

TEST_F(CardAnimTest, ItsDrawingGrowsWithTheLettersAndWhatRemainsWithTheBar) {
  ShowWord("banana");
  const auto drawn = [this] {
    const Sketch& sketch = *card->Drawing;
    return sketch.Drawn->Size().x / (sketch.object->Size().x + sketch.Edge->Size().x);
  };
  EXPECT_EQ(drawn(), 0);
  card->SetWordColor(0, 3);
  Play(1);
  EXPECT_EQ(drawn(), 0.5);
  card->SetWordColor(0, 2);
  Play(1);
  EXPECT_EQ(drawn(), 0.5) << "the part of a phrase is said once more";
  card->TweenProgress(2);
  Play(1);
  EXPECT_NEAR(drawn(), 0.75, 0.02);
  Play(1.1);
  EXPECT_EQ(drawn(), 1);
  EXPECT_FALSE(card->Drawing->Crayon->IsShown());
}

TEST_F(CardAnimTest, TheCardGivesWayToThePictureAndComesBackForTheNextWord) {
  ShowWord("cat");
  const Vec2 size = card->BgMask->Size();
  card->ShowImage();
  Play(0.3);
  EXPECT_NEAR(card->BgMask->Size().x / size.x, 0.35, 0.07);
  EXPECT_FALSE(card->CartoonImage->IsShown());
  Play(0.8);
  Shot("picture");
  EXPECT_TRUE(card->CartoonImage->IsShown());
  EXPECT_TRUE(Near(card->WordText->object->Position(), card->TextPostion->Position(), 0.001f));
  EXPECT_EQ(card->WordText->color, kBlack);

  for (const bool cutShort : {false, true}) {
    if (cutShort) card->ShowImage();
    ShowWord("cat");
    Play(1.1);
    EXPECT_TRUE(Near(card->BgMask->Size(), size));
    EXPECT_TRUE(Near(card->WordText->object->Position(), card->BgMask->Position(), 0.001f));
    EXPECT_FALSE(card->CartoonImage->IsShown());
  }
}

}  // namespace
}  // namespace nimbra

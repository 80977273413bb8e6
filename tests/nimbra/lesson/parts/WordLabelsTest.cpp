/*
 * Checks the word label and the word cards on a canvas without a lesson. The constructor shows
 * every object that the tests look up by name. Colours are read from the markup in the text, sizes
 * are compared with the measured text, and the last two tests break into fades to see where they
 * end.
 */
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/lesson/parts/WordAnim.h"
#include "nimbra/lesson/parts/WordCardItem.h"
#include "tests/stage/engine/OnCanvas.h"
#include "tests/stage/nimbra/SystemTest.h"

namespace nimbra {
namespace {

class WordLabelsTest : public OnCanvas<SystemTest> {
 protected:
  WordLabelsTest() {
    Show(R"(<Kit.Backdrop name="Backdrop"/>
            <LessonModule.Parts.WordAnim name="Short" at="-500,300"/>
            <LessonModule.Parts.WordAnim name="Long" at="400,200" room="700,300" wrap="true"/>
            <LessonModule.Parts.WordCardItem name="Card" at="-500,-200"/>
            <LessonModule.Parts.WordCardItemAutoScale name="Fitted" at="400,-200"/>)");
  }
};

TEST_F(WordLabelsTest, LettersLightUpByCharacter) {
  WordAnim& label = Named<WordAnim>("Short");
  label.SetText("cafés");
  // Positions count from 0 and in characters: 2 with length 2 lights "f" and "é", though "é" takes
  // two bytes in UTF-8. Length 0 still lights one letter, and 4 with length 9 stops at the end of
  // the word.
  const std::tuple<int, int, const char*> cases[] = {
      {2, 2, "-c-a+f+é-s"}, {0, 0, "+c-a-f-é-s"}, {4, 9, "-c-a-f-é+s"}};
  for (const auto& [index, length, expected] : cases) {
    label.SetWordColor(index, length);
    const std::string text = Replace(label.WordText->GetText(), "</color>", "");
    // Shortens the markup so that a lit letter reads "+" and any other "-", which lets one short
    // string state the colour of every letter.
    EXPECT_EQ(Replace(Replace(text, "<color=#00A1FF>", "+"), "<color=#666666>", "-"), expected);
  }
  label.ResetWordColor();
  EXPECT_EQ(label.WordText->GetText(), "cafés");
}

TEST_F(WordLabelsTest, PlatesAndCardsFitTheirText) {
  WordAnim& word = Named<WordAnim>("Short");
  word.SetText("milk");
  const Vec2 plate = word.WordText->PreferredSize() * Vec2(1.75f, 1.5f);
  EXPECT_TRUE(Near(word.WordBG->object->Size(), plate));
  // A long word must not stretch the plate without bound: its width stays below 950. Going back to
  // "milk" then sets up the size that the empty word is compared with at the end.
  word.SetText("strawberries and cream");
  EXPECT_LT(word.WordBG->object->Size().x, 950);
  word.SetText("milk");

  WordAnim& sentence = Named<WordAnim>("Long");
  sentence.SetText1("The little rabbit likes to eat big orange carrots.");
  // The sizes below say something about wrapping only if the sentence really takes more than one
  // line. The plate is then the room's 700 plus 40 wide.
  ASSERT_GT(sentence.WordText->LineCount(), 1);
  EXPECT_EQ(sentence.WordBG->object->Size().x, 740);
  EXPECT_GT(sentence.WordBG->object->Size().y, sentence.WordText->ShownSize().y + 40);

  WordCardItem& card = Named<WordCardItem>("Card");
  WordCardItem& fitted = Named<WordCardItem>("Fitted");
  for (WordCardItem* item : {&card, &fitted}) item->SetWord("caterpillar", "It eats leaves.");
  EXPECT_EQ(card.Offset(), Vec3(240, -110, 0));
  EXPECT_EQ(fitted.Offset(), Vec3(0, -270, 0));
  // The fitted card takes its width from its word plus 150, so it changes with the text.
  EXPECT_FLOAT_EQ(fitted.object->Size().x, fitted.Word->PreferredWidth() + 150);
  word.SetWordColor(1, 2);
  Shot("all");

  // An empty text is logged and leaves the plate as "milk" had made it, so it does not shrink to
  // nothing.
  word.SetText("");
  EXPECT_TRUE(Near(word.WordBG->object->Size(), plate));
  EXPECT_EQ(Logged("empty word"), 1);
}

TEST_F(WordLabelsTest, AWordThatIsShownAgainHalfwayEndsWhole) {
  WordAnim& label = Named<WordAnim>("Short");
  label.ShowWord();
  label.HideWord();
  label.TweenWordColor();
  // After 0.2 seconds alpha, colour and scale are all between their ends, so the call that follows
  // really interrupts something.
  Play(0.2);
  EXPECT_NEAR(label.Group->alpha, 0.6, 0.07);
  EXPECT_NEAR(label.WordText->color.r, 0.24, 0.03);
  EXPECT_LT(label.WordBG->object->LocalScale().x, 0.5);

  label.ShowWord();
  // By now the interrupted changes would have had time to finish too. Had any of them gone on
  // beside the new one, the label could end faded, grey or small.
  Play(0.6);
  EXPECT_EQ(label.Group->alpha, 1);
  EXPECT_EQ(label.WordText->color, kBlack);
  EXPECT_EQ(label.WordBG->object->LocalScale(), Vec3(1));
}

TEST_F(WordLabelsTest, AWordThatNeverCameDoesNotFlashUpOnItsWayOut) {
  WordAnim& label = Named<WordAnim>("Short");
  label.SetAlpha(0);
  // Hiding has to start from the present alpha of 0. A fade that began at 1 would show the word
  // for a moment, and the next frame would catch it.
  label.HideWord();
  Frames();
  EXPECT_EQ(label.Group->alpha, 0);
}

}  // namespace
}  // namespace nimbra

/*
 * Checks how a label measures, wraps and draws its text, without waiting for a frame. The fixture
 * keeps one label; tests change it, then ask it for sizes and cursor places or build its mesh.
 * Expected widths mostly come from measuring sample words with the same label, so few of them are
 * fixed numbers. In the mesh a letter is a quad of four vertices and six indices, which is how
 * tests step from letter to letter.
 */
#include <gmock/gmock.h>

#include "engine/draw/Texture.h"
#include "engine/ui/Shadow.h"
#include "engine/ui/Text.h"
#include "tests/stage/engine/OnCanvas.h"

namespace engine {
namespace {

class TextTest : public OnCanvas<> {
 protected:
  TextTest() {
    Show(R"(<Text name="Label" size="1000,400" fontSize="40" align="top-left"/>)");
    text = &Named<Text>("Label");
  }

  // This replaces the label's text, so a test has to measure first and set the text it wants to
  // examine afterwards.
  float WidthOf(const std::string& words) {
    text->SetText(words);
    return text->PreferredWidth();
  }
  // The characters that begin a line.
  std::vector<int> LineStarts() const {
    std::vector<int> starts{0};
    // A line begins where the cursor drops. The loop includes the place behind the last character,
    // since a closing line break opens an empty line: "a\n\nb\n" has five characters and its last
    // line starts at 5.
    for (int i = 1; i <= text->CharacterCount(); ++i)
      if (text->CursorPosition(i).y < text->CursorPosition(i - 1).y) starts.push_back(i);
    return starts;
  }
  Mesh Drawn(float pixelsPerUnit = 1) const {
    Mesh mesh{.pixelsPerUnit = pixelsPerUnit};
    text->BuildMesh(mesh);
    return mesh;
  }

  Ref<Text> text;
};

TEST_F(TextTest, MeasuresAtOnceAlsoWhenHidden) {
  text->object->SetActive(false);
  EXPECT_EQ(WidthOf(""), 0);
  // A Chinese character is as wide as the font size, so two of them take 2 * 40.
  EXPECT_FLOAT_EQ(WidthOf("你好"), 80);
  EXPECT_GT(WidthOf("mmm"), 2 * WidthOf("iii"));
  const float cat = WidthOf("cat");
  EXPECT_GT(WidthOf("cat "), cat);
  // The width is that of the widest line, and a tag inside a word changes nothing in its spacing.
  EXPECT_FLOAT_EQ(WidthOf("a\ncat"), cat);
  EXPECT_FLOAT_EQ(text->PreferredHeight(), 2 * text->LineHeight());
  EXPECT_FLOAT_EQ(WidthOf("c<color=#ff0000>a</color>t"), cat);
  text->SetFontSize(80);
  EXPECT_FLOAT_EQ(text->PreferredWidth(), 2 * cat);
  EXPECT_TRUE(errors.empty());
}

TEST_F(TextTest, WrapsWhereAReaderExpects) {
  const struct {
    std::string words, roomFor;
    std::vector<int> starts;
  } cases[] = {{"one two three", "one two three", {0}},
               {"one two three", "one two", {0, 8}},
               {"one   two", "one t", {0, 6}},
               {"an elephant is", "an e", {0, 3, 12}},
               {"ice-cream", "ice-cre", {0, 4}},
               {"a\n\nb\n", "a", {0, 2, 3, 5}},
               {"你好你好你", "你好", {0, 2, 4}},
               {"你好，你", "你好", {0, 1, 3}},
               {std::string(60, 'o'), std::string(30, 'o'), {0, 24, 48}}};
  for (const auto& [words, roomFor, starts] : cases) {
    text->object->SetWidth(WidthOf(roomFor));
    text->SetText(words);
    EXPECT_EQ(LineStarts(), starts) << words;
  }
  // The text is still the sixty letters of the last case, which had three lines.
  text->SetWrap(false);
  EXPECT_EQ(text->LineCount(), 1);
}

TEST_F(TextTest, CentredLinesAreOfLikeLengthAndEndWithTheirSentence) {
  const struct {
    std::string words, roomFor;
    std::vector<int> starts;
  } cases[] = {{"one two three four", "one two three", {0, 8}},
               {"Is it? No, it is.", "Is it? No, it", {0, 7}},
               {"No. It is in the tree", "No. It is in the", {0, 13}},
               {"Yes. One\ntwo", "Yes. One", {0, 9}}};
  for (const auto& [words, roomFor, starts] : cases) {
    text->align = kLeft;
    text->object->SetWidth(WidthOf(roomFor));
    text->SetText(words);
    // Counted while the text is aligned left. Centring may move the breaks but must not add a
    // line.
    const int lines = text->LineCount();
    text->align = kCenter;
    EXPECT_EQ(LineStarts(), starts) << words;
    EXPECT_EQ(text->LineCount(), lines) << words;
  }
}

TEST_F(TextTest, CursorsCountCharactersWithoutTagsAndFollowTheAlignment) {
  const float first = WidthOf("I see"), second = WidthOf("a fish");
  text->SetText("I <color=#00ACFF>see\na</color> fish");
  text->align = kCenter;
  const float line = text->LineHeight();
  EXPECT_EQ(text->CharacterCount(), 12);
  EXPECT_TRUE(Near(text->CursorPosition(-3), {-first / 2, line}));
  EXPECT_TRUE(Near(text->CursorPosition(5), {first / 2, line}));
  EXPECT_TRUE(Near(text->CursorPosition(6), {-second / 2, 0}));
  EXPECT_TRUE(Near(text->CursorPosition(99), {second / 2, 0}));
  for (int i = 0; i <= 12; ++i)  // "fi" is two letters with a place between them
    EXPECT_EQ(text->CursorNearest(text->CursorPosition(i) + Vec2(2, -10)), i);
}

TEST_F(TextTest, BestFitTakesTheLargestSizeThatFits) {
  text->SetText("The quick brown fox jumps");
  text->SetFontSize(80);
  text->SetBestFit(true);
  // The set font size is the upper limit, even where the label has room for more.
  EXPECT_EQ(text->ShownFontSize(), 80);

  text->object->SetSize({200, 90});
  const float fitted = text->ShownFontSize();
  EXPECT_LE(text->ShownSize().x, 200);
  EXPECT_LE(text->ShownSize().y, 90);
  text->object->SetSize({5, 5});
  EXPECT_EQ(text->ShownFontSize(), text->MinFontSize());

  text->object->SetSize({200, 90});
  text->SetBestFit(false);
  // One step above the fitted size must be too tall, or the fit wasn't the largest. The height
  // decides, since wrapping takes care of the width.
  text->SetFontSize(fitted + 1);
  EXPECT_GT(text->ShownSize().y, 90);
}

TEST_F(TextTest, TagsReplaceTheColourAndWhatIsNoTagIsShown) {
  text->color = {0, 0, 0, 0.5f};
  text->SetText("a<color=#ff0000>b<color=#00ff0000>c</color>d</color>e");
  const Mesh mesh = Drawn();
  std::vector<Color> colors;
  for (size_t i = 0; i < mesh.vertices.size(); i += 4) colors.push_back(mesh.vertices[i].color);
  const Color red{1, 0, 0, 0.5f};
  // A tag of six digits keeps the label's own alpha of 0.5, one of eight brings its own, here 0. A
  // closing tag returns to the colour around it, so "d" is red again.
  EXPECT_EQ(colors, (std::vector<Color>{text->color, red, {0, 1, 0, 0}, red, text->color}));

  for (const std::string odd : {"<color=#zz>a", "a</color>", "<color=", "1 < 2", "\xff\xfe"}) {
    text->SetText(odd);
    // Broken tags count letter by letter as they were typed, and each of the two bytes that are no
    // valid UTF-8 counts as one character.
    EXPECT_EQ(text->CharacterCount(), std::ssize(odd)) << odd;
  }
}

TEST_F(TextTest, LeavesOutWhatNoFontHasAndNamesItOnce) {
  const float song = WidthOf("la la");
  const size_t letters = Drawn().vertices.size();
  for (const char* words : {"♫la la", "la l❤️a", "la la\u20DD", "la 👩‍👩‍👧la"}) {
    EXPECT_FLOAT_EQ(WidthOf(words), song) << words;
    EXPECT_EQ(Drawn().vertices.size(), letters) << words;
  }
  // The last words still count in full: three for "la ", five for the three figures with their two
  // joiners, and two for "la". What can't be drawn still has a cursor place.
  EXPECT_EQ(text->CharacterCount(), 10);
  EXPECT_EQ(WidthOf("♫❤"), 0);
  EXPECT_TRUE(Drawn().vertices.empty());
  EXPECT_EQ(Logged("No font has the character ♫ (U+266B)"), 1);
  EXPECT_EQ(Logged("No font has"), 4);
}

TEST_F(TextTest, LiftsTheLettersThatItIsToldTo) {
  text->SetText("a<color=#ff0000>bc</color>d");
  const Mesh plain = Drawn();
  // Letters 1 and 2, counted without tags, rise by 0.5 of the font size: 40 / 2 = 20 for "b" and
  // "c", and nothing for "a" and "d".
  text->lift = {1, 2, 0.5f};
  const Mesh lifted = Drawn();
  std::vector<float> heights;
  for (size_t i = 0; i < plain.vertices.size(); i += 4)
    heights.push_back(lifted.vertices[i].position.y - plain.vertices[i].position.y);
  const float half = text->FontSize() / 2;
  EXPECT_THAT(heights,
              testing::Pointwise(testing::FloatNear(0.01f), std::vector{0.0f, half, half, 0.0f}));
}

TEST_F(TextTest, RimAndShadowLieBehindTheLetters) {
  text->SetText("o");
  const Vertex plain = Drawn().vertices[0];
  text->outline = 4;
  text->outlineColor = kBlack;
  Mesh mesh = Drawn();
  // The rim is a quad of its own and comes before the letter, so that the letter is drawn over it.
  ASSERT_EQ(mesh.vertices.size(), 8u);
  EXPECT_EQ(mesh.vertices[0].color, kBlack);
  EXPECT_TRUE(Near(mesh.vertices[0].position, Vec2(plain.position) - 4.0f, 1.5f));

  Shadow& shadow = *text->object->Add<Shadow>();
  shadow.Modify(mesh);
  ASSERT_EQ(mesh.indices.size(), 24u);
  // Four quads of six indices: the shadows of rim and letter, then rim and letter. Index 6 thus
  // begins the letter's shadow and index 18 the letter itself.
  EXPECT_EQ(mesh.vertices[mesh.indices[6]].color, shadow.color);
  EXPECT_TRUE(Near(mesh.vertices[mesh.indices[6]].position, Vec2(plain.position) + shadow.offset));
  EXPECT_EQ(mesh.vertices[mesh.indices[18]].position, plain.position);
}

TEST_F(TextTest, EveryGlyphHasInkWhileTheAtlasFillsAndStartsAnew) {
  text->SetText("ABCDEFGHIJKLMNOPQRSTUVWXYZ你好世界");
  // A weak pointer doesn't keep the page alive, so it can show at the end that the atlas has let
  // go of it.
  const std::weak_ptr<Texture> firstPage = Drawn().parts[0].texture;
  for (float zoom : {3.0f, 3.6f, 4.3f, 5.1f, 6.1f, 500.0f, 3.0f}) {
    text->SetBold(zoom > 100);
    text->outline = zoom > 4;
    const Mesh mesh = Drawn(zoom);
    auto part = mesh.parts.begin();
    for (size_t quad = 0; quad < mesh.vertices.size() / 4; ++quad) {
      while (part + 1 != mesh.parts.end() && part[1].firstIndex <= quad * 6) ++part;
      const Vec2 from = mesh.vertices[quad * 4].uv, to = mesh.vertices[quad * 4 + 2].uv;
      float ink = 0;
      // Samples a grid of 20 by 20 between opposite corners of the glyph. The sum must pass 40 of
      // 400 samples, so an empty or overwritten place in the atlas is noticed.
      for (int i = 0; i < 400; ++i)
        ink += part->texture->AlphaAt(glm::mix(from, to, Vec2(i % 20, i / 20) / 20.0f));
      EXPECT_GT(ink, 40) << "glyph " << quad << " at " << zoom;
    }
  }
  EXPECT_TRUE(firstPage.expired());
}

TEST_F(TextTest, WithoutFontsItLogsAndGoesOn) {
  StageOptions options = DefaultOptions();
  // A folder without fonts. The restart makes a new stage, so the label is made anew as well.
  // Characters are counted without a font, but none can be drawn.
  options.resources = home.Path();
  Restart(options);
  text = SceneObject::Make("Label")->Add<Text>();
  text->SetText("cat");
  EXPECT_EQ(text->CharacterCount(), 3);
  EXPECT_TRUE(Drawn().vertices.empty());
  EXPECT_EQ(Logged("There is no font Fonts/Andika-Regular.ttf"), 1);
}

}  // namespace
}  // namespace engine

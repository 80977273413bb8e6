/*
 * Shows small scenes written as markup and compares the drawn screen, boiled down to four rows of
 * four letters, with the letters expected. Tables of cases go through ExpectAll, which shows,
 * draws and compares one scene after another and then looks at the error log they share. Tests
 * that need a texture or a graphic of their own reach into the shown scene, and several change it
 * between two calls of Seen, which draws the current state each time. Presses are tested on the
 * same grid of cells, through NameAt.
 */
#include "engine/draw/Image.h"
#include "engine/draw/Picking.h"
#include "engine/draw/RawImage.h"
#include "tests/engine/draw/DrawTest.h"

namespace engine {
namespace {

// The rows in seen run from the top, with a slash between them, and a dot is black, which is also
// what an undrawn cell gives. The text in what is printed only when the letters differ.
struct Case {
  const char* what;
  const char* content;
  const char* seen;
};

class GraphicsTest : public DrawTest {
 protected:
  // A letter becomes a block of kCell pixels, so Four measures 2 x 2 cells and an image of size 40
  // shows it unscaled in the middle of the 80-pixel screen. Its four colours differ, so that a
  // turn or a mirroring shows. Diagonal is transparent at the upper right and lower left, which
  // the mask, blend and press tests rely on.
  GraphicsTest() {
    DefinePicture("Four", "RG/BY");
    DefinePicture("Diagonal", "W_/_W");
  }

  void ExpectAll(std::initializer_list<Case> cases) {
    for (const Case& each : cases) {
      Show(each.content);
      EXPECT_EQ(Seen(), each.seen) << each.what;
    }
    // Compared once after the whole table: a message from any case fails the test, but without
    // naming the case.
    EXPECT_EQ(errors, std::vector<std::string>());
  }

  // Names what a press in the middle of a cell would hit, or gives an empty string if it hits
  // nothing. Rows count down from the top while positions count up from the bottom, so row 0 is
  // looked up at a height of 3.5 cells.
  std::string NameAt(int column, int row) {
    const Graphic* graphic = GraphicAt(Vec2(column + 0.5f, 3.5f - row) * float(kCell));
    return graphic ? graphic->object->name : "";
  }
};

// Colours multiply: dyed with #f00, red and yellow both turn red while green and blue turn black.
// A rotation of 90 goes against the clock, so RG/BY becomes GY/RB. Tiles start at the lower left,
// which is why three cells of height show BY, RG, BY from the bottom up. The circular fills start
// at the top: three quarters clockwise leave the upper left empty.
TEST_F(GraphicsTest, ImagesShowTheirPictures) {
  // Coordinates within a texture start at its top, so the uvRect 1,0,-1,0.5 reads the upper half
  // from right to left. Past its edge a shifted texture repeats: with an offset of 0.25 the four
  // columns read R, G, G and R again. GoesOn mirrors the picture sideways, but repeats its top row
  // upwards unless above says mirrored. The hole is centred on the upper right quarter, whose cell
  // centres lie about 14 from its middle, inside the radius of 20.
  ExpectAll({
      {"stretched", "<Image name='A' anchor='fill' sprite='Four'/>", "RRGG/RRGG/BBYY/BBYY"},
      {"dyed", "<Image name='A' size='40' sprite='Four' color='#f00'/>", "..../.R../..R./...."},
      {"dyed otherwise", "<Image name='A' size='40' sprite='Four' color='#0ff'/>",
       "..../..G./.BG./...."},
      {"with a shadow of another colour in the same mesh",
       "<Image name='A' size='40' sprite='Four'><Shadow color='#f00' offset='-20,20'/></Image>",
       "R.../.RG./.BY./...."},
      {"turned", "<Image name='A' size='40' sprite='Four' rotation='90'/>", "..../.GY./.RB./...."},
      {"from behind", "<Image name='A' size='40' sprite='Four' rotation='0,180,0'/>",
       "..../.GR./.YB./...."},
      {"in its shape", "<Image name='A' size='80,40' sprite='Four' preserveAspect='true'/>",
       "..../.RG./.BY./...."},
      {"tiled", "<Image name='A' anchor='0,0,0.75,0.75' sprite='Four' tiled='true'/>",
       "..../BYB./RGR./BYB."},
      {"going on", "<Image name='A' anchor='0,0.25,0.5,0.75' sprite='Four'><GoesOn/></Image>",
       "RGGR/RGGR/BYYB/BYYB"},
      {"going on, mirrored all round",
       "<Image name='A' anchor='0,0,0.5,0.5' sprite='Four'><GoesOn above='mirrored'/></Image>",
       "BYYB/RGGR/RGGR/BYYB"},
      {"turned, and going on to the edges of a smaller object",
       "<Object name='Room' anchor='0,0,0.75,1'><Image name='A' anchor='0.3333,0.25,1,0.75' "
       "scale='-1,1' sprite='Four'><GoesOn/></Image></Object>",
       "GGR./GGR./YYB./YYB."},
      {"empty", "<Image name='A' anchor='fill' hideEmpty='true'/>", "..../..../..../...."},
      {"filled from the left",
       "<Image name='A' anchor='fill' sprite='Four' fill='left' fillAmount='0.75'/>",
       "RRG./RRG./BBY./BBY."},
      {"filled from the top",
       "<Image name='A' anchor='fill' sprite='Four' fill='top' fillAmount='0.25'/>",
       "RRGG/..../..../...."},
      {"clockwise",
       "<Image name='A' anchor='fill' sprite='Four' fill='clockwise' fillAmount='0.75'/>",
       "..GG/..GG/BBYY/BBYY"},
      {"against the clock",
       "<Image name='A' anchor='fill' sprite='Four' fill='counterClockwise' fillAmount='0.25'/>",
       "RR../RR../..../...."},
      {"raw, mirrored", "<RawImage name='A' anchor='fill' texture='Four' uvRect='1,0,-1,0.5'/>",
       "GGRR/GGRR/GGRR/GGRR"},
      {"shifted", "<RawImage name='A' anchor='fill' texture='Four' uvOffset='0.25,0'/>",
       "RGGR/RGGR/BYYB/BYYB"},
      {"with a hole",
       "<Image name='A' anchor='fill' holeCenter='20,20' holeRadius='20' holeSoftness='2'/>",
       "WW../WW../WWWW/WWWW"},
      {"highlighted", "<Image name='A' anchor='fill' highlight='Diagonal'/>",
       "WWvv/WWvv/vvWW/vvWW"},
  });
}

// Content is drawn in the order of the markup unless a sort order says otherwise. In the first
// case A and C share a picture, yet drawing them in one go would put C under B or A over it.
TEST_F(GraphicsTest, LayersMixInOrder) {
  // Each group's alpha is limited before it is multiplied: 0.7 x 1 x 0.715 is about 0.5, hence the
  // half-bright w. Limiting just the product of the outer two would give 0.715. Over red ground,
  // half-transparent green gives the dark yellow o, added green gives Y, multiplying by grey
  // halves the red to r, and screening with cyan gives white.
  ExpectAll({
      {"like ones are not drawn together across what lies between",
       "<Image name='A' anchor='fill' sprite='Four'/><Image name='B' anchor='0,0,1,0.75'/>"
       "<Image name='C' size='40' sprite='Four'/>",
       "RRGG/WRGW/WBYW/WWWW"},
      {"a sort order lifts",
       "<Canvas name='Up' size='40' sortOrder='1'><Image color='#f00'/></Canvas>"
       "<Image name='B' anchor='fill'/>",
       "WWWW/WRRW/WRRW/WWWW"},
      {"groups multiply, and count as 1 at most",
       "<CanvasGroup name='A' alpha='0.7'><CanvasGroup name='B' alpha='3'>"
       "<Image name='C' size='40'><CanvasGroup alpha='0.715'/></Image></CanvasGroup></CanvasGroup>",
       "..../.ww./.ww./...."},
      {"blends",
       "<Image name='Ground' anchor='fill' color='#f00'/>"
       "<Image name='A' anchor='0,0,0.25,1' color='#00ff0080'/>"
       "<Image name='B' anchor='0.25,0,0.5,1' color='#0f0' blend='additive'/>"
       "<Image name='C' anchor='0.5,0,0.75,1' color='#808080' blend='multiply'/>"
       "<Image name='D' anchor='0.75,0,1,1' color='#0ff' blend='screen'/>",
       "oYrW/oYrW/oYrW/oYrW"},
      {"large ones that are not opaque still blend",
       "<Image name='A' anchor='fill' color='#f00'/>"
       "<Image name='B' anchor='fill' sprite='Diagonal'/>",
       "WWRR/WWRR/RRWW/RRWW"},
  });
  // The last case is still on the stage, and its fill anchors stretch it to the new size. The
  // upper image must not count as a cover for the lower one at this size either, since half of it
  // is transparent.
  stage->SetScreenSize({400, 400});
  EXPECT_EQ(Seen(), "WWRR/WWRR/RRWW/RRWW");
}

// A Mask of its own clips to its rectangle; one inside an Image clips to the shape which that
// image draws, including its fill and the holes of its picture. The image's colour has no say, so
// a fully clear image still lets its children through.
TEST_F(GraphicsTest, MasksClipWhatIsBelowThem) {
  // In the nested case the inner band falls from the upper left to the lower right, just where
  // Diagonal is opaque. B comes after the inner mask and is cut to ..GG, so leaving that mask must
  // bring back the outer shape, not end clipping altogether. With the band turned the other way it
  // runs through the holes of Diagonal, and nothing is left.
  ExpectAll({
      {"a rectangle, and only its own children",
       "<Mask name='M' size='40'><Image name='A' size='80' sprite='Four'/></Mask>"
       "<Image name='After' anchor='0,0,1,0.25'/>",
       "..../.RG./.BY./WWWW"},
      {"a picture, whatever its colour",
       "<Image name='M' anchor='fill' sprite='Diagonal' color='#00000000'><Mask/>"
       "<Image name='A' anchor='fill' sprite='Four'/></Image>",
       "RR../RR../..YY/..YY"},
      {"a filled image",
       "<Image name='M' anchor='fill' fill='right' fillAmount='0.25'><Mask showGraphic='false'/>"
       "<Image name='A' anchor='0,0,1,0.5' color='#f00'/></Image>",
       "..../..../...R/...R"},
      {"an image filled to nothing",
       "<Image name='M' anchor='fill' fill='right' fillAmount='0'><Mask/>"
       "<Image name='A' anchor='fill'/></Image>",
       "..../..../..../...."},
      {"turned", "<Mask name='M' size='200,10' rotation='45'><Image name='A' size='200'/></Mask>",
       "...W/..W./.W../W..."},
      {"nested, and the outer one holds again afterwards",
       "<Image name='M' anchor='fill' sprite='Diagonal'><Mask showGraphic='false'/>"
       "<Mask name='N' size='200,10' rotation='-45'><Image name='A' size='200' "
       "color='#f00'/></Mask>"
       "<Image name='B' anchor='0,0,1,0.25' color='#0f0'/></Image>",
       "R.../.R../..R./..GG"},
      {"the outer one cuts the inner",
       "<Image name='M' anchor='fill' sprite='Diagonal'><Mask showGraphic='false'/>"
       "<Mask name='N' size='200,10' rotation='45'><Image name='A' size='200'/></Mask></Image>",
       "..../..../..../...."},
      {"one after the other",
       "<Image name='M' anchor='fill' sprite='Diagonal'><Mask/>"
       "<Image name='A' anchor='fill' color='#f00'/></Image>"
       "<Image name='N' anchor='fill' sprite='Diagonal' rotation='90'><Mask/>"
       "<Image name='B' anchor='fill' color='#00f'/></Image>",
       "RRBB/RRBB/BBRR/BBRR"},
      {"switched off",
       "<Mask name='M' size='40' enabled='false'><Image name='A' size='80,40'/></Mask>",
       "..../WWWW/WWWW/...."},
  });
}

TEST_F(GraphicsTest, SlicedBordersKeepTheirSizeAndMayHangOver) {
  Image* image = Show("<Image name='A' anchor='fill'/>")->FindBelow<Image>();
  image->sprite = Sprite::Of(std::make_shared<Texture>(Picture("RGB/GWG/YGR")));
  // The border takes one cell from each side of the 3 x 3 picture. On the 4 x 4 screen the corners
  // keep that size, and the middle cell of each side is stretched to two.
  image->sprite->border = Vec4(kCell);
  EXPECT_EQ(Seen(), "RGGB/GWWG/GWWG/YGGR");
  image->hollow = true;
  EXPECT_EQ(Seen(), "RGGB/G..G/G..G/YGGR");
  image->hollow = false;

  // The object shrinks to 2 x 2 cells, but one cell of overhang on each side makes the drawn
  // picture cover the screen as before. A press on the overhang still misses, because it lies
  // outside the object.
  image->sprite->overhang = kCell;
  image->object->SetSize(Vec2(2 * kCell));
  EXPECT_EQ(Seen(), "RGGB/GWWG/GWWG/YGGR");
  EXPECT_EQ(NameAt(0, 0), "");
}

// The back image is 300 x 300. A front of 400 x 280 leaves strips of 10 above and below it, a
// turned square leaves its corners free, and a slit 200 high cuts the front down. A cover counts
// only if it is opaque and hides the whole of what lies behind.
TEST_F(GraphicsTest, APictureIsFetchedOnlyIfSomeOfItCanBeSeen) {
  stage->SetScreenSize({400, 400});
  const std::pair<const char*, bool> fronts[] = {
      {R"(<Image name="Front" size="400,400"/>)", false},
      {R"(<Image name="Front" size="400,280"/>)", true},
      {R"(<Image name="Front" size="400,400" color="#fffffff0"/>)", true},
      {R"(<Image name="Front" size="300,300" rotation="45"/>)", true},
      {R"(<Image name="Front" size="400,400" sprite="Kit/Art/Ring"/>)", true},
      {R"(<Mask name="Slit" size="400,200"><Image name="Front" size="400,400"/></Mask>)", true},
  };
  for (const auto& [front, isFetched] : fronts) {
    bool fetched = false;
    const auto texture = std::make_shared<Texture>();
    // The size is given up front and the pixels come from the callback, so the flag tells whether
    // drawing asked for them.
    texture->SetSource({8, 8}, [&] { return fetched = true, Pixels({8, 8}); });
    Show(std::string(R"(<RawImage name="Back" size="300,300"/>)") + front)
        ->FindBelow<RawImage>()
        ->texture = texture;
    // Called just to draw a frame; the letters don't matter here.
    Seen();
    EXPECT_EQ(fetched, isFetched) << front;
  }
}

TEST_F(GraphicsTest, ChangedTexturesAreShownAnew) {
  const auto texture = std::make_shared<Texture>(Picture("RG/BY"));
  Show("<RawImage name='A' anchor='fill'/>")->FindBelow<RawImage>()->texture = texture;
  EXPECT_EQ(Seen(), "RRGG/RRGG/BBYY/BBYY");

  // The picture is 2 * kCell pixels wide, so this whitens kCell full rows, from the first pixel of
  // the lower half to the end.
  std::fill_n(&texture->Edit(kCell, kCell).At(0, kCell), 2 * kCell * kCell, Rgba::From(kWhite));
  EXPECT_EQ(Seen(), "RRGG/RRGG/WWWW/WWWW");

  // The second round replaces a picture of the same size, so a smaller version kept from the first
  // would show up as GB. Columns 1 and 2 lie on either side of the seam between the two colours.
  for (const char* frame : {"GB", "BR"}) {  // large enough to be drawn from a smaller version
    texture->SetSource({800, 400}, [frame] { return Picture(frame, 400); });
    EXPECT_EQ(Seen().substr(1, 2), frame);
  }
}

// The 640 pixels shrink to 80, so one screen pixel stands for 8 columns, 4 of them white, and must
// come out half bright. Picking one column out of 8 would give plain black or plain white.
TEST_F(GraphicsTest, AShrunkPictureIsAveragedNotSampled) {
  Pixels stripes({640, 640}, Rgba::From(kBlack));
  for (size_t i = 0; i < stripes.data.size(); ++i) {
    // Counting through all pixels gives upright stripes only because the width of 640 is a
    // multiple of 8.
    if (i % 8 >= 2 && i % 8 < 6) stripes.data[i] = Rgba::From(kWhite);
  }
  Show("<RawImage name='A' anchor='fill'/>")->FindBelow<RawImage>()->texture =
      std::make_shared<Texture>(stripes);
  EXPECT_EQ(Seen(), "wwww/wwww/wwww/wwww");
}

TEST_F(GraphicsTest, APartThatHasShrunkAwayLeavesTheOthersSharp) {
  // Draws two quads from one texture: the whole picture squeezed into a hundredth of a unit, and
  // its upper half across the screen. If the tiny quad decided how far the texture is shrunk, the
  // four letters of the large one would blur together.
  struct TwoParts : Graphic {
    std::shared_ptr<Texture> texture;
    void BuildMesh(Mesh& mesh) override {
      const float half = 2 * kCell;
      mesh.Use(texture);
      mesh.AddQuad({Vec2(0), Vec2(0.01f)}, kWholeTexture, kWhite);
      mesh.AddQuad({Vec2(-half), Vec2(half)}, {Vec2(0), Vec2(1, 0.5f)}, kWhite);
    }
  };
  Show("<Object name='A'/>")->Find("A")->Add<TwoParts>()->texture =
      std::make_shared<Texture>(Picture("RGBY/WWWW/WWWW/WWWW"));
  EXPECT_EQ(Seen(), "RGBY/RGBY/WWWW/WWWW");
}

TEST_F(GraphicsTest, ALargePictureMayBeItsOwnLight) {
  RawImage* image = Show("<RawImage name='A' anchor='fill'/><Image name='After' size='40'/>")
                        ->FindBelow<RawImage>();
  image->texture = std::make_shared<Texture>(Picture("RG/BY", 320));
  EXPECT_EQ(Seen(), "RRGG/RWWG/BWWY/BBYY");
  // The same texture now serves as picture and as highlight within one draw. The second Seen
  // checks that the next frame gives the same result as the first.
  image->material.highlight = image->texture;
  EXPECT_EQ(Seen(), "RRGG/RWWG/BWWY/BBYY");
  EXPECT_EQ(Seen(), "RRGG/RWWG/BWWY/BBYY");
}

// Later siblings lie on top, so Deaf, Hidden, Flat and Grouped would win if they took presses.
// Clear does take them although it is invisible, since it sets no hitThreshold.
TEST_F(GraphicsTest, APressFindsTheTopmostThatTakesIt) {
  Show(R"(<Image name="Clear" anchor="fill" color="#00000000"/>
          <Image name="Shaped" anchor="0,0.5,0.5,1" sprite="Diagonal" hitThreshold="0.5"/>
          <Mask name="Window" anchor="0.75,0,1,0.25"><Image name="Masked" size="500"/></Mask>
          <Image name="Deaf" anchor="fill" raycast="false"/>
          <Image name="Hidden" anchor="fill" active="false"/>
          <Image name="Flat" anchor="fill" scale="0"/>
          <CanvasGroup name="Group" raycast="false"><Image name="Grouped"/></CanvasGroup>)");
  EXPECT_EQ(NameAt(0, 0), "Shaped");
  // This cell lies within Shaped, but on a hole of Diagonal, where the alpha is below the
  // threshold of 0.5; the press falls through to Clear.
  EXPECT_EQ(NameAt(1, 0), "Clear");
  EXPECT_EQ(NameAt(3, 3), "Masked");
  // Masked is large enough to reach this cell, but its window is just the cell to the right.
  EXPECT_EQ(NameAt(2, 3), "Clear");
}

}  // namespace
}  // namespace engine

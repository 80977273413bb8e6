/*
 * Feeds encoded pictures, whole, unusual or damaged, to the decoder and checks the size, the
 * letters and the logged errors that come out. Some tests call DecodePicture and ReadPictureHeader
 * directly, and these two must agree on the size. Others go through Texture or the built-in files
 * and draw, because pixels are decoded late and large pictures can be held in a smaller size too.
 * The helpers PrintersJpeg and Photo build files with inks or with an orientation mark.
 */
#include <cstdio>

// It needs <cstdio> before it.
#include <jpeglib.h>

#include "engine/draw/RawImage.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCompression.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "tests/engine/draw/DrawTest.h"

namespace engine {
namespace {

using PictureTest = DrawTest;

// The endings are swapped on purpose: A.png holds a JPEG and B.jpg a PNG. The transparent quarter
// of B would not survive being treated as a JPEG.
TEST_F(PictureTest, FilesAreToldApartByTheirContent) {
  BuiltIn().Define("A.png", EncodeJpeg(Picture("RG/BY"), 95));
  BuiltIn().Define("B.jpg", EncodePng(Picture("R_/BY")));
  EXPECT_EQ(Letters(BuiltIn().Get<Texture>("A")->Read()), "RRGG/RRGG/BBYY/BBYY");
  EXPECT_EQ(Letters(BuiltIn().Get<Texture>("B")->Read()), "RR__/RR__/BBYY/BBYY");
}

// 8 x 8 pixels of these four inks.
std::string PrintersJpeg(J_COLOR_SPACE storedAs, Rgba inks) {
  jpeg_error_mgr errors;
  // The error handler has to be in place before jpeg_create_compress, which may already report
  // through it.
  jpeg_compress_struct info{.err = jpeg_std_error(&errors)};
  jpeg_create_compress(&info);
  unsigned char room[2000], *bytes = room;
  unsigned long length = sizeof room;
  jpeg_mem_dest(&info, &bytes, &length);
  info.image_width = info.image_height = 8;
  info.input_components = 4;
  info.in_color_space = JCS_CMYK;
  jpeg_set_defaults(&info);
  // This must follow jpeg_set_defaults, which picks a stored colour space of its own from
  // in_color_space.
  jpeg_set_colorspace(&info, storedAs);
  jpeg_start_compress(&info, TRUE);
  std::vector<Rgba> pixels(8, inks);
  // One row of 8 pixels is written 8 times; the library advances next_scanline. Rgba serves as
  // four plain bytes here, one for each ink.
  for (JSAMPROW row = &pixels[0].r; info.next_scanline < 8;) jpeg_write_scanlines(&info, &row, 1);
  jpeg_finish_compress(&info);
  jpeg_destroy_compress(&info);
  // The library sets bytes and length when it finishes, so they are read only now.
  return {bytes, bytes + length};
}

TEST_F(PictureTest, AJpegForPrintKeepsItsColours) {
  for (const J_COLOR_SPACE storedAs : {JCS_CMYK, JCS_YCCK}) {
    // Inks are stored inverted, 255 meaning none: no cyan, no magenta, full yellow and about half
    // black. That makes red and green 128 and blue 0, the dark yellow o.
    const std::string yellowAndHalfBlack = PrintersJpeg(storedAs, {255, 255, 0, 128});
    EXPECT_EQ(LetterOf(DecodePicture(yellowAndHalfBlack).value().At(3, 3)), 'o');
  }
}

// As a phone writes it that was held in the way which EXIF calls `held`.
std::string Photo(const Pixels& stored, char held, bool bigEndian) {
  // The lengths are spelled out because the text contains zero bytes, at which a plain literal
  // would end. In the big-endian form another entry comes first, so a reader has to step over it
  // to find the orientation. There held is the second byte of its number, in the little-endian
  // form the first.
  const std::string directory = bigEndian ? std::string(
                                                "MM\0*\0\0\0\x08\0\x02"
                                                "\x01\x0f\0\x02\0\0\0\x01\0\0\0\0"
                                                "\x01\x12\0\x03\0\0\0\x01\0",
                                                31) +
                                                held
                                          : std::string(
                                                "II*\0\x08\0\0\0\x01\0"
                                                "\x12\x01\x03\0\x01\0\0\0",
                                                18) +
                                                held;
  // The six zeros fill up the value field of the last entry and go on into the link to a next
  // directory, where zero means none.
  const std::string mark = std::string("Exif\0\0", 6) + directory + std::string(6, '\0');
  return EncodeJpeg(stored, 95)
      .insert(2, std::string("\xff\xe1\0", 3) + static_cast<char>(mark.size() + 2) + mark);
}

TEST_F(PictureTest, APhotoStandsUprightHoweverThePhoneWasHeld) {
  // Entry held - 1 is what is stored so that turning it as held says gives RG/BY. For 6, a quarter
  // turn clockwise, GY/RB has R at the lower left, which moves to the upper left.
  const char* const stored[] = {"RG/BY", "GR/YB", "YB/GR", "BY/RG",
                                "RB/GY", "GY/RB", "YG/BR", "BR/YG"};
  for (int held = 1; held <= 8; ++held) {
    for (const bool bigEndian : {false, true}) {
      const std::string photo = Photo(Picture(stored[held - 1], 20), held, bigEndian);
      EXPECT_EQ(Letters(DecodePicture(photo).value()), "RRGG/RRGG/BBYY/BBYY") << held;
    }
  }
  // A square cannot show whether width and height are swapped. This one is stored 40 x 20 and must
  // be reported and decoded as 20 x 40.
  const std::string tall = Photo(Picture("RG", 20), 6, false);
  EXPECT_EQ(ReadPictureHeader(tall).value().size, glm::ivec2(20, 40));
  EXPECT_EQ(Letters(DecodePicture(tall).value()), "RRRR/RRRR/GGGG/GGGG");
}

TEST_F(PictureTest, AHugePhotoIsReadSmallerButStillFillsAnyScreen) {
  // Both sides shrink by the same factor. 7600 x 4320 goes down by 4 to 1900 x 1080, while 3799 x
  // 2160, one pixel too narrow to be halved to 1900, stays whole. The sizes are those of the file
  // as stored; held is 6, so the result has them swapped.
  const struct {
    glm::ivec2 stored, read;
  } cases[] = {{{3799, 2160}, {3799, 2160}},
               {{4000, 3000}, {2000, 1500}},
               {{7600, 4320}, {1900, 1080}},
               {{16000, 2150}, {8000, 1075}}};
  for (const auto& [stored, read] : cases) {
    const std::string photo = Photo(Resized(Picture("GY/RB"), stored), 6, false);
    const Pixels pixels = DecodePicture(photo).value();
    EXPECT_EQ(pixels.size, glm::ivec2(read.y, read.x));
    EXPECT_EQ(pixels.size, ReadPictureHeader(photo).value().size);
    EXPECT_EQ(Letters(pixels), "RRGG/RRGG/BBYY/BBYY");
  }
}

TEST_F(PictureTest, OnlyAnOpaquePictureIsCompressedAndBothLookRightAtAnySize) {
  RawImage* image = Show("<RawImage name='A' size='80'/>")->FindBelow<RawImage>();
  Seen();
  Service<TextureCompression>().supported = true;
  // These cells make pictures of 80, 302 and 600 pixels a side, all shown at 80. 302 is not a
  // multiple of four and can be halved evenly only once.
  for (const int cell : {40, 151, 300}) {
    for (const auto [picture, seen] :
         {std::pair{"RG/BY", "RRGG/RRGG/BBYY/BBYY"}, {"RW/B_", "RRWW/RRWW/BB../BB.."}}) {
      image->texture = Texture::Decode(EncodePng(Picture(picture, cell)), "picture");
      image->texture->compress = true;
      EXPECT_EQ(Seen(), seen) << cell;
    }
  }

  // A block holds four colours on one line, which these are not.
  image->texture = Texture::Decode(EncodePng(Picture("RG/BW", 2)), "one block");
  // Without smoothing, each of the 2 x 2 pixels fills a quarter of the image with one flat colour.
  image->texture->smooth = false;
  image->texture->compress = true;
  // A wrong picture is wanted here: it proves that compression really takes place, without which
  // the comparisons above would say nothing about it.
  EXPECT_NE(Seen(), "RRGG/RRGG/BBWW/BBWW");
  // With a transparent pixel the same texture must no longer be compressed, so its colours are
  // exact again.
  image->texture->Edit() = Picture("RG/B_", 2);
  EXPECT_EQ(Seen(), "RRGG/RRGG/BB../BB..");
}

// ffmpeg turns one PNG into the other kinds, so it has to be installed. The picture of each case
// holds only what its kind can express: no holes in rgb24, just black and white in monob.
TEST_F(PictureTest, EveryKindOfPngGivesTheSamePixels) {
  const std::filesystem::path from = home.Path() / "from.png", to = home.Path() / "to.png";
  const std::pair<const char*, const char*> cases[] = {
      {"rgb24", "RG/BY"},
      {"rgba64be", "R_/BY"},
      {"pal8 -vf 'split[a][b];[a]palettegen=transparency_color=black[p];[b][p]paletteuse'",
       "R_/BY"},
      {"ya8", "W_/.W"},
      {"monob", "W./.W"},
      {"rgba -flags +ildct", "R_/BY"}};  // the last is interlaced
  for (const auto& [kind, picture] : cases) {
    WriteFile(from, EncodePng(Picture(picture)));
    // The kind stands outside the quotes so that it can bring further options along.
    const std::string command =
        Format("ffmpeg -v error -y -i '{0}' -sws_dither none -pix_fmt {1} '{2}'", from, kind, to);
    // Stops at once on failure; otherwise to.png from the round before could be decoded in its
    // place.
    ASSERT_EQ(std::system(command.c_str()), 0);
    EXPECT_EQ(Letters(DecodePicture(ReadFile(to).value()).value()), Letters(Picture(picture)))
        << kind;
  }
}

TEST_F(PictureTest, ALargePictureIsRightWhenFirstShownSmallAndThenCloseUpOrChanged) {
  Pixels large = Picture("RG/B_", 525);
  for (int y = 0; y < large.size.y; y += 2) {
    // Even rows of the left half turn green, so the odd ones stay red above and blue below.
    // Halving mixes red and green to o; the green and blue mixture is left out of the comparisons.
    for (int x = 0; x < 525; ++x) large.At(x, y) = {0, 255, 0, 255};  // stripes that halving mixes
  }
  const std::string file = EncodePng(large);
  RawImage* image = Show("<RawImage name='A' size='80'/>")->FindBelow<RawImage>();
  image->texture = Texture::Decode(file, "large");
  EXPECT_EQ(Seen().substr(0, 9), "ooGG/ooGG");
  EXPECT_EQ(Seen().substr(17), "..");
  // At full size the screen shows the middle 80 of 1050 pixels, starting at 485. Screen rows 9 and
  // 10 are therefore rows 494 and 495 of the picture, an even green one and an odd red one.
  image->object->SetSize(large.size);
  const Pixels near = TakePicture();
  EXPECT_EQ(std::string({LetterOf(near.At(9, 9)), LetterOf(near.At(9, 10))}), "GR");

  // For a while both sizes are at hand; then the one that is not shown goes, and comes again.
  for (const Vec2 size : {Vec2(80), Vec2(large.size), Vec2(80)}) {
    image->object->SetSize(size);
    // Three seconds of drawing at one size are long enough for the other to be dropped, so the
    // next change of size has to bring it back.
    for (int frame = 0; frame < 3 * kFramesPerSecond; ++frame, Frames()) TakePicture();
    const Pixels seen = TakePicture();
    EXPECT_EQ(LetterOf(seen.At(9, 10)), size.x == 80 ? 'o' : 'R');
  }
  image->texture = Texture::Decode(file, "large");
  Seen();
  // The small version has been drawn already, so the edit must replace that too and not just the
  // full picture.
  image->texture->Edit() = Picture("YB/BY", 525);
  EXPECT_EQ(Seen(), "YYBB/YYBB/BBYY/BBYY");
}

TEST_F(PictureTest, ALargePictureMayFirstBeShownInFullAndSmallAtOnce) {
  stage->SetScreenSize(glm::ivec2(320));
  const auto texture = Texture::Decode(EncodePng(Picture("W", 1050)), "large");
  SceneObject* screen = Show(R"(<RawImage name="Full" size="1050" color="#00ff00">
    <RawImage name="Small" size="160" color="#ff0000"/></RawImage>)");
  // Long after the start, too: neither size may pass for one that nobody has used for a while.
  for (int frame = 0; frame < 3 * kFramesPerSecond; ++frame) Frames();
  // Both images get the texture between two frames, so the next one needs it at full size for the
  // outer image and much smaller for the inner one.
  for (RawImage* image : screen->FindAllBelow<RawImage>()) image->texture = texture;
  EXPECT_EQ(Seen(), "GGGG/GRRG/GRRG/GGGG");
}

TEST_F(PictureTest, ABrokenHeaderGivesNothingAndOneLine) {
  const std::string png = EncodePng(Picture("RG")), jpeg = EncodeJpeg(Picture("RG"));
  // The width and height of a PNG are the 8 bytes from 16 on; this makes each 65536. In a JPEG
  // they follow 5 bytes after the start of the frame mark.
  const std::string hugePng = std::string(png).replace(16, 8, "\0\1\0\0\0\1\0\0", 8);
  const std::string hugeJpeg =
      std::string(jpeg).replace(jpeg.find("\xff\xc0") + 5, 4, "\xf0\xf0\xf0\xf0");
  // 4096 x 4096 would be allowed, but not from so few bytes.
  const std::string hollowPng = std::string(png).replace(16, 8, "\0\0\x10\0\0\0\x10\0", 8);
  const std::string hollowJpeg =
      std::string(jpeg).replace(jpeg.find("\xff\xc0") + 5, 4, "\x10\0\x10\0", 4);
  for (const std::string& file : {std::string(), std::string("<html>404</html>"), png.substr(0, 20),
                                  jpeg.substr(0, 20), hugePng, hugeJpeg, hollowPng, hollowJpeg}) {
    errors.clear();
    EXPECT_EQ(Texture::Decode(file, "cat"), nullptr);
    EXPECT_FALSE(DecodePicture(file));
    // Both calls together leave a single line, whichever way the file is broken.
    EXPECT_EQ(errors.size(), 1u);
  }
}

TEST_F(PictureTest, DamageFurtherInShowsNothingAndIsLoggedOnceWhenFirstDrawn) {
  std::string png = EncodePng(Picture("RG/BY"));
  // The first bytes of the pixel data are overwritten while the header stays whole, so the file
  // passes until its pixels are needed.
  BuiltIn().Define("Cat.png", png.replace(png.find("IDAT") + 4, 4, "oops"));
  Show("<Image name='A' anchor='fill' color='#0f0'/><Image name='B' anchor='fill' sprite='Cat'/>");
  EXPECT_EQ(errors.size(), 0u);
  EXPECT_EQ(Seen(), "GGGG/GGGG/GGGG/GGGG");
  // The broken picture counts as transparent, and asking again adds no second line to the log.
  EXPECT_EQ(BuiltIn().Get<Texture>("Cat")->AlphaAt({0.5f, 0.5f}), 0);
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(PictureTest, LargePicturesThatComeInOneFrameEachArriveWholeOrNotAtAll) {
  constexpr int kSide = 320;
  stage->SetScreenSize(glm::ivec2(2 * kSide));
  BuiltIn().Define("A.png", EncodePng(Picture("RG/BY", kSide / 2)));
  BuiltIn().Define("Halved.png", EncodePng(Picture("YB/GR", kSide)));
  BuiltIn().Define("Holed.png", EncodePng(Picture("BB/B_", kSide / 2)));
  std::string damaged = EncodePng(Picture("RR/RR", kSide / 2));
  // The damage sits near the end of the pixel data, so much of the picture can be decoded before
  // it shows. None of that may appear: the green image beneath must be seen undisturbed.
  BuiltIn().Define("Damaged.png", damaged.replace(damaged.find("IEND") - 40, 4, "oops"));
  Show(R"(<Image name='Low' anchor='0,0,0.5,0.5' color='#fff'/>
          <Image name='Lower' anchor='0.5,0,1,0.5' color='#0f0'/>
          <Image name='A' anchor='0,0.5,0.5,1' sprite='A'/>
          <Image name='B' anchor='0.5,0.5,1,1' sprite='Halved'/>
          <Image name='C' anchor='0,0,0.5,0.5' sprite='Holed'/>
          <Image name='D' anchor='0.5,0,1,0.5' sprite='Damaged'/>)");
  // All four pictures are first needed in this one frame. Each quarter is 320 pixels wide, so A
  // fits as it is and Halved has to shrink by 2. White shows through the hole in C.
  EXPECT_EQ(Seen(), "RGYB/BYGR/BBGG/BWGG");
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(PictureTest, NoDamagedByteMakesAPictureOfAnotherSizeThanItsHeaderSays) {
  for (const std::string& sound : {EncodePng(Picture("RG", 8)), EncodeJpeg(Picture("RG", 8)),
                                   Photo(Picture("RG", 8), 6, true)}) {
    for (size_t i = 0; i < sound.size(); ++i) {
      std::string file = sound;
      // Flips the same three bits in one byte after another, so each file differs from the sound
      // one in a single place.
      file[i] ^= 0x15;
      const std::optional<Pixels> pixels = DecodePicture(file);
      // Failing to decode is fine. If it succeeds, the header must be readable too and name the
      // same size, even where the damage changed that size.
      if (pixels) EXPECT_EQ(pixels->size, ReadPictureHeader(file).value().size) << i;
    }
  }
}

TEST_F(PictureTest, ArtKeepsItsScaleAndBordersThroughTheBuild) {
  const auto star = BuiltIn().Get<Sprite>("Kit/Art/Star");
  // The texture has more pixels than the sprite has units, so the size has to come from the scale
  // kept with the art, not from the pixels.
  EXPECT_GT(star->texture->Width(), 200);
  EXPECT_EQ(star->Size(), Vec2(200));

  const auto label = BuiltIn().Get<Sprite>("Kit/Art/Label");
  EXPECT_EQ(label->border, Vec4(80, 75, 80, 75));
  EXPECT_EQ(label->overhang, 20);
  EXPECT_EQ(label->texture->AlphaAt({0.5f, 0.5f}), 1);
}

TEST_F(PictureTest, ShrinkingDoesNotBleedWhatIsTransparent) {
  // The alpha is the mean of 255 and 0, rounded to 128, but the colour is weighted by alpha and
  // stays fully red. A plain mean would darken it.
  const Rgba mixed = Resized(Picture("R_", 1), {1, 1}).At(0, 0);
  EXPECT_EQ(mixed, (Rgba{255, 0, 0, 128}));
}

}  // namespace
}  // namespace engine

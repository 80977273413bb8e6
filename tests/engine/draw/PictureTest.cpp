#include "engine/draw/Sprite.h"
#include "tests/engine/draw/DrawTest.h"

namespace engine {
namespace {

using PictureTest = DrawTest;

TEST_F(PictureTest, FilesAreToldApartByTheirContent) {
  BuiltIn().Define("A.png", EncodeJpeg(Picture("RG/BY"), 95));
  BuiltIn().Define("B.jpg", EncodePng(Picture("R_/BY")));
  EXPECT_EQ(Letters(BuiltIn().Get<Texture>("A")->Read()), "RRGG/RRGG/BBYY/BBYY");
  EXPECT_EQ(Letters(BuiltIn().Get<Texture>("B")->Read()), "RR__/RR__/BBYY/BBYY");
}

TEST_F(PictureTest, ABrokenHeaderGivesNothingAndOneLine) {
  const std::string png = EncodePng(Picture("RG")), jpeg = EncodeJpeg(Picture("RG"));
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
    EXPECT_EQ(errors.size(), 1u);
  }
}

TEST_F(PictureTest, DamageFurtherInShowsNothingAndIsLoggedOnceWhenFirstDrawn) {
  std::string png = EncodePng(Picture("RG/BY"));
  BuiltIn().Define("Cat.png", png.replace(png.find("IDAT") + 4, 4, "oops"));
  Show("<Image name='A' anchor='fill' color='#0f0'/><Image name='B' anchor='fill' sprite='Cat'/>");
  EXPECT_EQ(errors.size(), 0u);
  EXPECT_EQ(Seen(), "GGGG/GGGG/GGGG/GGGG");
  EXPECT_EQ(BuiltIn().Get<Texture>("Cat")->AlphaAt({0.5f, 0.5f}), 0);
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(PictureTest, NoDamagedByteMakesAPictureOfAnotherSizeThanItsHeaderSays) {
  for (const std::string& sound : {EncodePng(Picture("RG", 8)), EncodeJpeg(Picture("RG", 8))}) {
    for (size_t i = 0; i < sound.size(); ++i) {
      std::string file = sound;
      file[i] ^= 0x15;
      const std::optional<Pixels> pixels = DecodePicture(file);
      if (pixels) EXPECT_EQ(pixels->size, ReadPictureHeader(file).value().size) << i;
    }
  }
}

TEST_F(PictureTest, ArtKeepsItsScaleAndBordersThroughTheBuild) {
  const auto star = BuiltIn().Get<Sprite>("Kit/Art/Star");
  EXPECT_GT(star->texture->Width(), 200);
  EXPECT_EQ(star->Size(), Vec2(200));

  const auto label = BuiltIn().Get<Sprite>("Kit/Art/Label");
  EXPECT_EQ(label->border, Vec4(80, 75, 80, 75));
  EXPECT_EQ(label->overhang, 20);
  EXPECT_EQ(label->texture->AlphaAt({0.5f, 0.5f}), 1);
}

TEST_F(PictureTest, ShrinkingDoesNotBleedWhatIsTransparent) {
  const Rgba mixed = Resized(Picture("R_", 1), {1, 1}).At(0, 0);
  EXPECT_EQ(mixed, (Rgba{255, 0, 0, 128}));
}

}  // namespace
}  // namespace engine

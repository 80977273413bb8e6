#include "engine/draw/PictureFile.h"
#include "engine/draw/RawImage.h"
#include "tests/nimbra/games/BookGameTest.h"

namespace nimbra {
namespace {

// Of a book whose pictures are upright, square, of the usual shape and very wide.
class PictureShapeTest : public BookGameTest, public testing::WithParamInterface<std::string> {
 protected:
  PictureShapeTest() {
    lesson["type"] = "reading";
    SetBook(4);
    int page = 0;
    for (const glm::ivec2 size : {glm::ivec2(90, 160), {120, 120}, {188, 120}, {360, 120}}) {
      const std::string file = Format("pictures/shape{0}.png", ++page);
      PageData(page)["pic"] = Publish(file, EncodePng(Texture(size, kWhite).Read()));
    }
  }

  // Those on show that are pulled by more than nobody sees.
  static Texts Pulled(std::set<std::string>& seen) {
    Texts pulled;
    for (const RawImage* image : AllShown<RawImage>()) {
      if (!image->texture || !Contains(image->texture->name, "shape")) continue;
      seen.insert(image->texture->name);
      const Vec2 pull = image->object->Size() /
                        (Vec2(image->uvRect.z, image->uvRect.w) * Vec2(image->texture->Size()));
      if (!image->preserveAspect && std::abs(pull.x / pull.y - 1) > 0.06f)
        pulled.push_back(Format("{0} of {1}", image->object->name, image->texture->name));
    }
    return pulled;
  }
};

TEST_P(PictureShapeTest, NoPictureIsPulledWideOrHigh) {
  Add(GetParam());
  Seat(ChildKind::Right);
  Reach();
  std::set<std::string> seen;
  Texts pulled;
  EXPECT_TRUE(PlayUntil(
      [&] {
        if (Running()) pulled = Pulled(seen);
        return !Running() || !pulled.empty();
      },
      900));
  EXPECT_THAT(pulled, testing::IsEmpty());
  EXPECT_GE(seen.size(), 2);
}

INSTANTIATE_TEST_SUITE_P(Games, PictureShapeTest,
                         testing::Values("PuzzleGameModule", "PuzzleGameModule_L1",
                                         "PuzzleGameModuleTest", "DrawingLessonModule",
                                         "SandBeachGameModule", "SandBeachGameModule_L1",
                                         "PhotoAlbumGameModule", "GalleryGameModule",
                                         "GallyGameModule_L1", "GalleryGameModule_3Selects"));

}  // namespace
}  // namespace nimbra

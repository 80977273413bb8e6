#include <gmock/gmock.h>

#include "engine/ui/Hand.h"
#include "tests/stage/nimbra/CourseTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

constexpr glm::ivec2 kPhone{1280, 720}, kPad{1024, 768}, kFolded{1400, 516}, kOpen{900, 750};

// Modules that lay themselves out by the screen, each in its own way.
class ScreenShapeTest : public CourseTest, public testing::WithParamInterface<const char*> {
 protected:
  // Where the child's first moves are, once the screen has changed from the one size to the other.
  std::vector<Vec2> FirstMoves(glm::ivec2 before, glm::ivec2 after) {
    Restart(DefaultOptions());
    stage->SetScreenSize(before);
    StartCourse(CourseOfOnly(GetParam()));
    EXPECT_TRUE(PlayUntil([] { return !desktop::OnOffer().empty(); }));
    stage->SetScreenSize(after);
    Play(0.8);

    std::vector<Vec2> places;
    for (const Answers::Move& move : desktop::OnOffer()) {
      places.push_back(ScreenCenter(*move.object));
      if (move.onto) places.push_back(ScreenCenter(*move.onto));
    }
    return places;
  }
};

TEST_P(ScreenShapeTest, AChangeOfTheScreenMovesEverythingToWhereABeginInItPutsIt) {
  for (const auto& [before, after] :
       {std::pair{kPhone, kPad}, {kPad, kPhone}, {kFolded, kOpen}, {kOpen, kFolded}}) {
    SCOPED_TRACE(after.x);
    const std::vector<Vec2> places = FirstMoves(before, after), expected = FirstMoves(after, after);
    ASSERT_EQ(places.size(), expected.size());
    for (size_t i = 0; i < places.size(); ++i)
      EXPECT_LT(glm::distance(places[i], expected[i]), 0.04f * after.y) << i;
  }
}

INSTANTIATE_TEST_SUITE_P(
    Modules, ScreenShapeTest,
    testing::Values("CaterpillarGameModule", "CatchingThiefGameModule", "FillWordGameModule",
                    "FireFightingGameModule", "FlipCardGame", "GalleryGameModule",
                    "GalleryGameModule_3Selects", "LearnedVocabReview", "PaintingGameModule",
                    "PointRightPicModule", "PuzzleGameModule", "SandBeachGameModule",
                    "SentenceGameModule", "ShipitGameModule", "VocabularyTrainGameModule",
                    "WhoIsTrueGameModule", "WriteItModule"),
    [](const auto& module) { return std::string(module.param); });

// A tablet that is turned in the hand, or a screen that is shared for a moment.
class TurnedScreenTest : public CourseTest, public testing::WithParamInterface<std::string> {
 protected:
  // Upright for two seconds in every seven.
  void Turn() {
    const int64_t frame = Now().frame % (7 * kFramesPerSecond);
    stage->SetScreenSize(frame < 2 * kFramesPerSecond ? glm::ivec2{720, 1280} : kPhone);
  }
};

TEST_P(TurnedScreenTest, EveryChildStillPlaysTheModuleToItsEnd) {
  for (const ChildKind kind : kChildren) {
    SCOPED_TRACE(desktop::ToString(kind));
    Restart(DefaultOptions());
    stage->At(Phase::Cleanup).Add(this, [this] { Turn(); });
    EXPECT_THAT(PlayCourse(CourseOfOnly(GetParam()), kind), testing::AnyOf("0", "-10"));
    EXPECT_THAT(errors, testing::IsEmpty());
  }
}

INSTANTIATE_TEST_SUITE_P(Modules, TurnedScreenTest,
                         testing::ValuesIn(desktop::CourseCatalogue(Samples()).Modules()),
                         [](const auto& module) { return module.param; });

}  // namespace
}  // namespace nimbra

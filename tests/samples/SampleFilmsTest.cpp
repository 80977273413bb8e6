// The sample video classes from the host's start to its exit code, with every kind of child.
#include "engine/io/Format.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

class SampleFilmsTest : public LessonTest, public testing::WithParamInterface<ChildKind> {};

TEST_P(SampleFilmsTest, EveryChildReachesTheEndAndOneWhoIsRightGetsEveryStar) {
  // Type 0 goes with the rabbit's film and 4 with the farm's, as the number after the comma in the
  // course's address.
  for (const auto& [name, type] : {std::pair{"rabbit-film", 0}, {"farm-film", 4}}) {
    SCOPED_TRACE(name);
    const std::string path = Format("lessons/{0}.json", name);
    // Both films play on one stage without a Restart between them, so the host's calls and the
    // exit code of the first must go before the second starts.
    host.calls.clear();
    standIn->exitCode.reset();
    ASSERT_EQ(PlayCourse(Format("http://samples.test/{0},{1}", path, type), GetParam()), "0");
    if (GetParam() == ChildKind::Random) continue;  // it seeks and replays

    const size_t points = Member(ReadSample(path), "config", "lessons").size();
    const std::vector<int> stars = Stars();
    EXPECT_EQ(StartedModules().size(), points);
    // The total has to be the sum of the stars of the single points: four points with 3 stars each
    // make 12.
    EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar).at(0)["StarNumber"],
              std::reduce(stars.begin(), stars.end()));
    if (GetParam() == ChildKind::Right) EXPECT_EQ(stars, std::vector(points, 3));
  }
  // The errors of both films are judged here together. A random child's are too, since `continue`
  // above skips only the rest of its pass.
  for (const std::string& error : errors) {
    for (const char* trouble : {"Can't", "no ", "lacks", "Exception"}) {
      EXPECT_FALSE(Contains(error, trouble)) << error;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Samples, SampleFilmsTest, testing::ValuesIn(kChildren));

}  // namespace
}  // namespace nimbra

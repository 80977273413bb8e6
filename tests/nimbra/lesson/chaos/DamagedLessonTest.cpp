/*
 * Plays courses whose data has been damaged and expects either a refusal or a run to the normal
 * end. The exit code, the modules started and the log together decide which rules apply. The same
 * checks run over whole samples and over courses made by OneModuleTwice().
 */
#include <gmock/gmock.h>

#include "tests/nimbra/lesson/chaos/WatchedTest.h"

namespace nimbra {
namespace {

class DamagedLessonTest : public WatchedTest {
 protected:
  void PlayDamaged(Json course) {
    // The id is read before the damage, so the trace still names the course that was picked.
    SCOPED_TRACE(TextOf(Member(course, "id")));
    SCOPED_TRACE(Damage(course, 12));

    Begin(course);
    const std::string code = Finish();
    RecordProperty("exit", code);
    if (StartedModules().empty()) {
      EXPECT_THAT(code, testing::AnyOf("-2", "-4"));
    } else if (code == "-3") {
      // Modules have started by now, so this code is accepted only if some lesson has a film.
      const auto hasFilm = [](const Json& module) { return Has(module, "video"); };
      EXPECT_TRUE(std::ranges::any_of(Member(course, "config", "lessons"), hasFilm));
    } else if (code == "-4") {
      EXPECT_EQ(Logged(" Play Star"), 0) << "something was played";
    } else {
      EXPECT_THAT(code, testing::AnyOf("0", "-10"));
      EXPECT_EQ(Logged("Exception"), 0);
    }
  }
};

using DamagedModuleTest = DamagedLessonTest;

TEST_P(DamagedLessonTest, ItIsRefusedOrPlayedToItsEnd) { PlayDamaged(Sample(GetParam())); }
TEST_P(DamagedModuleTest, ItIsRefusedOrPlayedToItsEnd) { PlayDamaged(OneModuleTwice(GetParam())); }

INSTANTIATE_TEST_SUITE_P(Seeds, DamagedLessonTest, testing::ValuesIn(Seeds(kSeedsForAllSamples)),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Seeds, DamagedModuleTest, testing::ValuesIn(Seeds(kSeedsForAllModules)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace nimbra

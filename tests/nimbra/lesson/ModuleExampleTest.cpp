// The story in the comment of LessonModule.h.
#include <gmock/gmock.h>

#include "nimbra/framework/Const.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

// Story is only declared here. Its body comes from the example header included below, which has to
// follow the struct and share its namespace.
struct NameItModule : LessonModule {
  Routine Story() override;
  void Show(int word) { shown.push_back(word); }

  std::vector<int> shown;
};

#include "examples/LessonModule.h"

using ModuleExampleTest = LessonTest;

TEST_F(ModuleExampleTest, AChildNamesEveryWord) {
  Define<NameItModule>();
  AddModule("NameItModule", {{"command_sentence", Lines({"what-is-it"})}});
  Seat(ChildKind::Right);
  const NameItModule& module = Reach<NameItModule>();
  // Three words bring three entries of stars, so waiting for the third also waits for the last
  // word.
  EXPECT_TRUE(PlayUntil([&] { return Stars().size() == 3; }));
  EXPECT_THAT(module.shown, testing::ElementsAre(0, 1, 2));
  EXPECT_THAT(Stars(), testing::Each(3));
}

}  // namespace
}  // namespace nimbra

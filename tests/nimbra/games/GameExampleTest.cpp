// The game in the comment of GameModule.h.
#include <gmock/gmock.h>

#include "examples/GameModule.h"
#include "nimbra/lesson/content/ModuleRegistry.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

constexpr char kScreen[] =
#include "examples/GameModule.screen"
    ;

using GameExampleTest = LessonTest;

TEST_F(GameExampleTest, EveryChildPlaysItToItsEnd) {
  ModuleRegistry::S().Add<FindItModule>(kGame);
  BuiltIn().Define("LessonModule/FindItModule.xml", kScreen);
  SetPageCount(3);
  AddGame("FindItModule");
  for (const ChildKind kind : kChildren) {
    SCOPED_TRACE(ToString(kind));
    Seat(kind);
    Reach<FindItModule>();
    Play(3);
    Look(ToString(kind));
    FinishWith(kind);
    EXPECT_THAT(Stars(), testing::AllOf(testing::SizeIs(testing::Ge(3)), testing::Each(3)));
  }
}

}  // namespace
}  // namespace nimbra

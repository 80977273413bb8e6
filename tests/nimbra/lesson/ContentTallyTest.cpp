#include <gmock/gmock.h>

#include "nimbra/lesson/module/ContentTally.h"
#include "tests/nimbra/lesson/Puppet.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

using testing::ElementsAre;

class ContentTallyTest : public LessonTest {
 protected:
  ContentTallyTest() { Seat(ChildKind::Right); }

  // Of the latest lesson, as its author would read it.
  static Texts PassedOverModules() {
    Texts lines;
    for (const PassedOver& one : ContentTally::AllPassedOver())
      lines.push_back(one.module + " " + one.why);
    return lines;
  }
};

TEST_F(ContentTallyTest, TheAuthorLearnsWhatAModuleLacks) {
  const struct {
    const char* module;
    int words, pages;
    const char* why;
  } cases[] = {{"FlipCardGame_LV", 3, 0, "needs 4 words, has 3"},
               {"CatchingThiefGameModule", 3, 0, "needs 1 letter, has 0"},
               {"PhonicsDragModule", 3, 0, "needs 1 word in parts, has 0"},
               {"WriteItModule", 3, 0, "needs 1 word to trace, has 0"},
               {"PuzzleGameModule_L1", 3, 0, "needs 1 page besides the cover, has 0"},
               {"GalleryGameModule", 0, 6, "needs 4 pages with a word to tap, has 0"},
               {"VideoClassModule", 3, 3, "has no film"},
               {"NoSuchModule", 3, 3, "is no module of this system"}};
  for (const auto& [module, words, pages, why] : cases) {
    SetWordCount(words);
    SetPageCount(pages);
    Config()["lessons"] = Json::array();
    AddModule(module);
    EXPECT_EQ(PlayLesson(), "-4");
    EXPECT_THAT(PassedOverModules(), ElementsAre(Format("{0} {1}", module, why)));
    EXPECT_EQ(Logged(Format("{0} is passed over: it {1}", module, why)), 1);
  }

  // Where anything could be played, the lesson is done.
  Define<Giver>();
  AddModule("Giver");
  EXPECT_EQ(PlayLesson(), "0");
  EXPECT_THAT(PassedOverModules(), ElementsAre("NoSuchModule is no module of this system"));
}

}  // namespace
}  // namespace nimbra

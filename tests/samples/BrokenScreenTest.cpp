// Slips in the screens that a course can't do without.
#include "engine/core/Assets.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {
namespace {

const struct {
  const char* screen;  // below "resources/"
  const char* course;
  const char* code;
} kBroken[] = {
    {"Managers/UIManager", "animals.json,1", "-3"},
    {"Scenes/Lesson", "animals.json,1", "-3"},
    {"Scenes/NewVideoClass", "rabbit-film.json,7", "-3"},
    {"Scenes/VideoClass", "farm-film.json,4", "-3"},
    {"UI/LessonPanel", "animals.json,1", "-4"},
    {"UI/UIChallengeBG", "weekly-challenge.json,3", "-4"},
};

using BrokenScreenTest = CourseTest;

TEST_F(BrokenScreenTest, EveryCourseThatNeedsItEndsWithACode) {
  for (const auto& [screen, course, code] : kBroken) {
    SCOPED_TRACE(screen);
    Restart(DefaultOptions());
    const std::string path = std::string(screen) + ".xml";
    BuiltIn().Define(path, "<Object>\n  <Imaeg/>\n</Object>");
    for (int time = 0; time < 2; ++time) {
      standIn->exitCode.reset();
      StartCourse(std::string("http://samples.test/lessons/") + course + ";0");
      EXPECT_EQ(PlayToExit(100), code);
    }
    EXPECT_GT(Logged(path + ":2: there is no component Imaeg"), 0);
  }
}

}  // namespace
}  // namespace nimbra

// Every sample lesson from the host's start to its exit code, with every kind of child.
#include <gmock/gmock.h>

#include "engine/io/Format.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"

namespace nimbra {
namespace {

class SamplePlayTest : public LessonTest,
                       public testing::WithParamInterface<std::tuple<std::string, ChildKind>> {
 protected:
  // What somebody who writes a course has forgotten, each with the module that misses it.
  Texts Troubles() const {
    constexpr std::string_view kStart = "Start Module:";
    Texts troubles;
    std::string module = "before the first module";
    for (const std::string& line : log) {
      // A line that ends in "Start Module:BooksReview" sets the module to "BooksReview", and the
      // troubles after it are put down to that module until the next such line.
      if (const size_t at = line.find(kStart); at != line.npos)
        module = line.substr(at + kStart.size());
      // A line that holds two of these texts is listed twice.
      for (const char* trouble :
           {"can't go on", "clip is null", "name is null", "has no animation", "has no utterance",
            "Exception", "There is no json data", "Load blend shape failed"})
        if (Contains(line, trouble)) troubles.push_back(module + ": " + line);
    }
    return troubles;
  }
};

TEST_P(SamplePlayTest, EveryChildPlaysEveryModuleAndKeepsItsStars) {
  const auto [name, kind] = GetParam();
  const std::string path = Format("lessons/{0}.json", name);
  lesson = ReadSample(path);
  Texts modules;
  for (const Json& module : Config()["lessons"]) modules.push_back(module["session_name"]);

  // The last module decides the code that is expected, so a sample lesson needs at least one
  // module.
  ASSERT_EQ(PlayCourse("http://samples.test/" + path + ",1;0", kind),
            modules.back() == "PostLessonModule" ? "-10" : "0");
  Texts started = StartedModules();
  // A video's points are reported like modules, each with its index.
  std::erase_if(started, [](const std::string& name) {
    // A name such as "Video_2" goes, while "VideoModule" stays, as it doesn't end in a digit.
    return name.starts_with("Video") && IsDigit(name.back());
  });
  EXPECT_EQ(started, modules);

  const std::vector<int> stars = Stars();
  // This must stop the test when it fails, because the next line reads the first report.
  ASSERT_EQ(Reports(E_DATA_TYPE::TotalStar).size(), 1u);
  // Stars that were reported again are in the sum of the single reports but not in the total, so
  // they are taken off.
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar)[0]["StarNumber"],
            std::reduce(stars.begin(), stars.end()) - StarsReportedAgain());
  if (kind == ChildKind::Right) {
    EXPECT_EQ(stars, std::vector(stars.size(), 3))
        << "each call of FlyStar awards one task, and a right answer is worth three stars";
    // Only a child who is always right must leave no errors at all. The troubles below are
    // forbidden with every kind of child.
    EXPECT_THAT(errors, testing::IsEmpty());
  }
  EXPECT_EQ(host.Count("CourseEnd"), 1);

  EXPECT_THAT(Troubles(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(
    Samples, SamplePlayTest,
    testing::Combine(testing::ValuesIn(SampleLessons()), testing::ValuesIn(kChildren)),
    [](const auto& info) {
      // GoogleTest allows only letters, digits and underscores in these names, so the hyphens of a
      // lesson's name are dropped. Two lessons mustn't differ in hyphens alone, since the names
      // have to be unique.
      return Replace(Format("{0}_{1}", std::get<0>(info.param), std::get<1>(info.param)), "-", "");
    });

}  // namespace
}  // namespace nimbra

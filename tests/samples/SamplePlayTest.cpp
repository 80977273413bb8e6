// The sample lessons from the host's start to its exit code, with every kind of child.
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "tests/stage/nimbra/LessonTest.h"

namespace nimbra {
namespace {

struct Sample {
  const char* name;
  const char* exitCode;
};

constexpr Sample kSamples[] = {{"animals", "-10"}, {"my-ball", "0"}};
constexpr const char* kChildren[] = {"Right", "Wrong", "Silent", "Random"};

class SamplePlayTest : public LessonTest,
                       public testing::WithParamInterface<std::tuple<Sample, ChildKind>> {};

TEST_P(SamplePlayTest, EveryChildPlaysEveryModuleAndKeepsItsStars) {
  const auto [sample, kind] = GetParam();
  const std::string path = Format("lessons/{0}.json", sample.name);
  ASSERT_EQ(PlayCourse("http://samples.test/" + path + ",1;0", kind), sample.exitCode);

  Texts modules;
  lesson = *ParseJson(*ReadFile(InstallFolder() / "samples" / path));
  for (const Json& module : Config()["lessons"]) modules.push_back(module["session_name"]);
  EXPECT_EQ(StartedModules(), modules);

  const std::vector<int> stars = Stars();
  ASSERT_EQ(Reports(E_DATA_TYPE::TotalStar).size(), 1u);
  EXPECT_EQ(Reports(E_DATA_TYPE::TotalStar)[0]["StarNumber"],
            std::reduce(stars.begin(), stars.end()));
  if (kind == ChildKind::Right) EXPECT_EQ(stars, std::vector(stars.size(), 3));
  EXPECT_EQ(host.Count("CourseEnd"), 1);

  for (const char* trouble : {"can't go on", " is null", "has no utterance", "Exception",
                              "There is no json data", "Load blend shape failed"})
    EXPECT_EQ(Logged(trouble), 0) << trouble;
}

INSTANTIATE_TEST_SUITE_P(Samples, SamplePlayTest,
                         testing::Combine(testing::ValuesIn(kSamples),
                                          testing::Values(ChildKind::Right, ChildKind::Wrong,
                                                          ChildKind::Silent, ChildKind::Random)),
                         [](const auto& info) {
                           return Replace(std::get<Sample>(info.param).name, "-", "") +
                                  kChildren[static_cast<int>(std::get<ChildKind>(info.param))];
                         });

}  // namespace
}  // namespace nimbra

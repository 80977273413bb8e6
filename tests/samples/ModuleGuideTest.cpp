// Whether the table of modules, by which the course tool judges, knows all that a module says.
#include <google/protobuf/descriptor.h>

#include <algorithm>

#include "nimbra/lesson/module/ContentTally.h"
#include "nimbra/schema/lecture.pb.h"
#include "tests/stage/nimbra/LessonTest.h"
#include "tests/stage/nimbra/Samples.h"
#include "tools/course/Guide.h"

namespace nimbra {
namespace {

constexpr std::string_view kLine = "line-of-";

class ModuleGuideTest : public LessonTest, public testing::WithParamInterface<std::string> {
 protected:
  ModuleGuideTest() : guide(Samples() / "MODULES.md", sources) {}

  // Gives the module a line below every key that any module could read.
  void SpeakBelowEveryKey(Json& module) {
    std::set<std::string> keys = guide.Keys();
    const google::protobuf::Descriptor& record = *Lecture::LessonModule::descriptor();
    for (int i = 0; i < record.field_count(); ++i) keys.insert(record.field(i)->name());
    for (const std::string& key : keys) {
      const bool isSpoken = Contains(key, "sentence") || Contains(key, "feedback") ||
                            Contains(key, "command") || Contains(key, "_en") ||
                            Contains(key, "end_") || Contains(key, "rule") ||
                            key.ends_with("_start");
      if (!isSpoken || key.ends_with("_array")) continue;
      module.erase(key + "_array");
      module[key] = Lines({std::string(kLine) + key}, 0.5f);
    }
  }

  std::vector<std::filesystem::path> sources;
  const course::Guide guide;
};

TEST_P(ModuleGuideTest, NamesEveryKeyWhoseLinesAreHeard) {
  const std::string& name = GetParam();
  const desktop::CourseCatalogue samples(Samples());
  lesson = ParseJson(*samples.Answer("/" + samples.PathOfOnly(name))).value();
  SpeakBelowEveryKey(Config()["lessons"][0]);
  for (const ChildKind kind : {ChildKind::Right, ChildKind::Wrong}) {
    Seat(kind);
    EXPECT_NE(PlayLesson(), "none");
  }
  for (const std::string& clip : Heard()) {
    if (!clip.starts_with(kLine)) continue;
    const std::string key = clip.substr(kLine.size());
    EXPECT_TRUE(guide.Keys(name).contains(key))
        << name << " reads \"" << key << "\": enter it in samples/MODULES.md";
  }
}

// With fewer words or pages than the table says, the module itself says the same.
TEST_P(ModuleGuideTest, NamesWhatTheModuleNeeds) {
  const std::string& name = GetParam();
  Config()["words"] = Json::object();
  SetPages({});  // only a cover
  AddModule(name);
  AddModule("PostLessonModule");
  Seat(ChildKind::Right);
  const std::vector<course::Need>& needs = guide.Needs(name);
  const std::string end = PlayLesson();
  EXPECT_EQ(end == "-4", !needs.empty()) << end;
  ASSERT_EQ(ContentTally::AllPassedOver().empty(), needs.empty());
  // Neither a key of the module's own nor a shelf, of which the pages are missed first.
  if (needs.empty() || needs.front().thing.empty() || needs.front().thing == "book") return;
  const std::string& why = ContentTally::AllPassedOver().front().why;
  EXPECT_TRUE(std::ranges::any_of(needs,
                                  [&](const course::Need& need) {
                                    return Contains(
                                        why, Format("needs {0} {1}", need.least, need.thing));
                                  }))
      << "The table says " << needs.front().text << ", the module " << why;
}

INSTANTIATE_TEST_SUITE_P(Modules, ModuleGuideTest,
                         testing::ValuesIn(desktop::CourseCatalogue(Samples()).Modules()),
                         [](const auto& info) { return info.param; });

}  // namespace
}  // namespace nimbra

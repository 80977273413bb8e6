#include <gmock/gmock.h>

#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "tests/nimbra/lesson/chaos/WatchedTest.h"

namespace nimbra {
namespace {

using Place = Json::json_pointer;

constexpr std::string_view kSamples = "http://samples.test/";

class DamagedLessonTest : public WatchedTest {
 protected:
  template <class List>
  auto OneOf(const List& list) {
    return *std::next(std::begin(list), Pick(std::size(list)));
  }

  // Each level is as likely as the next, so that the many utterances do not get all the damage.
  Place Somewhere(const Json& course) {
    constexpr const char* kStarts[] = {"",
                                       "/config",
                                       "/config/lessons",
                                       "/config/lessons",
                                       "/config/lessons",
                                       "/config/words",
                                       "/config/book_pages"};
    Place place(OneOf(kStarts));
    if (!course.contains(place)) place = Place();
    for (int depth = 0; depth < 2 || Pick(2) == 0; ++depth) {
      const Json& node = course.at(place);
      if (!node.is_structured() || node.empty() || (depth == 1 && Pick(8) == 0)) break;
      const int child = Pick(node.size());
      place /= node.is_array() ? std::to_string(child) : std::next(node.begin(), child).key();
    }
    return place;
  }

  // The address of that file's beginning.
  std::string Cut(const std::string& address) {
    const std::string path = address.substr(kSamples.size());
    const std::string bytes = ReadFile(InstallFolder() / "samples" / path).value_or("");
    return Publish("cut/" + path, bytes.substr(0, Pick(bytes.size())));
  }

  // Of the same type, which the course start can't refuse.
  Json Spoiled(const Json& value, const Json& course) {
    if (value.is_structured()) return value.is_array() ? Json::array() : Json::object();
    if (!value.is_string()) return OneOf(std::array{-1, 0, 99, INT_MAX});

    const std::string text = TextOf(value);
    if (text.starts_with(kSamples) && Pick(4) != 0) return Pick(2) ? text + ".gone" : Cut(text);
    if (Contains(text, "Module") && Pick(2) == 0) {
      const Json sample = Sample(Pick(2));
      return OneOf(Member(sample, "config", "lessons")).at("session_name");
    }
    // Some other text of the lesson: a picture in place of a sound.
    const Json& other = course.at(Somewhere(course));
    if (other.is_string() && Pick(2) == 0) return other;
    return OneOf(std::array{"", " ", "-1", "99", "2147483648", "x", "../..", "{0}", "mix", "汉"});
  }

  void Damage(Json& course) {
    const Place place = Somewhere(course);
    if (place.empty()) return;
    Json& parent = course.at(place.parent_pointer());
    const int kind = Pick(24);
    if (kind < 8) {
      harm += place.to_string() + " dropped; ";
      parent.is_array() ? parent.erase(std::stoi(place.back())) : void(parent.erase(place.back()));
      return;
    }

    const Json otherTypes[] = {
        nullptr,      true,          7, 0.5, "x", Json::array({7}), Json::array({{}}),
        {{"x", "y"}}, Json::object()};
    const Json spoiled = kind == 8 ? OneOf(otherTypes) : Spoiled(course.at(place), course);
    harm += Format("{0} = {1}; ", place.to_string(), WriteJson(spoiled));
    course.at(place) = spoiled;
  }

  void PlayDamaged(Json course) {
    SCOPED_TRACE(TextOf(Member(course, "id")));
    for (int left = 1 + Pick(12); left > 0; --left) Damage(course);
    SCOPED_TRACE(harm);

    Begin(course);
    const std::string code = Finish();
    RecordProperty("exit", code);
    if (StartedModules().empty()) {
      EXPECT_THAT(code, testing::AnyOf("-2", "-4"));
    } else if (code == "-3") {
      EXPECT_GT(Logged("catch error:"), 0) << "only a class's film that fails ends a lesson so";
    } else {
      EXPECT_THAT(code, testing::AnyOf("0", "-10"));
      EXPECT_EQ(Logged("Exception"), 0);
    }
  }

  std::string harm;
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

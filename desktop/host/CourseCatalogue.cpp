/*
 * Answers web requests from a folder of sample lessons. Answer tries a plain file first, then a
 * lesson cut down to one module, then the course services and the test API. The lists are built
 * anew for each request: Ids finds the files, Lesson parses one and turns away other kinds of
 * course, and Lessons gathers those of a type for Cards and Days. Nothing is cached, so a changed
 * sample shows up at the next request.
 */
#include "desktop/host/CourseCatalogue.h"

#include "engine/io/Files.h"
#include "engine/io/Format.h"

namespace desktop {
namespace {

using namespace engine;

// The test API's courses, all of level 1. A course's days are the lessons of one type.
struct Course {
  const char* id;
  // Matched with the course_type of a request. It has no say in which lessons the course holds.
  const char* type;
  const char* name;
  int week;
  // Matched with the type of the lessons themselves. An empty one lets them all in, as in the
  // course "all".
  const char* lessonType;
};
// clang-format off
constexpr Course kCourses[] = {
    {"books", "reading", "Picture books", 1, "reading"},
    {"all",   "mix",     "All samples",   1, ""},
    {"words", "mix",     "Word lessons",  2, "vocabulary"},
};
// clang-format on

std::optional<std::string> After(const std::string& path, const std::string& start) {
  // A path equal to the start gives an empty string, which is still a match; only a different
  // start gives nothing.
  if (!path.starts_with(start)) return std::nullopt;
  return path.substr(start.size());
}

}  // namespace

bool CourseCatalogue::IsLesson(const Json& course) {
  const std::string type = TextOf(Member(course, "type"));
  return type == "vocabulary" || type == "reading" || type == "mix";
}

std::vector<std::string> CourseCatalogue::Modules() const {
  // The set both sorts the names and drops the repeats of modules that several lessons share.
  std::set<std::string> names;
  for (const std::string& id : Ids()) {
    const Json lesson = Lesson(id);
    for (const Json& module : Member(lesson, "config", "lessons"))
      names.insert(TextOf(Member(module, "session_name")));
  }
  return {names.begin(), names.end()};
}

std::optional<std::string> CourseCatalogue::Only(const std::string& name) const {
  // Ids are sorted, so when several lessons have the module, the first by file name supplies it
  // along with its other settings.
  for (const std::string& id : Ids()) {
    Json lesson = Lesson(id);
    for (const Json& module : Member(lesson, "config", "lessons")) {
      if (TextOf(Member(module, "session_name")) != name) continue;
      lesson["id"] = "only-" + name;  // the sample's saved progress is none of its business
      // The module is copied into the new array before the assignment destroys the list it came
      // from. The loop's iterators die with that list, so the function has to return without
      // another pass.
      lesson["config"]["lessons"] = Json::array({module});
      return WriteJson(lesson);
    }
  }
  return std::nullopt;
}

std::optional<std::string> CourseCatalogue::Answer(const std::string& path,
                                                   const Query& query) const {
  if (const auto file = Below(samples_, path); file && FileExists(*file)) return ReadFile(*file);
  // The stem undoes PathOfOnly: "/only/Name.json" asks for the module "Name".
  if (const auto file = After(path, "/only/")) return Only(std::filesystem::path(*file).stem());

  const auto asked = [&query](const char* key) {
    const auto pair = query.find(key);
    return pair == query.end() ? std::string() : pair->second;
  };
  for (const std::string service : {"/api/course", "/api/course_config"}) {
    if (path == service) return WriteJson(Cards(asked("type"), asked("version")));
    // The added slash keeps the two services apart, since "/api/course_config/x" also starts with
    // "/api/course".
    if (const auto id = After(path, service + "/")) {
      // Served as it is, without the IsLesson check, so courses that the cards leave out can still
      // be fetched by id.
      const auto file = Below(samples_ / "lessons", *id + ".json");
      return file ? ReadFile(*file) : std::nullopt;
    }
  }

  // Any other path leaves this empty, which matches none of the cases below and ends in no answer.
  const std::string api = After(path, "/kestovo_test_api/").value_or("");
  if (api == "asset/asset_bundles_v2") return ReadFile(samples_ / "mapping.json");
  if (api == "asset/zibbo") return ReadFile(samples_ / "skins.json");
  if (api == "courses") return WriteJson(Courses(asked("course_type"), asked("level")));
  if (const auto id = After(api, "courses/")) return WriteJson(Days(*id));
  return std::nullopt;
}

std::set<std::string> CourseCatalogue::Ids() const {
  std::set<std::string> ids;
  for (const std::filesystem::path name : ListFiles(samples_ / "lessons"))
    if (name.extension() == ".json") ids.insert(name.stem());
  return ids;
}

Json CourseCatalogue::Lesson(const std::string& id) const {
  const std::optional<std::string> text = ReadFile(samples_ / "lessons" / (id + ".json"));
  // Text that doesn't parse becomes null, so one broken sample drops out of the lists instead of
  // stopping them.
  const Json course = ParseJson(text.value_or("")).value_or(Json());
  return IsLesson(course) ? course : Json();
}

Json CourseCatalogue::Lessons(const std::string& type) const {
  Json lessons = Json::object();
  for (const std::string& id : Ids()) {
    Json lesson = Lesson(id);
    if (lesson.is_null() || (!type.empty() && TextOf(Member(lesson, "type")) != type)) continue;
    lessons[id] = std::move(lesson);
  }
  return lessons;
}

Json CourseCatalogue::Cards(const std::string& type, const std::string& version) const {
  Json cards = Json::array();
  // Held in a variable because items() only refers to the object; a temporary could be gone before
  // the loop starts.
  const Json lessons = Lessons(type);
  for (const auto& [id, lesson] : lessons.items()) {
    const int order = Count(cards) + 1;
    Json meta = {{"level", "1"}, {"week", "1"}, {"order", order}};
    for (const char* credit : {"book_author", "book_illustrator"}) {
      // A credit that the lesson lacks is left out of the card rather than sent as null.
      const Json& name = Member(lesson, "config", "settings", credit);
      if (!name.is_null()) meta[credit] = name;
    }
    cards.push_back({{"_id", id},
                     {"course_id", id},
                     {"course_name", Member(lesson, "course_name")},
                     {"type", Member(lesson, "type")},
                     {"version", version},
                     {"course_thumbnail", Member(lesson, "course_thumbnail")},
                     {"order", order},
                     {"book_meta", meta}});
  }
  return cards;
}

Json CourseCatalogue::Courses(const std::string& type, const std::string& level) const {
  Json courses = Json::array();
  for (const Course& course : kCourses) {
    // Level 1 of "mix" gives "all" with order 1 and "words" with order 2, because the order counts
    // only the courses that passed this test.
    if (course.type != type || ParseInt(level) != 1) continue;
    courses.push_back({{"id", course.id},
                       {"name", course.name},
                       {"order", Count(courses) + 1},
                       {"level", "1"},
                       {"week", course.week}});
  }
  return courses;
}

Json CourseCatalogue::Days(const std::string& courseId) const {
  // An unknown course gives an empty list, not a missing answer.
  Json days = Json::array();
  for (const Course& course : kCourses) {
    if (course.id != courseId) continue;
    for (Json& lesson : Lessons(course.lessonType)) days.push_back(std::move(lesson));
  }
  return days;
}

}  // namespace desktop

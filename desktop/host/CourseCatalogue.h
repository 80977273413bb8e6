#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/io/Json.h"

namespace desktop {

// The developers' test services, made of the sample lessons: the course lists and the project test
// API. It only reads files, so any thread may ask.
class CourseCatalogue {
 public:
  using Query = std::multimap<std::string, std::string>;

  explicit CourseCatalogue(std::filesystem::path samples) : samples_(std::move(samples)) {}

  // Not a video class, a challenge or a playground.
  static bool IsLesson(const engine::Json& course);

  std::set<std::string> Ids() const;  // of all courses: their file names

  // The modules that the sample lessons have, sorted, and the path of a lesson of just one of them.
  std::vector<std::string> Modules() const;
  static std::string PathOfOnly(const std::string& module) { return "only/" + module + ".json"; }

  // A file of the samples, or an answer of the services. Nothing for a path that is not served.
  std::optional<std::string> Answer(const std::string& path, const Query& query = {}) const;

 private:
  using Json = engine::Json;

  Json Lesson(const std::string& id) const;     // null for a course that is none
  Json Lessons(const std::string& type) const;  // by id; all of them for an empty type
  std::optional<std::string> Only(const std::string& module) const;
  Json Cards(const std::string& type, const std::string& version) const;
  Json Courses(const std::string& type, const std::string& level) const;
  Json Days(const std::string& courseId) const;

  std::filesystem::path samples_;
};

}  // namespace desktop

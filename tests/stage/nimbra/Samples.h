// The samples as the build has made them.
#pragma once

#include <filesystem>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/SampleServer.h"
#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"

namespace nimbra {

inline std::filesystem::path Samples() { return engine::InstallFolder() / "samples"; }

inline engine::Json ReadSample(const std::string& path) {
  return engine::ParseJson(engine::ReadFile(Samples() / path).value_or(""))
      .value_or(engine::Json());
}

// What starts the course that has this module alone.
inline std::string CourseOfOnly(const std::string& module) {
  return desktop::SampleServer::Address(desktop::CourseCatalogue::PathOfOnly(module)) + ",1;0";
}

// The type of course that a host starts it as.
inline std::string TypeOfSample(const engine::Json& course) {
  using namespace engine;
  if (desktop::CourseCatalogue::IsLesson(course)) return "1";
  const std::string kind = TextOf(Member(course, "type"));
  const Json& first = Element(Member(course, "config", "lessons"), 0);
  if (kind == "video") return Has(first, "video_session_config") ? "7" : "4";
  if (kind == "challenge") return Has(course, "time_limit") ? "8" : "3";
  if (kind == "playground") return "6";
  throw std::runtime_error("a sample of an unknown kind: " + kind);
}

// The names of the courses that are of one of these types.
inline std::vector<std::string> SamplesOfType(const std::set<std::string>& types) {
  std::vector<std::string> names;
  for (const std::filesystem::path file : engine::ListFiles(Samples() / "lessons")) {
    if (file.extension() == ".json" && types.contains(TypeOfSample(ReadSample("lessons" / file))))
      names.push_back(file.stem());
  }
  return names;
}

// Those in which the teacher leads through modules.
inline std::vector<std::string> SampleLessons() { return SamplesOfType({"1"}); }

}  // namespace nimbra

// The samples as the build has made them.
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/SampleServer.h"
#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"
#include "nimbra/app/CourseTypes.h"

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

// The names of the courses that are of one of these types.
inline std::vector<std::string> SamplesOfType(const std::set<std::string>& types) {
  std::vector<std::string> names;
  for (const std::filesystem::path file : engine::ListFiles(Samples() / "lessons")) {
    if (file.extension() == ".json" && types.contains(UsualType(ReadSample("lessons" / file))))
      names.push_back(file.stem());
  }
  return names;
}

// Those in which the teacher leads through modules.
inline std::vector<std::string> SampleLessons() { return SamplesOfType({"1"}); }

}  // namespace nimbra

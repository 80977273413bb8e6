// The samples as the build has made them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "desktop/host/CourseCatalogue.h"
#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"

namespace nimbra {

inline std::filesystem::path Samples() { return engine::InstallFolder() / "samples"; }

inline engine::Json ReadSample(const std::string& path) {
  return engine::ParseJson(engine::ReadFile(Samples() / path).value_or(""))
      .value_or(engine::Json());
}

// The names of those that are lessons, in which the teacher leads through modules.
inline std::vector<std::string> SampleLessons() {
  std::vector<std::string> names;
  for (const std::filesystem::path file : engine::ListFiles(Samples() / "lessons")) {
    const engine::Json course = ReadSample("lessons" / file);
    if (desktop::CourseCatalogue::IsLesson(course)) names.push_back(file.stem());
  }
  return names;
}

}  // namespace nimbra

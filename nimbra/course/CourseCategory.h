#pragma once

#include <string>
#include <string_view>

#include "engine/core/Stage.h"
#include "engine/io/Json.h"

namespace nimbra {

enum class E_COURSE_TYPE { None, Music, Vocabulary, Reading, Talk, Assessment, Mix };

inline const char* ToString(E_COURSE_TYPE type) {
  constexpr const char* kNames[] = {"None", "Music",      "Vocabulary", "Reading",
                                    "Talk", "Assessment", "Mix"};
  return kNames[static_cast<int>(type)];
}

// The kind of course that runs, or that the developers' picker lists.
struct CourseCategory {
  static CourseCategory& S() { return engine::Service<CourseCategory>(); }

  // From a lesson's "type".
  void SetCoruseType(std::string_view type) {
    if (type.empty() || type == "vocabulary" || type == "alphabet") {
      CourseType = E_COURSE_TYPE::Vocabulary;
    } else {
      CourseType = type == "mix" ? E_COURSE_TYPE::Mix : E_COURSE_TYPE::Reading;
    }
  }

  E_COURSE_TYPE CourseType = E_COURSE_TYPE::None;
  std::string GameJsonUrl;      // the shipped JSON of a game that was chosen in the picker
  engine::Json CurrentUseData;  // of the lesson that runs, or of the course that was chosen there
};

}  // namespace nimbra

#pragma once

#include <string_view>

#include "engine/core/Stage.h"

namespace nimbra {

enum class E_COURSE_TYPE { None, Music, Vocabulary, Reading, Talk, Assessment, Mix };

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
};

}  // namespace nimbra

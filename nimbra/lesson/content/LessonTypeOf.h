/*
 * Turns a course type into a lesson type by its numeric value, 0 to 6; 3 and 5 both give Reading.
 */
#pragma once

#include "nimbra/course/CourseCategory.h"
#include "nimbra/learner/LESSON_TYPE.h"

namespace nimbra {

inline LESSON_TYPE LessonTypeOf(E_COURSE_TYPE course) {
  using enum LESSON_TYPE;
  constexpr LESSON_TYPE kTypes[] = {NONE, Music, Vocabulary, Reading, Talk, Reading, Mix};
  return kTypes[static_cast<int>(course)];
}

}  // namespace nimbra

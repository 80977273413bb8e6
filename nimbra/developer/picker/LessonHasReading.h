// The "read" mark of a lesson in the developers' course list.
#pragma once

#include <string>

#include "engine/io/Preferences.h"

namespace nimbra::LessonHasReading {

inline bool BackHasRead(const std::string& lesson) {
  return !lesson.empty() && engine::Prefs().HasKey(lesson);
}

inline void ReadThisLesson(const std::string& lesson) {
  if (!lesson.empty() && !BackHasRead(lesson)) engine::Prefs().SetInt(lesson, 100);
}

}  // namespace nimbra::LessonHasReading

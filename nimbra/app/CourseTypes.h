#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/io/Json.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class LessonScene;

// A course whose JSON has been fetched.
struct Course {
  std::string url;
  std::string type;  // the host's code
  engine::Json lessonData;
  std::shared_ptr<Lecture::Lesson> lesson;  // null where the JSON has no "type"
};

// Loads the scene of the course's type. An unknown type opens the developers' lesson picker.
void OpenCourse(Course course);
// The code of the type as which this document is meant to be played.
std::string UsualType(const engine::Json& lessonData);
// The start of a course is over whose type opens no scene. Whoever embeds the system may load one.
engine::Event<>& NothingOpened();
void GoTestUI();
LessonScene* JoinLesson();  // its caller says which lesson

}  // namespace nimbra

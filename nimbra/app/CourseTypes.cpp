#include "nimbra/app/CourseTypes.h"

#include <algorithm>
#include <string_view>

#include "nimbra/challenge/WeeklyChallengeScene.h"
#include "nimbra/challenge/WeeklyQuizRank.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/picker/SelectLessonsScene.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/LessonScene.h"

namespace nimbra {
namespace {

struct CourseType {
  std::string_view code;
  const char* name;
  void (*open)(Course& course) = nullptr;  // none: this app has no scene for it
};

// The enter scene stays until the host starts another course or asks for the exit.
void OpenNothing(Course&) { NothingOpened()(); }

void OpenLesson(Course& course) {
  LessonScene* scene = JoinLesson();
  scene->LessonUrl = course.url;
  scene->LessonData = std::move(course.lessonData);
  scene->Lesson = std::move(course.lesson);
}

template <class Scene>
void OpenQuizzes(Course& course) {
  ApplicationManager::S().LoadScene<Scene>()->Url = course.url;
}

// clang-format off
constexpr CourseType kCourseTypes[] = {
    {"1", "lesson", OpenLesson},
    {"3", "weekly challenge", OpenQuizzes<WeeklyChallengeScene>},
    {"4", "video class"},
    {"5", "empty course", OpenNothing},
    {"6", "playground", OpenNothing},
    {"7", "interactive video class"},
    {"8", "quiz ranking", OpenQuizzes<WeeklyQuizRank>},
};
// clang-format on

void Decline(const char* name) {
  PrintError("This app has no scene for the {0}", name);
  ApplicationManager::ExitNimbra(ExitCode::BadCourse);
}

}  // namespace

void OpenCourse(Course course) {
  const CourseType* type = std::ranges::find(kCourseTypes, course.type, &CourseType::code);
  if (type == std::end(kCourseTypes)) return GoTestUI();
  if (!type->open) return Decline(type->name);
  type->open(course);
}

Event<>& NothingOpened() {
  struct Entry {
    Event<> event;
  };
  return Service<Entry>().event;
}

LessonScene* JoinLesson() { return ApplicationManager::S().LoadScene<LessonScene>(); }

void GoTestUI() { ApplicationManager::S().LoadScene<SelectLessonsScene>(); }

}  // namespace nimbra

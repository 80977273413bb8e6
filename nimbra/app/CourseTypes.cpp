#include "nimbra/app/CourseTypes.h"

#include <algorithm>
#include <string_view>

#include "nimbra/challenge/WeeklyChallengeScene.h"
#include "nimbra/challenge/WeeklyQuizRank.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/developer/picker/SelectLessonsScene.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/LessonScene.h"
#include "nimbra/video/newer/NewVideoClassScene.h"
#include "nimbra/video/older/VideoClassScene.h"
#include "nimbra/video/older/VideoClassUrlManager.h"

namespace nimbra {
namespace {

struct CourseType {
  std::string_view code;
  void (*open)(Course& course);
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

void OpenVideoClass(Course& course) {
  ApplicationManager::S().LoadScene<VideoClassScene>()->Url = course.url;
  VideoClassUrlManager::S().JsonURL = course.url;
  VideoClassUrlManager::S().Init(std::move(course.lessonData));
}

void OpenNewVideoClass(Course& course) {
  NewVideoClassScene* scene = ApplicationManager::S().LoadScene<NewVideoClassScene>();
  scene->Url = course.url;
  scene->LessonData = std::move(course.lessonData);
  scene->Lesson = std::move(course.lesson);
}

// clang-format off
constexpr CourseType kCourseTypes[] = {
    {"1", OpenLesson},
    {"3", OpenQuizzes<WeeklyChallengeScene>},
    {"4", OpenVideoClass},
    {"5", OpenNothing},  // empty course
    {"6", OpenNothing},  // playground
    {"7", OpenNewVideoClass},
    {"8", OpenQuizzes<WeeklyQuizRank>},
};
// clang-format on

}  // namespace

void OpenCourse(Course course) {
  const CourseType* type = std::ranges::find(kCourseTypes, course.type, &CourseType::code);
  if (type == std::end(kCourseTypes)) {
    PrintWarnning("\"{0}\" is no type of course: the developers' lesson picker opens", course.type);
    return GoTestUI();
  }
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

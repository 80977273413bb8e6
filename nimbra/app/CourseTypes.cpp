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
void OpenNothing(Course& course) {
  if (!NothingOpened().HasListeners())
    PrintWarnning("A course of type {0} opens a place, and the host has named none", course.type);
  NothingOpened()();
}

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

// As what the kinds of document can be played. Others open nothing, so they may be anything.
using Kind = std::pair<std::string_view, std::string_view>;
constexpr Kind kPlayedAs[] = {
    {"vocabulary", "1"}, {"reading", "1"}, {"mix", "1"}, {"challenge", "38"}, {"video", "74"},
};
constexpr char kPlayground[] = "6";

// The child will find nothing to play, and nobody else would say why.
void WarnOfWrongType(const Course& course) {
  const std::string kind = TextOf(Member(course.lessonData, "type"));
  const auto played = std::ranges::find(kPlayedAs, kind, &Kind::first);
  if (played == std::end(kPlayedAs) || Contains(played->second, course.type)) return;
  PrintError(
      "This is a course of the kind \"{0}\": its address wants \",{1}\" behind it, not \",{2}\"",
      kind, UsualType(course.lessonData), course.type);
}

}  // namespace

void OpenCourse(Course course) {
  const CourseType* type = std::ranges::find(kCourseTypes, course.type, &CourseType::code);
  if (type == std::end(kCourseTypes)) {
    PrintWarnning("\"{0}\" is no type of course: the developers' lesson picker opens", course.type);
    return GoTestUI();
  }
  if (type->open != OpenNothing) WarnOfWrongType(course);
  type->open(course);
}

std::string UsualType(const Json& lessonData) {
  const auto played =
      std::ranges::find(kPlayedAs, TextOf(Member(lessonData, "type")), &Kind::first);
  if (played == std::end(kPlayedAs)) return kPlayground;
  // A ranking is over after its seconds, and a film that stops for its questions has them spoken.
  const bool isOther = Has(lessonData, "time_limit") ||
                       Has(Element(Member(lessonData, "config", "lessons"), 0), "directions");
  return {isOther ? played->second.back() : played->second.front()};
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

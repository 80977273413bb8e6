#pragma once

#include <string>

#include "nimbra/framework/AppScene.h"

namespace nimbra {

// For those who must know what runs, but lie below the scene's class.
enum class CourseKind { Other, Lesson, WeeklyChallenge, NewVideoClass };

// A scene that fetches its content once it is loaded, then tells the host that loading is over.
class CourseScene : public AppScene {
 public:
  const CourseKind kind;

  // Stops the course while the app has something to tell the child, and lets it go on afterwards.
  virtual void HoldForNotice(bool /*held*/) {}

 protected:
  explicit CourseScene(std::string sceneName, CourseKind kind = CourseKind::Other)
      : AppScene(std::move(sceneName)), kind(kind) {}

  // Fetches the JSON and the files and builds the scene. On a failure it calls
  // `ApplicationManager::ExitNimbra` and returns.
  virtual Routine Download() = 0;
  void Loaded() override;

 private:
  Routine BeginDownload();
};

//   class LessonScene : public NeedDownloadScene<LessonScene> {
//     LessonScene() : NeedDownloadScene("Lesson", CourseKind::Lesson) {}
template <class T>
class NeedDownloadScene : public AppSceneOf<T, CourseScene> {
 protected:
  using AppSceneOf<T, CourseScene>::AppSceneOf;
};

}  // namespace nimbra

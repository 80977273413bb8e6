#pragma once

#include <memory>
#include <string>

#include "engine/io/Json.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class CourseDownload;

// The course of a lesson: fetches its files behind the loading screen, then hands it to
// `LessonManager`.
class LessonScene : public NeedDownloadScene<LessonScene> {
 public:
  LessonScene() : NeedDownloadScene("Lesson", CourseKind::Lesson) {}

  // From the course start. Unless both forms are given, the lesson is fetched again.
  std::string LessonUrl;
  std::shared_ptr<Lecture::Lesson> Lesson;
  Json LessonData;

  bool IsPaused() const override;
  void HoldForNotice(bool held) override;

 private:
  void PreLoad() override;
  void OnPause(bool isPause) override;
  Routine Download() override;

  Routine DownloadLessonJson();
  Routine QueueFiles(CourseDownload& download);
  Routine InitScene();
  bool Try(const char* failure, const std::function<void()>& work);

  bool heldForNotice_ = false;
};

}  // namespace nimbra

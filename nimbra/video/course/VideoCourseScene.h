#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/io/Json.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "nimbra/framework/UrlParser.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

// The download step of a video class. Without its JSON or its film the course ends with "-3", which
// destroys the scene: look at `Alive` after each stage. Any other file may be missing.
class VideoCourseScene : public CourseScene {
 public:
  using Files = std::vector<UrlParser>;

  std::string Url;  // of the class's JSON
  Json LessonData;
  std::shared_ptr<Lecture::Lesson> Lesson;

 protected:
  using CourseScene::CourseScene;

  // Has the video signed and fetches it with the class's own files, behind the loading screen.
  // First it fetches the JSON, unless `LessonData` holds it.
  Routine DownloadClass();
  virtual void ListFiles(Files& files) = 0;

  const Json& Points() const { return Member(LessonData, "config", "lessons"); }

 private:
  void PreLoad() final;
  Routine FetchJson();
};

}  // namespace nimbra

#pragma once

#include "nimbra/video/course/VideoCourseScene.h"

namespace nimbra {

class NewVideoClassManager;

class NewVideoClassScene : public AppSceneOf<NewVideoClassScene, VideoCourseScene> {
 public:
  NewVideoClassScene() : AppSceneOf("NewVideoClass", CourseKind::NewVideoClass) {}

  void HoldForNotice(bool held) override;

  int GetStars = 0;   // added to the class's own in the total
  int GetTicket = 0;  // with one, the class counts as done only when every point has stars
  Ref<NewVideoClassManager> manager;  // empty until the engine scene is loaded

 private:
  Routine Download() override;
  void ListFiles(Files& files) override;
  void ListSubtitlesAndHeader(Files& files);
  void OnPause(bool isPause) override;
  std::string GetVideoSrt() const;
  bool HasHeaderTail() const;
};

}  // namespace nimbra

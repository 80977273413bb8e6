#pragma once

#include "nimbra/video/course/VideoCourseScene.h"

namespace nimbra {

class VideoClassManager;

class VideoClassScene : public AppSceneOf<VideoClassScene, VideoCourseScene> {
 public:
  VideoClassScene() : AppSceneOf("VideoClass") {}

  int GetCoins = 0;  // with any, the class counts as done only when every point has stars
  bool DownloadDone = false;
  Ref<VideoClassManager> manager;  // empty until the engine scene is loaded

 private:
  Routine Download() override;
  void ListFiles(Files& files) override;
  void OnPause(bool isPause) override;
  void Unload() override;
};

}  // namespace nimbra

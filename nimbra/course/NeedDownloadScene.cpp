#include "nimbra/course/NeedDownloadScene.h"

#include "engine/screen/Scenes.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/framework/UIManager.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {

void CourseScene::Loaded() {
  AppScene::Loaded();
  StartRoutine(BeginDownload());
}

Routine CourseScene::BeginDownload() {
  try {
    const Scenes& scenes = Service<Scenes>();
    if (!scenes.CurrentIsThere()) throw std::runtime_error("no scene " + scenes.CurrentName());
    co_await Download();
  } catch (const std::exception& error) {
    // Nobody else would ever take the loading screen away.
    LogException(error);
    if (Alive()) ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
  }
  if (!Alive()) co_return;
  UIManager::S().HideTransCam();  // a scene without a loading screen has not done it yet
  Platform().DoneLoad();
  co_await NextFrame();
  ApplicationManager::S().loadingEnded();
}

}  // namespace nimbra

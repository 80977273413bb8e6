#include "nimbra/course/NeedDownloadScene.h"

#include "nimbra/course/ApplicationManager.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {

void CourseScene::Loaded() {
  AppScene::Loaded();
  StartRoutine(BeginDownload());
}

Routine CourseScene::BeginDownload() {
  try {
    co_await Download();
  } catch (const std::exception& error) {
    // Nobody else would ever take the loading screen away.
    LogException(error);
    if (Alive()) ApplicationManager::ExitNimbra(ExitCode::MissingFiles);
  }
  if (!Alive()) co_return;
  Platform().DoneLoad();
  co_await NextFrame();
  ApplicationManager::S().loadingEnded();
}

}  // namespace nimbra

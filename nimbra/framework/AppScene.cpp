#include "nimbra/framework/AppScene.h"

#include "engine/screen/Scenes.h"
#include "nimbra/framework/UIManager.h"

namespace nimbra {

void AppScene::ExitApp() {
  if (!std::exchange(left_, true)) Unload();
}

void AppScene::Loaded() { UIManager::S().SetMasked(false); }

// Whatever fails on the way, the scene is told that it is loaded: only it can end a course.
Routine AppScene::Load() {
  Guarded([this] { PreLoad(); });
  co_await EndOfFrame();
  if (!sceneName_.empty()) {
    const SceneLoad load = Service<Scenes>().Load(sceneName_);
    while (!load.Ended()) {
      progress = load.Progress();
      co_await NextFrame();
    }
  }
  co_await EndOfFrame();
  progress = 1;
  Loaded();
}

}  // namespace nimbra

#include "engine/screen/Scenes.h"

#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/screen/Screen.h"

namespace engine {

Scenes::Scenes() {
  Stage::Current().At(Phase::Transfers).Add(this, [this] { Advance(); });
}

SceneLoad Scenes::Load(std::string name) {
  return waiting_.emplace_back(std::move(name), SceneLoad(Completion::Pending())).second;
}

void Scenes::Unload() {
  for (SceneObject* root : World::Current().Roots()) {
    if (!root->persistent) root->Destroy();
  }
}

void Scenes::Advance() {
  if (waiting_.empty()) return;
  const auto [name, load] = waiting_.front();
  // One frame on the way, so that whoever asked can show it before the old scene goes.
  if (std::exchange(*load.progress_, 0.5f) == 0) return;

  waiting_.pop_front();
  Unload();
  current_ = name;
  isThere_ = Instantiate("Scenes/" + name) != nullptr;
  load.Complete();
}

}  // namespace engine

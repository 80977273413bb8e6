#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/core/Completion.h"
#include "engine/core/Ref.h"

namespace engine {

// A scene on its way.
class SceneLoad : public Completion {
 public:
  SceneLoad() = default;
  float Progress() const { return Ended() ? 1 : *progress_; }  // 0..1

 private:
  friend class Scenes;
  explicit SceneLoad(Completion completion) : Completion(std::move(completion)) {}
  std::shared_ptr<float> progress_ = std::make_shared<float>(0);
};

// Loads engine scenes, one after the other. A service of the stage.
class Scenes : public Object {
 public:
  Scenes();

  // In the frame after next, destroys every object at the top that is not `persistent` and makes
  // the screen "Scenes/" + name. A missing screen leaves an empty scene and a line in the log.
  SceneLoad Load(std::string name);
  // Destroys those objects now.
  void Unload();

  const std::string& CurrentName() const { return current_; }
  bool CurrentIsThere() const { return isThere_; }  // its screen could be made

 private:
  void Advance();

  std::deque<std::pair<std::string, SceneLoad>> waiting_;
  std::string current_;
  bool isThere_ = false;
};

}  // namespace engine

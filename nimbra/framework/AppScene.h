#pragma once

#include <optional>
#include <string>

#include "engine/core/Stage.h"
#include "nimbra/Engine.h"
#include "nimbra/framework/DateTimeUtil.h"

namespace nimbra {

// What the app shows at one time: a course, or the way in or out. Whoever adds a scene may set its
// fields; from the next start phase on it runs `PreLoad`, loads its engine scene and runs `Loaded`.
class AppScene : public Component {
 public:
  void Pause(bool pause) { OnPause(pause); }
  virtual bool IsPaused() const { return false; }  // the back key then ends the pause
  void ExitApp();                                  // runs `Unload`, once

  std::optional<DateTime> CourseBeginTime;
  float progress = 0;  // of the engine scene's load

 protected:
  // Without a name no engine scene is loaded.
  explicit AppScene(std::string sceneName = {}) : sceneName_(std::move(sceneName)) {}

  virtual void PreLoad() {}
  virtual void Loaded();  // lets taps through again
  virtual void Unload() {}
  virtual void OnPause(bool /*isPause*/) {}

 private:
  void OnStart() final { StartRoutine(Load()); }
  Routine Load();

  std::string sceneName_;
  bool left_ = false;
};

// A scene that others reach by its class: `LessonScene::Current()` is null outside a lesson.
template <class T, class Base = AppScene>
class AppSceneOf : public Base {
 public:
  static T* Current() { return Service<Entry>().scene; }

 protected:
  using Base::Base;
  void OnCreate() override { Service<Entry>().scene = static_cast<T*>(this); }

 private:
  struct Entry {
    Ref<T> scene;
  };
};

}  // namespace nimbra

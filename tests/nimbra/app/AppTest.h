#pragma once

#include "engine/io/Json.h"
#include "nimbra/app/CourseStart.h"
#include "nimbra/course/ApplicationManager.h"
#include "nimbra/course/NeedDownloadScene.h"
#include "tests/stage/nimbra/CourseTest.h"

namespace nimbra {

// The app with the least shared data, and a course that starts well and then does nothing.
class AppTest : public CourseTest {
 protected:
  // Stands for any course's scene, and notes what the app does to it.
  struct WatchedScene : NeedDownloadScene<WatchedScene> {
    WatchedScene() : NeedDownloadScene("Null") {}
    Routine Download() override { co_return; }
    void Unload() override { told->push_back("unload"); }
    void OnPause(bool isPause) override {
      isPaused = isPause;
      told->push_back(isPause ? "pause" : "resume");
    }
    bool IsPaused() const override { return isPaused; }
    void HoldForNotice(bool held) override { told->push_back(held ? "hold" : "go on"); }
    std::vector<std::string>* told = nullptr;
    bool isPaused = false;
  };

  AppTest() {
    const Json mapping = {{"res_url", Publish("mapping.json", "{}")}};
    host.Serve("nimbra/res_mapping", WriteJson({{"data", Json::array({mapping})}}));
    host.Serve("nimbra/skin/get_asset", "{}");
  }

  static ApplicationManager& Manager() { return ApplicationManager::S(); }

  // Gives the exit code, or "none" when the course stays.
  std::string Start(const std::string& course) {
    StartCourse(course);
    return PlayToExit(2);
  }
  void OpenWatchedScene() { Manager().LoadScene<WatchedScene>()->told = &told; }

  std::string idle = Publish("idle.json", "{}") + ",5";
  std::vector<std::string> told;
};

}  // namespace nimbra

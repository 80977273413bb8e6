#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Assets.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"

namespace engine {

// A fresh folder that goes with everything in it.
class TemporaryFolder {
 public:
  TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder();

  const std::filesystem::path& Path() const { return path_; }

 private:
  std::filesystem::path path_;
};

// A clean stage with a fixed clock and seed, which draws nothing and keeps its log.
class StageTest : public testing::Test, public Object {
 protected:
  StageTest();
  ~StageTest() override;

  StageOptions DefaultOptions() const;
  // Quits and starts again: only what is on the disk stays.
  void Restart(const StageOptions& options);

  void Frames(int count = 1);
  virtual double FrameSeconds() { return kFrameSeconds; }  // of the next one
  void Play(double seconds);
  // Runs frames until `test` holds; false if it does not within `seconds`.
  [[nodiscard]] bool PlayUntil(const std::function<bool()>& test, double seconds = 60);
  // The same, but gives the scaled time that it took, and fails the test if it runs out.
  double SecondsUntil(const std::function<bool()>& test, double seconds = 60);

  void AwaitHand();  // runs frames until its gesture is over

  // Makes a screen that is written in the test.
  SceneObject* Screen(const std::string& xml, SceneObject* parent = nullptr);

  // Saves what is seen now as SUITE.TEST.`name`.png in the folder that the environment variable
  // NIMBRA_SHOTS names, to be looked at. Without the variable nothing is drawn.
  void Shot(const std::string& name);
  void Look(const std::string& name);  // one shot as a pad, and one as the screen is

  // How many lines of the log hold that text.
  int Logged(std::string_view text) const;

  TemporaryFolder home;
  std::vector<std::string> log;
  std::vector<std::string> errors;  // the lines of that severity
  std::optional<Stage> stage;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <deque>

#include "nimbra/Engine.h"

namespace nimbra {

// Shows the frame rate and samples the heap. Unless the setting "SHOW_DEBUG_UI" is "true", it
// removes itself when it starts.
class DebugUI : public Component {
 public:
  struct MemInfo {
    float used, reserved;
  };

  // In MiB: of the last frame, and the most that was ever used.
  int64_t reserved = 0, used = 0, totalunused = 0, max = 0;
  // The latest frames, oldest first.
  std::deque<MemInfo> memory;
  std::deque<float> frameSeconds;

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  void SampleMemory();
  void ShowRate(const char* label, const char* pattern, float seconds);

  size_t samplesKept_ = 0;
  Ref<SceneObject> overlay_;
};

}  // namespace nimbra

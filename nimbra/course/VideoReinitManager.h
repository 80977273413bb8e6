#pragma once

#include "nimbra/framework/XSingleton.h"

namespace engine {
class VideoPlayer;
}

namespace nimbra {

// The one place where the system's videos are started.
class VideoReinitManager : public XSingleton<VideoReinitManager> {
 public:
  // Starts the playback and ends at once; no host of today needs its sound set up again first.
  Routine PlayVideo(Ref<VideoPlayer> player);

  bool reinitFinish = false;  // the host has reported that it did so

 private:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace nimbra

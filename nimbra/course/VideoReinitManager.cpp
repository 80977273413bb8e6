/*
 * Starts a given video at once and passes over a null one. While enabled, it also records the
 * host's audio report in a flag, which playback never waits for.
 */
#include "nimbra/course/VideoReinitManager.h"

#include "engine/media/VideoPlayer.h"
#include "nimbra/host/IPlatformAdapter.h"

namespace nimbra {

Routine VideoReinitManager::PlayVideo(Ref<VideoPlayer> player) {
  if (player) player->Play();
  co_return;
}

void VideoReinitManager::OnEnable() {
  Platform().OnDidFinishAudioReinit.Add(this, [this](const std::string&) {
    LogInfo("VideoReinitManager PlayVideo DidFinishAudioReinit");
    reinitFinish = true;
  });
}

void VideoReinitManager::OnDisable() { Platform().OnDidFinishAudioReinit.Remove(this); }

}  // namespace nimbra

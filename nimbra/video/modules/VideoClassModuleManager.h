#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/video/overlay/OverlayVideo.h"

namespace engine {
class Animator;
}  // namespace engine

namespace nimbra {

class VideoClassModule;

// The video of a `VideoClassModule`: its stars are the lesson's, and so is its pause.
class VideoClassModuleManager : public OverlayVideo {
 public:
  VideoClassModuleManager() : OverlayVideo(kVideoModuleRules) {}

  void Describe(Fields& fields) override;

  void Init(VideoClassModule& module);
  void ShowExitPanel();  // only pauses: the panel is the lesson's
  void HideExitPanel() { VideoControlPanel->ResumeVideo(); }

 private:
  void OnUpdate() override;
  void Back() override;
  bool MayPlay() const override;
  void CountStars(int count) override;
  void FirstPictureComes() override;
  void VideoFinish() override;

  Ref<VideoClassModule> videoClassModule;
  Decoration<RawImage> LastPicture;
  Decoration<Animator> Curtain;
};

}  // namespace nimbra

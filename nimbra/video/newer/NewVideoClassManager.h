#pragma once

#include "nimbra/video/overlay/OverlayVideo.h"

namespace nimbra {

class NewVideoClassScene;
class VideoCourse;

// The video of the interactive video class, with the way in which that begins and ends.
class NewVideoClassManager : public OverlayVideo {
 public:
  NewVideoClassManager() : OverlayVideo(kNewVideoClassRules) {}
  void Describe(Fields& fields) override;

  void Init(NewVideoClassScene& scene);
  void HoldForNotice(bool held);

  void ShowExitPanel();
  void HideExitPanel();
  void Replay();
  void FinishClass();  // for developers
  // The class is saved when it is left, but nothing offers to continue it.
  void ContinueClass(bool answer);
  bool FinishAllInteraction() const;

 private:
  void OnCreate() override;
  void Back() override { ShowExitPanel(); }
  void FirstPictureComes() override;
  bool MayPlay() const override;
  void VideoFinish() override;
  void ShowEnd();

  Ref<NewVideoClassScene> scene_;
  Ref<VideoCourse> course_;
  Ref<SceneObject> NextButton;
};

}  // namespace nimbra

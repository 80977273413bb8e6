#pragma once

#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

class VideoPlayerPanel;

// Plays the module's video between its two sentences. One that is missing or fails is left out.
class PlainVideoModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  void PauseApp() override;
  void ResumeApp() override;
  void End() override;

 protected:
  void OnInit() override;
  void StartLesson() override;
  void OnDisable() override;
  virtual void Celebrate() = 0;  // after the video
  void LetWordsBow();            // today's, once the curtain has closed

  Ref<RawImage> view;

 private:
  void KeepShape();
  Routine Story() final;
  Routine Watch();

  Ref<SceneObject> Ground;  // behind a film that doesn't fill the view
  Ref<VideoPlayer> Player;
  Ref<VideoPlayerPanel> VideoControlUtils;
  Vec2 pictureSize{1024, 576};  // in pixels
  Completion prepared_;
  bool watching_ = false;
  bool goesOn_ = false;  // after the pause
};

}  // namespace nimbra

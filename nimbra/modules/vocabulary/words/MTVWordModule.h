#pragma once

#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

// Plays the lesson's song, a video, between the start and the end sentence.
class MTVWordModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;
  void PauseApp() override { PauseMTV(); }
  void ResumeApp() override;

  void SetMTV(const std::string& index);  // a key of the lesson's videos
  void PlayMTV();
  void PauseMTV();
  void SpeedUpMTV();

  Ref<SceneObject> Theatre;  // all that is seen only with the song
  Ref<SceneObject> Holder;   // of the video; it is scaled to fit the module's area
  Ref<RawImage> MTVvideoImage;
  Ref<VideoPlayer> MTVvideoPlayer;
  Ref<SceneObject> ProgressFillBar;

 private:
  void OnInit() override;
  Routine Story() override;
  void ShowProgress();

  Completion song_;
};

}  // namespace nimbra

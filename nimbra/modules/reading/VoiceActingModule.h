#pragma once

#include <optional>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
class VideoPlayer;
}  // namespace engine

namespace nimbra {

class UISubtitle;

// A short film in parts, each with the line of the book's page of that index. A part plays with its
// sound, then without: the teacher and the child take turns in speaking it. Each failed try of the
// child's three costs a star.
class VoiceActingModule final : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void PauseApp() override;
  void ResumeApp() override;

  void SetMTV(const std::string& key);  // of the lesson's "videos"
  void PlayMTV();
  void PauseMTV();
  void SpeedUpMTV();

 private:
  void OnInit() override;
  void OnDisable() override;
  void ReadTimeline();
  void FitPicture();

  Routine Story() override;
  Routine ChildDubs(int part);
  Routine Listen(int part);
  // Without its sound if somebody dubs it, whose mark is shown.
  RoutineHandle PlayVideo(int part, const SceneObject* dubber = nullptr);
  Routine Playing(int part);

  Ref<UISubtitle> Subtitle;
  Ref<RawImage> MTVvideoImage;
  Decoration<SceneObject> Window;  // what the picture is scaled to fit in
  Ref<VideoPlayer> MTVvideoPlayer;
  Ref<SceneObject> ProgressFillBar;
  Decoration<SceneObject> TeacherMark, ChildMark;  // who speaks the part
  Decoration<SceneObject> EndCard;

  std::vector<float> starts_;  // of the parts, in seconds
  RoutineHandle playing_;
  int part_ = 0;  // that it plays
  std::optional<float> score_;
};

}  // namespace nimbra

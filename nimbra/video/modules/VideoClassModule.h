#pragma once

#include "nimbra/lesson/LessonModule.h"

namespace nimbra {

class VideoClassModuleManager;

// An interactive video in a lesson. It has the whole screen and no start sentence.
class VideoClassModule : public LessonModule {
 public:
  enum ModuleStep { None, StartSentence, EndSentence };

  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Video; }
  void PauseApp() override;
  void ResumeApp() override;
  void OnUserBack() override;

  void ModuleEnd() { SetStep(EndSentence); }
  void PauseVideo();

  Ref<VideoClassModuleManager> manager;

 private:
  void OnInit() override;
  void UpdateStep() override;
  void PlayZibboModuleStart() override {}
  void PlayZibboModuleStartEnd() override {}
  void OnDisable() override;
  Routine WelcomeBack();

  Ref<SceneObject> Farewell;  // what is seen during the end sentence
};

}  // namespace nimbra

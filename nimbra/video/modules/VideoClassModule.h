#pragma once

#include "nimbra/lesson/module/LessonModule.h"

namespace nimbra {

class VideoClassModuleManager;

// An interactive video in a lesson. It has the whole screen and no start sentence.
class VideoClassModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Video; }
  void PauseApp() override;
  void ResumeApp() override;

  void ModuleEnd() { filmIsOver_ = true; }
  void PauseVideo();

  Ref<VideoClassModuleManager> manager;

 private:
  void OnInit() override;
  void SayStartSentence() override { NextStep(); }
  Routine Story() override;
  void OnDisable() override;

  bool filmIsOver_ = false;
};

}  // namespace nimbra

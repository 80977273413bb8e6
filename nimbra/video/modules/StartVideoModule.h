#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/video/modules/PlainVideoModule.h"

namespace engine {
class Animator;
}

namespace nimbra {

// The video that opens a lesson, in a theatre whose curtains open and close.
class StartVideoModule : public PlainVideoModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::NONE; }
  void End() override;

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  void TweenContentGO() override;
  void Celebrate() override;
  void OnEndSentenceFinish() override;
  void OnDisable() override;

  Decoration<Animator> theatre;
  Ref<SceneObject> audience_;  // on the sheet over the teacher and the child
};

}  // namespace nimbra

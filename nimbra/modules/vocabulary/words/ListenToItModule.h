#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/modules/vocabulary/words/WatchingModule.h"

namespace engine {
class Button;
}

namespace nimbra {

class MouthShapePanel;
class WordModelPanel;

// The teacher says each word, and again slowly. The child may turn its model, watches a mouth say
// it, and swipes its picture away.
class ListenToItModule : public WatchingModule {
 public:
  void Describe(Fields& fields) override;
  void End() override { GC(); }
  void PauseApp() override;
  void ResumeApp() override;

  Ref<Button> NextStepButton;
  Ref<WordModelPanel> _wordModelPanel;
  Ref<MouthShapePanel> _mouthShapePanel;  // if its screen has one

 private:
  void OnInit() override;
  Routine Story() override;
  void SayEndSentence() override;  // there is none

  void OnGuildAreaEndDrag(float speed);
  void OnNextStepButtonClick();
  Routine MoveText();
  Routine LookAtModel();
  void GC();

  Decoration<SceneObject> Ear;  // in place of the name until the word is read
  bool modelWasSeen_ = false;
};

}  // namespace nimbra

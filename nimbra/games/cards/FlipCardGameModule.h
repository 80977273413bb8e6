#pragma once

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/memory/TurnOverHost.h"

namespace nimbra {

class OverGameManager;

// Shows the turn-over board, and keeps the teacher talking while the child plays it.
class FlipCardGameModule final : public GameModule, public TurnOverHost {
 public:
  enum ModuleStep { None, StartSentence, Draging, Hint, PuzzleDone, EndSentence };

  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;

  void OnePieceDoneAnimoji() override { Answer(true); }
  void OnePiceErrorAnimoji_NoNegative() override { Answer(false); }
  void NoActionAnimoji() override;
  void OnPuzzleDone() override { EnterStep(PuzzleDone); }
  void OnHintBtnClick();
  void SetPuzzle();  // deals, and begins the game

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  void ContentFadeIn() override;
  Routine Story() override;
  Routine KeepTalking();
  void IdleSentence();
  void Answer(bool found);
  bool IsPlaying() const { return CurrentStep == Draging || CurrentStep == Hint; }

  Ref<SceneObject> PuzzleSlot;
  Ref<OverGameManager> TurnOverGame;
};

}  // namespace nimbra

#pragma once

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/memory/TurnOverHost.h"

namespace nimbra {

class OverGameManager;

// Shows the turn-over board, and keeps the teacher talking while the child plays it.
class FlipCardGameModule final : public GameModule, public TurnOverHost {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StartLesson() override;

  void OnePieceDoneAnimoji() override { Answer(true); }
  void OnePiceErrorAnimoji_NoNegative() override { Answer(false); }
  void NoActionAnimoji() override;
  void OnPuzzleDone() override { playing_ = false; }
  void OnHintBtnClick();
  void SetPuzzle();  // deals, and begins the game

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  void ContentFadeIn() override;
  Routine Story() override;
  Routine KeepTalking();
  Routine IdleSentence();
  void Answer(bool found);
  bool IsIdle() const;

  Ref<SceneObject> PuzzleSlot;
  Ref<OverGameManager> TurnOverGame;
  bool playing_ = false;
  bool comments_ = false;  // she reacts or helps; an idle sentence would cut her off
};

}  // namespace nimbra

#pragma once

#include "nimbra/games/kit/memory/MemoryBoard.h"
#include "nimbra/games/kit/memory/TurnOverHost.h"

namespace nimbra {

// The turn-over board: a whole memory game with the lesson's first words, for a game that is its
// `TurnOverHost`. With word cards and more than five words it is played twice.
//
//   TurnOverGame = OverGameManager::Make(PuzzleSlot);
//   TurnOverGame->Init(*this, *this);
//   TurnOverGame->GetWords();  // once it is shown
class OverGameManager final : public MemoryBoard {
 public:
  static OverGameManager* Make(SceneObject* slot);

  void Describe(Fields& fields) override;

  bool IsWord = true;  // the cards show names, not pictures

  void Init(GameModule& game, TurnOverHost& host);
  void GetWords();  // deals, and plays to the end; without enough words it is done at once
  // Deals them, or clears the board.
  void SetIconShowOrHid(bool show, const std::vector<int>& words);

 private:
  void Connect(MemoryCard& card) override;
  void OnBGClick() override;
  Routine Play();
  Routine TurnWord();
  Routine IntroduceAfter(RoutineHandle firstTurn);
  Routine WaitForPairs();

  TurnOverHost* host_ = nullptr;  // the game, which outlives its board
  RoutineHandle play_, ball_;
  double RecordTime = 0;  // real: of the last card or prompt
};

}  // namespace nimbra

#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Graphic.h"
#include "nimbra/games/puzzle/PuzzleHost.h"

namespace nimbra {

// What all boards share: the two timers for a child who gets nowhere, and the hint.
//
//   board->Init(*this);
//   board->SetPuzzle(picture);
//   co_await board->Play();
class PuzzleBoard : public Component {
 public:
  void Init(PuzzleHost& module);
  virtual void SetPuzzle(const std::shared_ptr<Texture>& picture) = 0;  // shows it whole
  Routine Play();  // deals the pieces, and ends when the last one is home

  bool IsOpen() const { return _puzzleBegin; }
  void OnHintBtnClick();  // a place flashes, whether it is filled or not
  void OnUserBack() { _actionTime = _successTime = 0; }

 protected:
  virtual void Link() = 0;  // calls `DrawPieces`
  virtual Routine Deal() = 0;
  virtual void WhileOpen() {}  // once a frame
  virtual void OnPuzzleDone() {}

  // Of the pieces with these flashes, so many are in play, in a random order.
  void DrawPieces(Refs<Graphic> flashes, size_t inPlay);
  void OpenPlay() { _puzzleBegin = true; }
  void OnPieceRelease() { _actionTime = 0; }
  void OnPieceHome();

  Ref<PuzzleHost> _module;
  std::vector<int> _randomList;

 private:
  void EndHint();
  Routine TweenHint();

  Refs<Graphic> flashes_;
  size_t _finishedWordNum = 0;
  bool _puzzleBegin = false;
  float _actionTime = 0;
  float _successTime = 0;
  RoutineHandle hint_;
};

}  // namespace nimbra

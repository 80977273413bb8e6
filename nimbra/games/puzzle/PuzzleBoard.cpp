/*
 * Keeps the course of a puzzle, whatever its shape. Play has the pieces dealt and then looks once
 * a frame whether all are home, while the derived class reports each one through OnPieceHome.
 * Timers and hints run while _puzzleBegin is set.
 */
#include "nimbra/games/puzzle/PuzzleBoard.h"

#include "engine/core/Random.h"
#include "nimbra/framework/Extends.h"

namespace nimbra {
namespace {

constexpr float kWithoutDrop = 10;
constexpr float kWithoutSuccess = 20;
constexpr float kFlash = 0.3f;  // its alpha, and the seconds that it takes to get there

}  // namespace

void PuzzleBoard::Init(PuzzleHost& module) {
  _module = &module;
  Link();
}

void PuzzleBoard::DrawPieces(Refs<Graphic> flashes, size_t inPlay) {
  flashes_ = std::move(flashes);
  _randomList = AtMost(inPlay, Shuffle(Indexes(flashes_.size())));
}

Routine PuzzleBoard::Play() {
  _finishedWordNum = 0;
  _module->Tell(Deal());
  // The wait is in the loop's step, so continue also passes a frame. Without pieces the loop ends
  // at once.
  for (; _finishedWordNum < _randomList.size(); co_await NextFrame()) {
    if (!_puzzleBegin) continue;
    WhileOpen();
    if ((_actionTime += Now().delta) >= kWithoutDrop) {
      _actionTime = 0;
      _module->NoActionAnimoji();
    }
    if ((_successTime += Now().delta) >= kWithoutSuccess) {
      _successTime = 0;
      _module->NoSuccessAnimoji();
    }
  }
  EndHint();
  OnPuzzleDone();
}

void PuzzleBoard::OnPieceHome() {
  _actionTime = _successTime = 0;
  _module->OnePieceDoneAnimoji();
  // Cleared with the last piece, so no hint can start with an index past the end of _randomList.
  if (++_finishedWordNum == _randomList.size()) _puzzleBegin = false;
}

void PuzzleBoard::OnHintBtnClick() {
  if (!_puzzleBegin) return;
  EndHint();
  hint_ = StartRoutine(TweenHint());
}

void PuzzleBoard::EndHint() {
  // Stopped midway, a flash would stay lit, so all are cleared.
  hint_.Stop();
  for (Graphic* flash : flashes_) flash->SetAlpha(0);
}

Routine PuzzleBoard::TweenHint() {
  const Ref<Graphic> flash = flashes_[_randomList[_finishedWordNum]];
  co_await Over(4 * kFlash, [&](float share) {
    // Two flashes in 1.2 seconds: the alpha is 0 at the start, middle and end, and 0.3 at a
    // quarter and three quarters.
    flash->SetAlpha(kFlash * (1 - std::abs(std::fmod(4 * share, 2.0f) - 1)));
  });
}

}  // namespace nimbra
